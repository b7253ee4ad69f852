/*
 * Lays out the fields of a draft beside its preview, under a bar that leads on to the issue. The
 * composition comes in as typed and feeds the fields; `kept` is derived from it for the bar, the
 * obstacles, the actions named again and the preview. Changes leave through the functions of
 * correctDraft.ts, and the text areas show what comes back in the props. Which new actions need no
 * deadline is held here as state, and goes both into the obstacles and into `issue`.
 */
import { Fragment, useCallback, useId, useMemo, useState } from 'react'
import { withoutEmptied } from '../../core/reports/draftFromMeeting.ts'
import { placeOf } from '../../core/reports/defectPlace.ts'
import { type NamedAction, namedAgain, openedActions } from '../../core/reports/updateRegister.ts'
import { formatDateShort } from '../../core/dates.ts'
import type { ActionEntry } from '../../core/siteRecords.ts'
import type { ReportComposition, ReportDraft } from '../../core/siteState.ts'
import { Button } from '../look/Button.tsx'
import { TextArea } from '../look/Field.tsx'
import { handOnFocus } from '../look/handOnFocus.ts'
import { leadTo } from '../look/leadTo.ts'
import { Panel, SectionHead } from '../look/Page.tsx'
import { Ref } from '../look/Tag.tsx'
import { typeset } from '../look/typeset.tsx'
import { openLink } from '../shell/openScreen.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { refsHeldBack } from '../store/register/furtherLists.ts'
import { useClosings } from '../store/register/usePendingCommitments.ts'
import { updateReportDraft } from '../store/reports/reportDrafts.ts'
import { numberWanting } from '../store/reports/issueReport.ts'
import { reportRecipients } from '../store/reports/reportRecipients.ts'
import { isTutorial } from '../store/site/catalogEntry.ts'
import { retiredOf } from '../store/siteContext.ts'
import { useDesk } from '../store/state.ts'
import { NameMissing } from '../views/shared/NameMissing.tsx'
import {
  removeBlocker,
  removeContext,
  removeDefect,
  removeNamedAgain,
  updateDecision,
  updateSummary,
} from './correctDraft.ts'
import { DraftBar, type Obstacle } from './DraftBar.tsx'
import { draftObstacles } from './draftObstacles.ts'
import { DraftPreview } from './DraftPreview.tsx'
import { exportExample, issue } from './issueAndSend.ts'
import { NewActionFields } from './NewActionFields.tsx'
import { OTHER_READERS, OtherReaders, Recipients, useUnreachableFirms } from './Recipients.tsx'
import { ReportNumberField } from './ReportNumberField.tsx'
import { isUnsigned, signed } from './reportSignature.ts'
import { isWorking, useUnderWay } from './reportUnderWay.ts'
import { UnsavedRecording } from './UnsavedRecording.tsx'
import './DraftEditor.css'

interface DraftEditorProps {
  draft: ReportDraft
  /**
   * DraftEditor gets it as typed, while EditorBar takes the same prop filled with `kept`.
   */
  composition: ReportComposition
}

