import type { TextKey } from '../../locales/text.ts'
import { Empty, PageHead } from '../look/Page.tsx'
import { useText } from '../store/language.ts'
import { useDemo } from '../store/state.ts'

/** Stands where a screen will be. */
export function Later({ title }: { title: PlainKey }) {
  const t = useText()
  const site = useDemo((state) => state.site)
  return (
    <div className="page">
      <PageHead over={site.code} title={t(title)} />
      <Empty sentence={t('shell.later')} />
    </div>
  )
}

type PlainKey = Extract<TextKey, `shell.view.${string}` | 'tutorial.help' | 'shell.palette.viewLiteracy'>
