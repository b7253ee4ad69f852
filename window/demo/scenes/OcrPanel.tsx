/*
 * Animates the reading of a photographed page from a single clock. The elapsed milliseconds give
 * the place of the scan line and the number of rows read, and those rows go both to the photo as
 * frames and to the list beside it. When the clock has run out, onDone receives the sample; the
 * finished look waits until the parent sets done.
 */
import { useEffect, useState } from 'react'
import { classes } from '../../look/classes.ts'
import { Dot } from '../../look/Dot.tsx'
import { typeset } from '../../look/typeset.tsx'
import type { OcrSample } from '../../store/demo/demoArrivals.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { useOnce } from './cues.ts'
import { NoteSvg, SlipSvg } from './OcrPhotos.tsx'
import './OcrPanel.css'

interface OcrPanelProps {
  sample: OcrSample
  /** The page is in the dossier, and its worksheet below. */
  done: boolean
  onDone: (sample: OcrSample) => void
}

const FIRST_ROW_MS = 500
const ROW_MS = 320
const SCAN_MARGIN_MS = 900
const REST_MS = 300

/** A photographed page is read line by line: each is framed on the photo and listed with how surely it was read. */
export function OcrPanel({ sample, done, onDone }: OcrPanelProps) {
  const t = useText()
  const { rows, file, title, commitments } = sample
  // Five rows give 900 + 5 × 320 = 2500 ms of scanning, and onDone follows at 2800. The last row
  // is read at 2100, so the scan line has 400 ms left, whatever the number of rows.
  const scanTime = SCAN_MARGIN_MS + ROW_MS * rows.length
  const elapsed = useClock(scanTime + REST_MS)
  useOnce(elapsed >= scanTime + REST_MS, () => onDone(sample))
  // At 1200 ms, (1200 - 500) / 320 is 2.19, so two rows are read. Before 500 ms the result is
  // negative, and slice would then count from the end and show rows too early; hence the lower
  // bound of 0.
  const read = rows.slice(0, Math.max(0, Math.floor((elapsed - FIRST_ROW_MS) / ROW_MS)))
  const Photo = sample.id === 'note' ? NoteSvg : SlipSvg

  return (
    <section className="table-pane scene ocr" aria-label="Lecture OCR">
      <div className="ocr-photo" lang="fr">
        <Photo sample={sample} boxes={read} done={done} />
        {elapsed < scanTime && <span className="ocr-scan" style={{ top: `${(100 * elapsed) / scanTime}%` }} />}
      </div>
      <div>
        <header className="scene-head" lang="fr">
          <div className="scene-over">
            <p className="over-title marked">
              {!done && <Dot kind="working" />}
              {done ? 'Page lue' : 'Lecture de la page'}
            </p>
            <span className="file-name">{file}</span>
          </div>
          <h1 className="section-title">{typeset(title)}</h1>
        </header>
        <ol className="ocr-rows" lang="fr">
          {read.map(({ text, confidence }, i) => (
            <li key={text}>
              <span>{String(i + 1).padStart(2, '0')}</span>
              <span className="ocr-text">{typeset(text)}</span>
              <span>{`${Math.round(confidence * 100)} %`}</span>
            </li>
          ))}
        </ol>
        <p className={classes('ocr-count', done && 'done')} role={done ? 'status' : undefined}>
          {done
            ? typeset(t('dossier.ocr.detected', { count: commitments.length }))
            : t('dossier.ocr.reading', { read: read.length, total: rows.length })}
        </p>
      </div>
    </section>
  )
}

/** The milliseconds since the scene was shown, at every frame until `end` has passed. */
function useClock(end: number): number {
  const [elapsed, setElapsed] = useState(0)
  useEffect(() => {
    const start = performance.now()
    let frame = requestAnimationFrame(function tick() {
      const now = performance.now() - start
      // The time is stored before the test, so the last value is at or past the end. The caller's
      // onDone condition relies on that.
      setElapsed(now)
      if (now < end) frame = requestAnimationFrame(tick)
    })
    // Each tick replaces the frame number, so this cancels the request that is still pending.
    return () => cancelAnimationFrame(frame)
  }, [end])
  return elapsed
}