/** The draft is corrected beside the page that it will be. */
export function DraftEditor({ draft, composition }: DraftEditorProps) {
  const t = useText()
  /** The new actions that need no deadline. It is asked again at each visit. */
  const [undated, setUndated] = useState<ReadonlySet<string>>(new Set())
  // Works from the set that React hands in, so it needs no dependencies and stays the same
  // function between renders.
  const confirmUndated = useCallback((ref: string, confirmed: boolean) => {
    // A new set each time, since React passes over a state that is the same object. From {A-001,
    // A-002}, taking back A-001 leaves {A-002}; confirming A-002 twice still leaves it there once.
    setUndated((before) => new Set(confirmed ? [...before, ref] : [...before].filter((other) => other !== ref)))
  }, [])
  const { report, newActions } = composition
  const site = useDesk((state) => state.site)
  const siteId = site.id
  const firm = useDesk((state) => state.firm)
  const settings = useDesk((state) => state.settings)
  // Stays the same object until the composition or one of the other three changes. So confirming
  // an action as undated doesn't make the preview work out its lists again.
  const kept = useMemo(
    () => signed(withoutEmptied(composition), { site, firm, settings }),
    [composition, site, firm, settings],
  )
  const tutorial = useDesk(isTutorial)
  const unnumbered = useDesk((state) => (tutorial ? '' : numberWanting(report.number, state)))
  const waitsForLists = useDesk((state) => refsHeldBack(state).size > 0)
  const refOf = useOpenedRefs(newActions)
  // Judged on `kept`, so that the check and the preview see the same report. Outside the tutorial
  // one entry is enough to disable the issue button, which takes the first entry's text as its
  // title.
  const obstacles = draftObstacles({ draft, composition: kept, unnumbered, waitsForLists, undated, refOf })
  const unreachable = useUnreachableFirms(newActions)
  // The fields are drawn from `report`, not from `kept`, as the index given to `updateDecision` or
  // `removeDefect` counts in the list that is typed in. A decision has its index as key because
  // its text changes: a key made from the text would replace the text area at each stroke and lose
  // the cursor. The blockers' heading needs its ternary, since `&&` would draw a 0 for an empty
  // list.
  return (
    <>
      <EditorBar {...{ draft, undated, obstacles, unreachable }} composition={kept} />
      <div className="draft-sheet">
        <div className="draft-fields">
          <UnsavedRecording siteId={siteId} />
          {isUnsigned(kept, { firm }) && <NameMissing text={t('report.sheet.unsigned')} />}
          {draft.readUpTo && (
            <Panel
              title={t('report.sheet.transcriptCut')}
              text={t('report.sheet.transcriptCutDetail', { words: draft.readUpTo })}
            />
          )}
          {!tutorial && <ReportNumberField number={report.number} wanting={unnumbered} />}
          <SectionHead title={t('report.sheet.summary')} />
          <TextArea
            aria-label={t('report.sheet.summary')}
            lang={report.language}
            value={report.summary}
            onChange={(event) => updateSummary(siteId, event.target.value)}
          />
          {report.decisions.length > 0 && <SectionHead title={t('report.sheet.decisions')} />}
          {report.decisions.map(({ description, context }, index) => (
            <Fragment key={index}>
              <TextArea
                className="draft-decision"
                label={index + 1}
                aria-label={`${t('report.sheet.decisions')} ${index + 1}`}
                lang={report.language}
                value={description}
                onChange={(event) => updateDecision(siteId, index, event.target.value)}
              />
              {context && <Noted text={context} onRemove={() => removeContext(siteId, index)} />}
            </Fragment>
          ))}
          {report.defects.length > 0 && <SectionHead title={t('report.document.defects')} />}
          {report.defects.map((defect, index) => (
            <Noted
              key={defect.id}
              // "Peinture à reprendre" may be said of several rooms.
              text={[placeOf(defect), defect.description].filter(Boolean).join(' — ')}
              onRemove={() => removeDefect(siteId, index)}
            />
          ))}
          {report.blockers?.length ? <SectionHead title={t('report.document.blockers')} /> : null}
          {report.blockers?.map(({ description }, index) => (
            <Noted key={index} text={description} onRemove={() => removeBlocker(siteId, index)} />
          ))}
          {newActions.length > 0 && <SectionHead title={t('report.sheet.newActions')} />}
          {newActions.map((action, index) => (
            <NewActionFields
              key={action.ref}
              {...{ siteId, action, confirmUndated }}
              shownRef={refOf(action.ref)}
              first={index === 0}
              undated={undated.has(action.ref)}
            />
          ))}
          <NamedAgain composition={kept} />
          {!tutorial && <OtherReaders unreachable={unreachable} />}
          <p className="draft-note second-line">{typeset(t('report.sheet.readOnly'))}</p>
        </div>
        <DraftPreview composition={kept} progress={draft.tutorial} />
      </div>
    </>
  )
}

/** Under which references the new actions will enter the register: it may have given theirs since the draft. */
function useOpenedRefs(newActions: readonly ActionEntry[]): (ref: string) => string {
  const actions = useDesk((state) => state.actions)
  const folderLists = useDesk((state) => state.folderLists)
  return useMemo(() => {
    const opened = openedActions({ actions, retired: retiredOf({ folderLists }) }, newActions)
    // Pairs by position: `openedActions` has to give one entry for each new action, in the same
    // order, or the `!` fails. If it gives A-013 for a draft's A-012, the map leads from A-012 to
    // A-013.
    const refs = new Map(newActions.map(({ ref }, at) => [ref, opened[at]!.ref]))
    return (ref) => refs.get(ref) ?? ref
  }, [actions, folderLists, newActions])
}

/** What a model put into the report, to be taken out again. */
function Noted({ text, onRemove }: { text: string; onRemove: () => void }) {
  const t = useText()
  // The button is named by itself and then by the text; otherwise the remove buttons of a list
  // would all sound alike in a screen reader.
  const [button, words] = [useId(), useId()]
  // React calls `handOnFocus` with the paragraph when it appears, and runs the function it
  // returned when the paragraph goes. An arrow written here would be new at each render, and the
  // clean-up would then run at each render too.
  return (
    <p className="draft-noted" ref={handOnFocus}>
      <span id={words}>{typeset(text)}</span>
      <Button id={button} aria-labelledby={`${button} ${words}`} small kind="plain" onClick={onRemove}>
        {t('report.sheet.remove')}
      </Button>
    </p>
  )
}

