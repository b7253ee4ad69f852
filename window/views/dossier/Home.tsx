import { FolderOpen } from 'lucide-react'
import type { ReactNode } from 'react'
import type { ActionView, Piece } from '../../../core/siteRecords.ts'
import { registerStats } from '../../../core/register/countActions.ts'
import { WORKFLOW_CHIPS } from '../../../core/worksheets/quickQuestions.ts'
import { Button } from '../../look/Button.tsx'
import { type Counter, Counters } from '../../look/Counters.tsx'
import { Working } from '../../look/Dot.tsx'
import { ONE_STOP } from '../../look/listArrowKeys.ts'
import { Door } from '../../look/Page.tsx'
import { typeset } from '../../look/typeset.tsx'
import { formatDateLong } from '../../store/interfaceDates.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { mailsToSort } from '../../store/mail/mailsToSort.ts'
import { folderOf } from '../../store/site/catalogEntry.ts'
import { showFolder } from '../../store/site/showFolder.ts'
import { hiddenBy, useDesk } from '../../store/state.ts'
import { WORKFLOW_COPY } from '../../store/worksheets/askQuestion.ts'
import { ListsQuestion } from '../shared/ListsQuestion.tsx'
import { FirstSteps } from '../site/FirstSteps.tsx'
import { isFirstReading } from './firstReading.ts'
import type { OnAsk } from './dossierNavigation.ts'
import './Home.css'

interface HomeProps {
  meetingTitle: string
  pieces: Piece[]
  register: ActionView[]
  onAsk: OnAsk
  onSiteSheet: (open: boolean) => void
}

/** How the site stands today, and what one may ask first. */
export function Home(props: HomeProps) {
  const t = useText()
  const hidden = useDesk(hiddenBy)
  return (
    <div className="table-pane home">
      <FirstSteps />
      {hidden ? (
        <>
          <h1 className="page-title">{t('store.frozen.title')}</h1>
          <p className="prose home-intro">{typeset(t(`store.frozen.${hidden}`))}</p>
        </>
      ) : (
        <Today {...props} />
      )}
    </div>
  )
}

function Today({ meetingTitle, pieces, register, onAsk, onSiteSheet }: HomeProps) {
  const t = useText()
  const today = useDesk((state) => state.today)
  const code = useDesk((state) => state.site.code)
  const real = useDesk((state) => state.mode === 'real')
  const indexing = useDesk((state) => state.indexing)
  const firstReading = useDesk(isFirstReading)
  const folderLost = useDesk((state) => state.folderLost)
  const empty = real && pieces.length === 0 && !indexing && !firstReading
  let intro = empty ? t('dossier.home.emptyIntro') : t('dossier.home.intro', { code, count: pieces.length })
  if (firstReading && folderLost && pieces.length === 0) intro = t('store.toast.folderUnreachableDetail')
  return (
    <>
      <p className="home-day">{capitalised(formatDateLong(today))}</p>
      <h1 className="page-title">{typeset(meetingTitle)}</h1>
      {indexing && (
        <p className="home-indexing">
          <Working>{t('dossier.home.indexing', { rank: indexing.rank, total: indexing.total })}</Working>
        </p>
      )}
      <p className="prose home-intro">{typeset(intro)}</p>
      <ListsQuestion />
      <Figures register={register} empty={empty} />
      {empty ? (
        <EmptyFolder onSiteSheet={onSiteSheet} />
      ) : (
        <div className="home-questions" {...ONE_STOP}>
          {WORKFLOW_CHIPS.map(({ id }) => {
            const question = t(WORKFLOW_COPY[id].question)
            return (
              <Door
                key={id}
                name={t(WORKFLOW_COPY[id].label)}
                text={t('common.quote', { text: question })}
                onClick={() => onAsk(question, id)}
              />
            )
          })}
        </div>
      )}
    </>
  )
}

function Figures({ register, empty }: { register: ActionView[]; empty: boolean }) {
  const t = useText()
  const emails: Counter = { label: t('dossier.home.emailsToSort'), value: useDesk(mailsToSort) }
  if (register.length === 0 && !empty) {
    return (
      <>
        <p className="prose home-note">{typeset(t('dossier.home.registerEmpty'))}</p>
        {emails.value !== 0 && <Counters className="home-figures" counters={[emails]} />}
      </>
    )
  }
  const { open, late, postponed } = registerStats(register)
  return (
    <Counters
      className="home-figures"
      counters={[
        { label: t('register.stats.open'), value: open },
        { label: t('register.stats.late'), value: late, tone: 'red' },
        {
          label: t('register.stats.postponed'),
          value: postponed,
          tone: 'amber',
          title: t('dossier.home.postponedTitle'),
        },
        emails,
      ]}
    />
  )
}

/** What can be done about a folder that holds nothing yet. */
function EmptyFolder({ onSiteSheet }: { onSiteSheet: (open: boolean) => void }) {
  const t = useText()
  const dir = useDesk(folderOf)
  return (
    <div className="home-doors">
      {dir && <p className="second-line">{t('dossier.home.openFolder', { path: lastFolders(dir) })}</p>}
      <EmptyDoor name="pieces">
        {dir && (
          <Button small icon={FolderOpen} onClick={() => void showFolder(dir)}>
            {t('dossier.home.pieces.action')}
          </Button>
        )}
      </EmptyDoor>
      <EmptyDoor name="workbook" />
      <EmptyDoor name="sheet">
        <Button small onClick={() => onSiteSheet(true)}>
          {t('dossier.home.sheet.action')}
        </Button>
      </EmptyDoor>
    </div>
  )
}

function EmptyDoor({ name, children }: { name: 'pieces' | 'workbook' | 'sheet'; children?: ReactNode }) {
  const t = useText()
  return (
    <div className="home-door">
      <h2>{t(`dossier.home.${name}.title`)}</h2>
      <p>{typeset(t(`dossier.home.${name}.detail`))}</p>
      {children}
    </div>
  )
}

/** "Chantiers/Résidence du Parc" */
function lastFolders(path: string): string {
  return path.split(/[\\/]/).filter(Boolean).slice(-2).join('/')
}

function capitalised(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1)
}
