import { useEffect, useState } from 'react'
import type { Bridge } from '../../bridge/operations.ts'
import { Button } from '../look/Button.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { Path, Section, Setting } from './Section.tsx'

/** Where the application notes what it failed to do. */
export function ErrorLogSection({ api }: { api: Bridge }) {
  const t = useText()
  const [journal, setJournal] = useState<string | null>()
  useEffect(() => void api.info().then((info) => setJournal(info.journal)), [api])
  const line = journal === null ? t('settings.errorLog.nativeOnly') : <Path of={journal ?? '\u00a0'} />
  return (
    <Section id="settings-log" title={t('settings.errorLog.title')} tagline={t('settings.errorLog.tagline')}>
      <Setting line={line} hint={t('settings.errorLog.hint')}>
        {/* Its place is kept while the path is asked for: the page may have been scrolled to a section below. */}
        {api.native && journal !== null && (
          <Button onClick={() => void (journal && api.reveal(journal))}>{t('settings.errorLog.reveal')}</Button>
        )}
      </Setting>
    </Section>
  )
}