/** The actions that the meeting came back to, with what becomes of them. */
function NamedAgain({ composition }: { composition: ReportComposition }) {
  const t = useText()
  const actions = useDesk((state) => state.actions)
  const named = namedAgain(actions, composition)
  if (named.length === 0) return null
  const { siteId, date } = composition.report
  // The year is dropped when it is that of the report's own date. In a report of 2026, 24/07/2026
  // is cut to its first five characters, 24/07, while 15/01/2027 keeps its ten. The form is French
  // in any interface language.
  const day = (iso?: string): string => {
    if (!iso) return t('labels.noDeadline')
    return formatDateShort(iso, 'fr').slice(0, iso.slice(0, 4) === date.slice(0, 4) ? 5 : 10)
  }
  // `now` is the deadline in the register, `heard` the one in the named entry. Closed is asked
  // before staying, and staying before moving. With 2026-07-24 in the register and a move to
  // 2026-07-31, a report of 2026 shows "24/07 → 31/07"; a move without a deadline falls through to
  // the unchanged text.
  const becomes = ({ deadline, moves, stays, isClosed }: NamedAction, now?: string): string => {
    const heard = day(deadline)
    if (isClosed) return t('report.sheet.closedSince', { heard })
    if (stays) return t('report.sheet.stays', { day: day(now), heard })
    return moves && deadline ? `${day(now)} → ${heard}` : t('report.sheet.unchanged', { day: day(now) })
  }
  const lineOf = (again: NamedAction): string => {
    // A named entry whose reference is not among `actions` would throw here, so both have to come
    // from the same register.
    const { ref, description, deadline } = actions.find((action) => action.ref === again.ref)!
    return `${ref} · ${becomes(again, deadline)} — ${description}`
  }
  return (
    <div className="draft-postponed">
      <SectionHead title={t('report.sheet.namedAgain')} />
      {named.map((again) => (
        <Noted key={again.ref} text={lineOf(again)} onRemove={() => removeNamedAgain(siteId, again.ref)} />
      ))}
      {named.some(({ moves }) => moves) && <p className="second-line">{t('report.sheet.postponedApplied')}</p>}
      <Settled />
    </div>
  )
}

/** No report closes an action by itself. */
function Settled() {
  const t = useText()
  const closings = useClosings().refs
  // The first sentence stands even with no closings. The references get an `onClick`, without
  // which `Ref` would draw plain text instead of a button.
  return (
    <p>
      {t('report.sheet.settled')}
      {closings.length > 0 && ` ${t('report.sheet.closings')}`}
      {closings.map((ref) => (
        <Fragment key={ref}>
          {' '}
          <Ref onClick={() => openLink({ type: 'action', ref })}>{ref}</Ref>
        </Fragment>
      ))}
    </p>
  )
}

/**
 * Fills DraftBar with the counts, the ways on and what hinders them. In the tutorial the main
 * button exports an example instead of issuing, waits for `reviewed` and not for the obstacles,
 * and the recipients are left out.
 */
function EditorBar({
  draft,
  composition,
  undated,
  obstacles,
  unreachable,
}: DraftEditorProps & { undated: ReadonlySet<string>; obstacles: Obstacle[]; unreachable: string[] }) {
  const t = useText()
  // Takes the whole state, so that the bar follows any change of it. `reportRecipients()` below
  // gets nothing handed in, and its count is only as fresh as the last render.
  const { site, actions, microsoftAccount: account } = useDesk((state) => state)
  const tutorial = useDesk(isTutorial)
  const working = useUnderWay(() => isWorking(site.id))
  // The same list for the number on the button and for the mail.
  const recipients = reportRecipients()
  const count = recipients.length
  const postponed = namedAgain(actions, composition).filter(({ moves, deadline }) => moves && deadline)
  const hint = t('report.gate.sheetHint', {
    newActions: t('report.gate.toOpen', { count: composition.newActions.length }),
    postponed: t('report.gate.postponed', { count: postponed.length }),
    recipients: t('report.recipient', { count }),
    channel: account ? t('report.gate.channelMailbox', { email: account.email }) : t('report.gate.channelMailClient'),
  })
  // `issue` gets the very list that was counted for its label. The label speaks of the mailbox
  // only with both an account and at least one recipient. Going back stays possible while
  // obstacles remain.
  return (
    <DraftBar
      draft={draft}
      headline={t(tutorial ? 'tutorial.reviewTitle' : 'report.gate.sheet')}
      hint={tutorial ? t('tutorial.pdfHint') : hint}
      more={
        !tutorial && (
          <>
            <Recipients of={recipients} undecided />
            {unreachable.length > 0 && (
              <Button kind="link" className="draft-unreachable" onClick={() => leadTo(OTHER_READERS)}>
                {t('report.gate.noAddress', { firms: unreachable.join(', ') })}
              </Button>
            )}
          </>
        )
      }
      obstacles={obstacles}
    >
      <Button
        kind="plain"
        busy={working && !tutorial}
        onClick={() => updateReportDraft(site.id, { phase: 'source' }, draft.id)}
      >
        {t('common.back')}
      </Button>
      {tutorial ? (
        <Button kind="main" busy={working} disabled={!draft.tutorial?.reviewed} onClick={() => void exportExample()}>
          {t(working ? 'tutorial.exporting' : 'tutorial.export')}
        </Button>
      ) : (
        <Button
          kind="main"
          busy={working}
          disabled={obstacles.length > 0}
          title={obstacles[0]?.text}
          onClick={() => void issue(undated, recipients)}
        >
          {t(account && count > 0 ? 'report.gate.issueFromMailbox' : 'report.gate.issue')}
          {count > 0 && ` ${t('report.gate.toRecipients', { recipients: t('report.recipient', { count }) })}`}
        </Button>
      )}
    </DraftBar>
  )
}
