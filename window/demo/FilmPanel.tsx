import { useEffect, useState } from 'react'
import { OWN_FILMS } from '../../core/settings.ts'
import { type Film, filmName, NARRATION } from '../../locales/narration.ts'
import { typeset } from '../look/typeset.tsx'
import { bridge } from '../store/bridge.ts'
import { currentLanguage, useText } from '../store/interfaceLanguage.ts'
import { bringIntoView } from './scrolling.ts'
import { TutorialTranscript } from './TutorialTranscript.tsx'
import './FilmPanel.css'

/** A film with its captions, and its narration for whoever would rather read. */
export function FilmPanel({ film }: { film: Film }) {
  const t = useText()
  const language = currentLanguage()
  const hosting = useFilmHosting()
  const [failed, setFailed] = useState(false)
  const address = `${hosting}${filmName(film, language)}`
  return (
    // Brought into view once, when it has its player: the next step's film must not scroll the transcript away.
    <div ref={hosting ? bringIntoView : undefined} className="tutorial-film">
      <p className="second-line">{typeset(t('tutorial.videoHint'))}</p>
      {failed && <p role="status">{typeset(t('tutorial.videoError'))}</p>}
      {!failed && hosting && (
        <video
          key={address}
          src={`${address}.mp4`}
          controls
          preload="metadata"
          crossOrigin="anonymous"
          aria-label={t('tutorial.video')}
          onError={() => setFailed(true)}
        >
          <track
            kind="captions"
            src={`${address}.vtt`}
            srcLang={language}
            label={language === 'en' ? 'English' : 'Français'}
            default
          />
        </video>
      )}
      <TutorialTranscript text={NARRATION[film][language].join('\n')} lang={language} />
    </div>
  )
}

/** Where the films lie; null until the main part has said so. */
export function useFilmHosting(): string | null {
  const [hosting, setHosting] = useState<string | null>(null)
  useEffect(() => {
    void bridge()
      .info()
      .then(({ filmHosting }) => setHosting(filmHosting || OWN_FILMS))
  }, [])
  return hosting
}
