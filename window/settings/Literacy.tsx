/*
 * Fills the literacy view with a title, one sentence and a button that leads back to the dossier.
 */
import { Later, WayBack } from '../shell/Later.tsx'
import { show } from '../shell/screen.ts'
import { useText } from '../store/language.ts'

export function LiteracyView() {
  const t = useText()
  return (
    <Later over={t('literacy.label')} title={t('literacy.title')} sentence={t('shell.laterLiteracy')}>
      <WayBack to="dossier" onClick={() => show('dossier')} />
    </Later>
  )
}
