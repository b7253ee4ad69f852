/*
 * Shows the exercise when the open site is a catalogued example with a folder, and the welcome
 * otherwise. Both get the same runner, made here, so its busy and failed state outlasts the switch
 * between them and a failure is told in one place.
 */
import { OWN_FILMS } from '../../core/settings.ts'
import { typeset } from '../look/typeset.tsx'
import { show } from '../shell/openScreen.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { newSite } from '../store/opening/openArchiveOrDeleteSite.ts'
import { useDesk } from '../store/state.ts'
import { TutorialExercise } from './TutorialExercise.tsx'
import { useFilmHosting } from './FilmPanel.tsx'
import { useRunner } from './runner.ts'
import { TutorialWelcome } from './TutorialWelcome.tsx'
import './Tutorial.css'

/** Where a newcomer begins: a first report on an example site, then a folder of their own. */
export function TutorialView() {
  const t = useText()
  // Any site that is not marked as a tutorial gives undefined here, even if it is in the catalog.
  const entry = useDesk(({ catalog, site }) => catalog.find(({ id, tutorial }) => id === site.id && tutorial))
  const runner = useRunner()
  // While the hosting is still null it counts as the app's own films, so the offline wording comes
  // first.
  const filmsOffline = (useFilmHosting() ?? OWN_FILMS) === OWN_FILMS
  // Without a new site the view stays where it is.
  const onOwn = (): void => runner.run(async () => (await newSite()) && show('dossier'))
  return (
    <div className="scroller">
      <div className="page tutorial">
        {entry?.dir ? (
          <TutorialExercise example={{ id: entry.id, dir: entry.dir }} {...{ runner, onOwn }} />
        ) : (
          <TutorialWelcome {...{ runner, onOwn }} />
        )}
        {runner.failed && (
          <p className="tutorial-failed" role="alert">
            {typeset(t('tutorial.failed'))}
          </p>
        )}
        <footer className="tutorial-foot second-line">
          <p>
            {typeset(`${t(filmsOffline ? 'tutorial.offline' : 'tutorial.offlineHosted')} ${t('tutorial.frFiles')}`)}
          </p>
          <p>{typeset(t('tutorial.pause'))}</p>
        </footer>
      </div>
    </div>
  )
}
