/*
 * Lays out the register page: head, workbook lists, actions, the form for a new action and the
 * stakeholders. A focus request is checked against the site on screen, and its shape then decides
 * which section receives it. The figures and the export button are built from the store and the
 * bridge directly, so the view hands them nothing.
 */
import { Download } from 'lucide-react'
import { useRef, useState } from 'react'
import { codeIn } from '../../../core/failureCodes.ts'
import { registerStats } from '../../../core/register/countActions.ts'
import { Button } from '../../look/Button.tsx'
import { Counters } from '../../look/Counters.tsx'
import { PageHead } from '../../look/Page.tsx'
import type { RegisterFocus } from '../../shell/screenRequests.ts'
import { bridge, failureText } from '../../store/bridge.ts'
import { t, useText } from '../../store/interfaceLanguage.ts'
import { exportRegister } from '../../store/register/changeActions.ts'
import { useDesk, useRegister } from '../../store/state.ts'
import { toast } from '../../store/showNotices.ts'
import { ActionList } from './ActionList.tsx'
import { EmptyRegister } from './EmptyRegister.tsx'
import { WorkbookLists } from './WorkbookLists.tsx'
import { NewAction } from './NewAction.tsx'
import { Stakeholders } from './Stakeholders.tsx'
import './Register.css'

/** The site's register: every action with its origin, its postponements and its deadline, and who owes them. */
export function RegisterView({ focus }: { focus: RegisterFocus | null }) {
  const t = useText()
  const site = useDesk((state) => state.site)
  const register = useRegister()
  // Shared by two siblings: NewAction receives it as `first`, and the empty register's `onEnter`
  // focuses whatever field is attached to it.
  const newAction = useRef<HTMLInputElement>(null)
  const empty = register.length === 0
  // A request for another site is dropped, as its ids and firm names would be sought among the
  // wrong records. A request with an `id` has no effect while the register is empty, since
  // ActionList isn't rendered then.
  const wanted = focus?.siteId === site.id ? focus : null
  return (
    <div className="scroller">
      <div className="page">
        <PageHead
          over={t('register.eyebrow', { code: site.code })}
          title={t('register.title')}
          intro={t('register.intro')}
          tools={<ExportButton />}
          side={empty ? undefined : <Figures />}
        />
        <WorkbookLists focus={wanted && 'lists' in wanted ? wanted : null} />
        {empty ? (
          <EmptyRegister onEnter={() => newAction.current?.focus()} />
        ) : (
          <ActionList site={site} register={register} focus={wanted && 'id' in wanted ? wanted : null} />
        )}
        <NewAction first={newAction} />
        <Stakeholders focus={wanted && 'company' in wanted ? wanted : null} />
      </div>
    </div>
  )
}

function Figures() {
  const t = useText()
  const { open, late, postponed, closed } = registerStats(useRegister())
  return (
    <Counters
      className="register-figures"
      counters={[
        { label: t('register.stats.open'), value: open },
        { label: t('register.stats.late'), value: late, tone: 'red' },
        { label: t('register.stats.postponed'), value: postponed, tone: 'amber' },
        { label: t('register.stats.closed'), value: closed, tone: 'muted' },
      ]}
    />
  )
}

function ExportButton() {
  const t = useText()
  const [writing, setWriting] = useState(false)
  const { native } = bridge()

  async function write(): Promise<void> {
    // Without the native side the button stays clickable and answers with a notice, so the user
    // learns why no file is written.
    if (!native) return toast(t('register.export.webTitle'), t('register.export.webDetail'))
    setWriting(true)
    // Catching here lets the next line run after a failure too. A rejection that got past it would
    // leave the button disabled.
    await exportRegister().catch(tellNotExported)
    setWriting(false)
  }

  return (
    <Button
      kind="link"
      icon={Download}
      title={native ? t('register.export.title') : t('register.export.webTitle')}
      disabled={writing}
      onClick={() => void write()}
    >
      {t('register.export.action')}
    </Button>
  )
}

/**
 * Stands outside the components, where hooks can't be called, so it words its notice with the
 * imported `t`. One code has a sentence of its own; any other error, or a text without a code,
 * gets the general one.
 */
function tellNotExported(error: unknown): void {
  const refused = codeIn(failureText(error)) === 'archive_export_outside_dossier'
  toast(t('register.export.failedTitle'), t(refused ? 'register.export.placeRefused' : 'register.export.notWritten'))
}
