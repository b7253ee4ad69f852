import { typeset } from './typeset.tsx'
import './Notice.css'

interface NoticeProps {
  /** A short word in front: "OK", "EM". */
  tag?: string
  ok?: boolean
  title: string
  lines?: string[]
}

/** Says that something happened, without asking for anything. */
export function Notice({ tag, ok, title, lines = [] }: NoticeProps) {
  return (
    <div className="notice">
      {tag && <span className={ok ? 'notice-tag ok' : 'notice-tag'}>{tag}</span>}
      <div>
        <p className="notice-title">{typeset(title)}</p>
        {lines.map((line, at) => (
          <p key={at} className="notice-detail">
            {typeset(line)}
          </p>
        ))}
      </div>
    </div>
  )
}
