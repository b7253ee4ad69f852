import { Door } from '../look/Page.tsx'
import { openFolder } from '../shell/commands.ts'
import { Later } from '../shell/Later.tsx'
import { show } from '../shell/screen.ts'
import { useText } from '../store/language.ts'
import { useDemo } from '../store/state.ts'

export interface TutorialViewProps {
  onDossier: () => void
  onConnect: () => void
  onLiteracy: () => void
}

/** Where a newcomer begins: the first step is a folder of their own. */
export function TutorialView({ onDossier }: TutorialViewProps) {
  const t = useText()
  const open = useDemo((state) => (state.mode === 'real' ? state.site.name : null))
  return (
    <Later over={t('shell.laterTutorial.over')} title={t('tutorial.help')} sentence={t('shell.laterTutorial.sentence')}>
      <Door name={t('tutorial.own')} text={t('shell.laterTutorial.own')} onClick={() => void openFolder()} />
      <Door
        name={t('firstSteps.identity.title')}
        text={t('settings.firm.hint')}
        onClick={() => show('settings', { section: 'settings-firm' })}
      />
      <Door
        name={t('language.title')}
        text={t('shell.laterTutorial.language')}
        onClick={() => show('settings', { section: 'settings-language' })}
      />
      {open !== null && <Door name={t('connect.back')} text={open} onClick={onDossier} />}
      <p className="second-line">{t('shell.laterTutorial.note')}</p>
    </Later>
  )
}
