/*
 * Describes two sample pages as if they had been photographed and read: where each row lies, its
 * text and confidence, and the commitments found in it. The handwritten note gets its row widths
 * from `geometry`, while the printed slip states them. The commitments and references are what the
 * worksheet builder and the store work from once a page has been read.
 */
import { COMPANIES, PEOPLE } from '../../../core/demo/demoPeople.ts'
import { DEMO_SITE } from '../../../core/demo/demoSites.ts'
import { GLAZING } from '../../../core/demo/demoReports.ts'
import type { OcrRow, OcrSample } from '../../store/demo/demoArrivals.ts'

/**
 * Shared by the title and the first row, so the number read on the page matches the one it is
 * filed under.
 */
const SLIP_NUMBER = '26-0741'

/**
 * The note's tuples are y, text, confidence; the slip's have a width after y. A commitment that
 * postpones names its action in `actionRef`, and a new one has none. The glazing description is a
 * shared constant because the report recognises an action already opened by its exact description.
 */
export const OCR_SAMPLES: Record<OcrSample['id'], OcrSample> = {
  note: {
    id: 'note',
    title: 'Carnet de visite — page du 15 juillet',
    file: 'IMG_4127.HEIC',
    kind: 'note',
    ref: 'NT-11',
    meta: 'manuscrit · 1 page · OCR',
    author: PEOPLE.director,
    rows: (
      [
        [86, 'Visite du 15/07 — 8h15', 0.98],
        [174, 'B24 (R+2) : vitrage rayé toujours en place →', 0.94],
        [238, 'relancer Tréhorval (sans surcoût, CCTP 5.2)', 0.91],
        [324, 'Cage A, R+1 : fissure reprise par le plâtrier', 0.95],
        [388, 'à vérifier après séchage, jeudi 16', 0.93],
        [474, 'Cage C : coffret OK ce matin, différentiel neuf', 0.96],
        [538, '→ à confirmer avec l’électricien en réunion', 0.9],
        [624, 'Zone B : acrotères démarrés, 2 compagnons', 0.95],
        [688, 'fin annoncée vendredi 17', 0.97],
      ] as const
    ).map(([y, text, confidence], i) => {
      // Measured by the function that also gives the drawn size, so the row's box follows its
      // text. `geometry` is a function declaration and therefore usable here, above its own place;
      // as a `const` it would throw when the module loads.
      const { width } = geometry({ text }, i)
      return { x: 70, y, w: width, h: i === 0 ? 44 : 50, text, confidence }
    }),
    commitments: [
      {
        description: 'Vérifier après séchage la reprise d’enduit au plafond de la cage A, R+1',
        owner: PEOPLE.PLA,
        deadline: '2026-07-16',
        tradeCode: 'PLA',
        disposition: 'new-action',
      },
      { description: GLAZING, owner: PEOPLE.MEX, deadline: '2026-07-24', tradeCode: 'MEX', disposition: 'new-action' },
    ],
    refs: ['A-121', 'A-098'],
  },
  slip: {
    id: 'slip',
    title: `Bordereau de livraison n°${SLIP_NUMBER} — ${COMPANIES.MEX}`,
    file: 'IMG_4131.HEIC',
    kind: 'doe',
    ref: 'BL-01',
    meta: 'photographié · 1 page · OCR',
    author: COMPANIES.MEX,
    rows: (
      [
        [122, 470, `BORDEREAU DE LIVRAISON N°${SLIP_NUMBER}`, 0.99],
        [204, 424, `Fournisseur : ${COMPANIES.MEX}, Lanvégan`, 0.98],
        [250, 424, `Chantier : ${DEMO_SITE.name}, ${DEMO_SITE.commune}`, 0.97],
        [296, 414, 'Livraison prévue : vendredi 24/07/2026 à 7h30', 0.98],
        [374, 376, '18 châssis aluminium — cage C, R+1 à R+4', 0.96],
        [420, 292, 'Vitrage feuilleté 44.2, peu émissif', 0.95],
        [498, 474, 'Transport : semi-remorque 12 m, grue mobile requise', 0.93],
        [544, 420, `Contact livraison : ${PEOPLE.MEX}, 06 39 98 41 27`, 0.92],
        [626, 218, 'Signature du chauffeur :', 0.88],
      ] as const
    ).map(([y, w, text, confidence], i) => ({ x: 60, y, w, h: i === 0 ? 40 : 30, text, confidence })),
    commitments: [
      {
        description: 'Livraison des menuiseries de la cage C confirmée par bordereau le 24 juillet à 7h30',
        owner: PEOPLE.MEX,
        deadline: '2026-07-24',
        tradeCode: 'MEX',
        actionRef: 'A-124',
        disposition: 'postpone-deadline',
      },
      {
        description: 'Prévoir la grue mobile et le plan de circulation pour la livraison du 24/07',
        owner: PEOPLE.GO,
        deadline: '2026-07-23',
        tradeCode: 'GO',
        disposition: 'new-action',
      },
    ],
    refs: ['A-124'],
  },
}

/** How large a handwritten row is drawn: a long one is squeezed to fit the page. */
export function geometry({ text }: Pick<OcrRow, 'text'>, index: number): { size: number; width: number } {
  // A character is taken to be half as wide as the font size, so `half * size` estimates the
  // length of the row.
  const half = text.length / 2
  // The first row may reach size 28 and the others 23. A first row of 22 characters keeps 28 and
  // is 10 + 11 * 28 = 318 wide; a later one of 47 drops to floor(500 / 23.5) = 21. From 63
  // characters on the floor of 16 holds, and the width is cut at 500. An empty text divides by
  // zero, but `Math.min` turns the infinity into the usual size, with a width of 10.
  const size = Math.max(16, Math.min(index === 0 ? 28 : 23, Math.floor(500 / half)))
  return { size, width: Math.min(500, 10 + half * size) }
}
