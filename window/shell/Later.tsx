import type { ReactNode } from 'react'
import { Door, Empty, PageHead } from '../look/Page.tsx'
import { useText } from '../store/language.ts'
import { useDemo } from '../store/state.ts'
import { type ViewId, VIEWS_TITLE } from './requests.ts'
import { viewOn } from './screen.ts'

interface LaterProps {
  over: string
  title: string
  /** What is not there yet, or what can be done meanwhile. */
  sentence: string
  /** The ways out, as rows. */
  children: ReactNode
}

/** Stands where a screen will be. */
export function Later({ over, title, sentence, children }: LaterProps) {
  return (
    <div className="scroller">
      <div className="page narrow">
        <PageHead over={over} title={title} />
        <Empty sentence={sentence}>{children}</Empty>
      </div>
    </div>
  )
}

/** The way out to another view, by its name. */
export function WayBack({ to, onClick }: { to: ViewId; onClick: () => void }) {
  const t = useText()
  const view = useDemo((state) => viewOn(state, to))
  return <Door name={t('connect.back')} text={t(VIEWS_TITLE[view])} onClick={onClick} />
}
