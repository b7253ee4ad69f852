/*
 * Draws the client's document site as plain markup without any handlers: folders at the side,
 * tabs, and either the table of reports or the shared schedule. The stage alone decides what
 * changes: its step tells whether the report is being uploaded or already filed, and its other
 * fields fill the form, move a bar and mark the notice as sent. The surrounding browser finds
 * elements by their data-target to place the pointer, so these names must match the targets in the
 * pilot script.
 */
import { PEOPLE } from '../../../core/demo/demoPeople.ts'
import { DEMO_SITE } from '../../../core/demo/demoSites.ts'
import { classes } from '../../look/classes.ts'
import { DMS_BRAND, FILED_REPORT, PILOT_DMS, type PilotStage, type PilotStep } from './pilotScript.ts'
import { Progress } from './SceneStep.tsx'
import './PilotWebsite.css'

/** The client's document site with its shared schedule, as the pilot has left them so far. */
export function PilotWebsite({ stage }: { stage: PilotStage }) {
  // React writes data-chosen as the text true or false. The attribute is therefore present in both
  // cases, and a style has to test its value.
  const { selection, tab } = stage
  return (
    <div className="dms">
      <div className="dms-side">
        <p className="dms-brand">{DMS_BRAND}</p>
        <p data-target="projet-kpr" data-chosen={selection === 'projects'}>
          {`${DEMO_SITE.code} — ${DEMO_SITE.name}`}
        </p>
        <p>VLM — Les Vergers de Lomener</p>
        <hr />
        <p data-target="dossier-cr" data-chosen={selection === 'documents'}>
          Comptes-rendus OPC
        </p>
        <p>Plans EXE</p>
        <p>Marchés</p>
      </div>
      <div className="dms-page">
        <div className="dms-tabs">
          <span data-chosen={tab === 'documents'}>Documents</span>
          <span data-target="onglet-planning" data-chosen={tab === 'schedule'}>
            Planning partagé
          </span>
          <span>Intervenants</span>
        </div>
        {tab === 'documents' ? <Documents stage={stage} /> : <Schedule stage={stage} />}
      </div>
    </div>
  )
}

/**
 * Shortens the first word to its initial: "Jane Doe" becomes "J. Doe". A hyphenated first name is
 * one word and also leaves one initial.
 */
const COORDINATOR = PEOPLE.director.replace(/^(.)\S*/, '$1.')
/**
 * The file name is the key of its row, and each cell's text the key of the cell. File names must
 * therefore differ from one another, and so must the texts within a row.
 */
const EARLIER = [
  ['KPR-017_CR_reunion_17.pdf', 'A', '07/07/2026', COORDINATOR],
  ['KPR-016_CR_reunion_16.pdf', 'A', '30/06/2026', COORDINATOR],
  ['KPR-015_CR_reunion_15.pdf', 'B', '24/06/2026', COORDINATOR],
]

function Documents({ stage }: { stage: PilotStage }) {
  // Being filed is a matter of position in the script: it holds from the schedule step onwards. If
  // upload were step 2 and schedule step 6, the form would show during 2 to 5, and from 6 the new
  // row would take its place. Reordering the steps changes this.
  const filed = stage.step >= indexOf('schedule')
  // The new report goes on top, in a fresh array, so EARLIER stays as it is for the next showing.
  const rows = filed ? [[FILED_REPORT, 'A', '09/07/2026', `Quillbeam pour ${COORDINATOR}`], ...EARLIER] : EARLIER
  return (
    <>
      <div className="dms-head">
        <p>Comptes-rendus OPC — KPR</p>
        <span className="dms-button" data-target="btn-upload">
          ⬆ Téléverser
        </span>
      </div>
      {stage.step >= indexOf('upload') && !filed && <Upload stage={stage} />}
      <table className="dms-table">
        <thead>
          <tr>
            {['Document', 'Indice', 'Date', 'Déposé par'].map((column) => (
              <th key={column}>{column}</th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map((cells) => (
            <tr key={cells[0]} className={classes(cells[0] === FILED_REPORT && 'new')}>
              {cells.map((cell) => (
                <td key={cell}>{cell}</td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </>
  )
}

function Upload({ stage: { step, progress, revision, date } }: { stage: PilotStage }) {
  // The progress bar gives way to the file size at exactly 100, so the cues have to end on that
  // very number.
  const over = progress === 100
  return (
    <div className="dms-upload">
      <p>{over ? `${FILED_REPORT} · 214 Ko` : FILED_REPORT}</p>
      {!over && <Progress percent={progress} label={FILED_REPORT} />}
      <div className="dms-form">
        <p>
          Indice
          <span className="dms-field" data-target="champ-indice" data-chosen={step === indexOf('indice')}>
            {revision}
          </span>
        </p>
        <p>
          Date de diffusion
          <span className="dms-field" data-target="champ-date" data-chosen={step === indexOf('date')}>
            {date}
          </span>
        </p>
        <span className="dms-button" data-target="btn-save">
          Enregistrer
        </span>
        <span className="dms-button second">Annuler</span>
      </div>
    </div>
  )
}

/**
 * The schedule recognises the bar that moves by this name, so the list and the comparison share
 * one constant.
 */
const JOINERY = 'Menuiseries cage C — pose'

/**
 * Moving shifts the joinery bar from 42–60 to 62–80 percent and keeps its length of 18. Start and
 * length together must stay within 100, or the bar would run past its track.
 */
function Schedule({ stage: { moved, notified } }: { stage: PilotStage }) {
  // Where each bar begins and how long it is, in percent of the track.
  const tasks = [
    ['Reprise acrotères zone B', 22, 12],
    ['Cloisons R+1', 8, 30],
    [JOINERY, moved ? 62 : 42, 18],
    ['Gaines palières R+1', 60, 16],
    ['Faïences SDB', 78, 20],
  ] as const
  return (
    <>
      <div className="dms-head">
        <p>Planning TCE — juillet 2026</p>
        <span className={classes('dms-button', notified && 'second')} data-target="btn-notify">
          {notified ? '✓ MOE notifiée' : 'Enregistrer + notifier'}
        </span>
      </div>
      <div className="dms-task dms-weeks">
        <span />
        <div>
          {['S28', 'S29', 'S30', 'S31', 'S32'].map((week) => (
            <span key={week}>{week}</span>
          ))}
        </div>
      </div>
      {tasks.map(([name, start, width]) => {
        // The visible bar and the pointer's target take the same object, so both always have the
        // same destination.
        const place = { left: `${start}%`, width: `${width}%` }
        const joinery = name === JOINERY
        return (
          <div key={name} className={classes('dms-task', joinery && 'apart', joinery && moved && 'moved')}>
            <span>{name}</span>
            <div className="dms-track">
              <span className="dms-bar" style={place} />
              {/* The bar glides; the pointer aims at where it comes to rest. */}
              {joinery && <span style={place} data-target="tache-mex" />}
            </div>
          </div>
        )
      })}
    </>
  )
}

/**
 * An id that the script lacks gives -1. A test such as step >= indexOf(id) would then hold from
 * step 0 on, so renaming a step means changing the ids used here as well.
 */
function indexOf(id: PilotStep['id']): number {
  return PILOT_DMS.steps.findIndex((step) => step.id === id)
}
