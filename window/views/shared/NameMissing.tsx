import { Button } from '../../look/Button.tsx'
import { typeset } from '../../look/typeset.tsx'
import { show } from '../../shell/openScreen.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import './NameMissing.css'

/** Says of a draft that nobody signs it yet, with the way to where the names are given. */
export function NameMissing({ text }: { text: string }) {
  const t = useText()
  return (
    <p className="name-missing" title={t('report.sheet.unsignedDetail')}>
      <span>{typeset(text)}</span>
      <Button kind="link" onClick={() => show('settings', { section: 'settings-firm' })}>
        {t('report.sheet.giveNames')}
      </Button>
    </p>
  )
}
