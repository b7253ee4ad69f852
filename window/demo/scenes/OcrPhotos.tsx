/*
 * Draws the two sample pages, a notebook leaf and a delivery slip, as SVG on a canvas of 600 by
 * 800 units. Each row carries its own box, from which Line places the text and Boxes the frame, so
 * the two agree without measuring anything. The frames come last within the tilted group: they
 * turn with the paper and are painted over it.
 */
import type { ReactNode } from 'react'
import { COMPANIES } from '../../../core/demo/demoPeople.ts'
import { classes } from '../../look/classes.ts'
import type { OcrRow, OcrSample } from '../../store/demo/demoArrivals.ts'
import { geometry } from './ocrSamples.ts'
import './OcrPhotos.css'

interface PhotoProps {
  /**
   * The y of a row is its React key, for the text and for the frame, so no two rows of a sample
   * may share one.
   */
  sample: OcrSample
  /** The rows read so far. */
  boxes: OcrRow[]
  done: boolean
}

/** A page of the coordinator's notebook, in her handwriting. */
export function NoteSvg({ sample, boxes, done }: PhotoProps) {
  // The ruling is a single path of 22 lines, 32 units apart, from y 88 down to 760; the paper ends
  // at 786.
  return (
    <Photo label="Photo du carnet" tilt={-1.4}>
      <rect className="photo-paper notebook" x="14" y="14" width="572" height="772" rx="6" />
      <path className="photo-ruling" d={Array.from({ length: 22 }, (_, i) => `M14 ${88 + i * 32}h572`).join('')} />
      <path className="photo-margin" d="M56 14v772" />
      <text className="photo-heading" x="70" y="56">
        CARNET DE CHANTIER — KPR
      </text>
      {sample.rows.map((row, i) => (
        <Line key={row.y} row={row} className="photo-hand" size={geometry(row, i).size * 1.12} />
      ))}
      <Boxes boxes={boxes} done={done} />
    </Photo>
  )
}

/** A printed delivery slip. */
export function SlipSvg({ sample, boxes, done }: PhotoProps) {
  // Sizes are fixed here, 26 for the first row and 20 for the others, while the notebook derives
  // them from geometry. Line fits either to the width of the row.
  return (
    <Photo label="Photo du bordereau" tilt={1.1}>
      <rect className="photo-paper" x="14" y="14" width="572" height="772" />
      <rect className="photo-brand" x="290" y="46" width="250" height="46" />
      <text className="photo-brand-name" x="415" y="76">
        {COMPANIES.MEX}
      </text>
      <path className="photo-rule heavy" d="M60 180h480" />
      <path className="photo-rule" d="M60 350h480M60 474h480M60 600h480" />
      {sample.rows.map((row, i) => (
        <Line key={row.y} row={row} className={classes('photo-print', i === 0 && 'bold')} size={i === 0 ? 26 : 20} />
      ))}
      <path className="photo-signature" d="M84 724c18-52 40-52 26-8s22-40 34-14 16-22 30-4 30-8 66-14" />
      <rect className="photo-stamp" x="340" y="626" width="200" height="120" />
      <text className="photo-stamp-name" x="440" y="692">
        Cachet entreprise
      </text>
      <Boxes boxes={boxes} done={done} />
    </Photo>
  )
}

function Photo({ label, tilt, children }: { label: string; tilt: number; children: ReactNode }) {
  // The rotation turns about 300, 400, the middle of the canvas, so the page tilts in place.
  return (
    <svg viewBox="0 0 600 800" role="img" aria-label={label}>
      <g transform={`rotate(${tilt} 300 400)`}>{children}</g>
    </svg>
  )
}

/** Drawn exactly as wide as its frame will be, whatever the face makes of it. */
function Line({ row, size, className }: { row: OcrRow; size: number; className: string }) {
  // A row at x 70, y 100, 300 wide and 30 high, in size 24, starts at 73 with its baseline at 100
  // + 15 + 8 = 123 and is stretched to 294. That leaves 3 units free on both sides; w has to be
  // more than 6.
  const { x, y, w, h, text } = row
  return (
    <text
      className={className}
      x={x + 3}
      y={y + h / 2 + size / 3}
      fontSize={size}
      textLength={w - 6}
      lengthAdjust="spacingAndGlyphs"
    >
      {text}
    </text>
  )
}

/**
 * The margin of a frame on each side, in canvas units. The same row of 300 by 30 at 70, 100 gets a
 * frame of 312 by 42 at 64, 94.
 */
const AROUND = 6

function Boxes({ boxes, done }: Omit<PhotoProps, 'sample'>) {
  return (
    <g className={classes('photo-boxes', done && 'done')}>
      {boxes.map(({ x, y, w, h }) => (
        <rect key={y} x={x - AROUND} y={y - AROUND} width={w + 2 * AROUND} height={h + 2 * AROUND} rx="6" />
      ))}
    </g>
  )
}
