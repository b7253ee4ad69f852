import { typeset } from './typeset.tsx'
import './Notice.css'

interface NoticeProps {
  /** A short word in front: "OK", "EM". */
  tag?: string
  ok?: boolean
  title: string
  detail?: string
}

/** Says that something happened, without asking for anything. */
export function Notice({ tag, ok, title, detail }: NoticeProps) {
  return (
    <div className="notice">
      {tag && <span className={ok ? 'notice-tag ok' : 'notice-tag'}>{tag}</span>}
      <div>
        <p className="notice-title">{typeset(title)}</p>
        {detail && <p className="notice-detail">{typeset(detail)}</p>}
      </div>
    </div>
  )
}
