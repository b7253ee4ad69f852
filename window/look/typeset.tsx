import { Fragment, type ReactNode } from 'react'

const CLOSING = /^[»:;?!—·›]/
const UNIT = /^(?:j|h|min|%|€|m|m²|km|kg|[KM]?[oB])(?:[.,)]|$)/
const REFERENCE = /^\S{0,9}[A-Z]\d{0,2}-\d\S{0,9}$/
const LONGEST = 40

/**
 * Keeps together what a line may not part: French signs and their word, "cage C", "5 j", "24 juillet", "A-098". The text
 * keeps its ordinary spaces, so that it is found and copied as it was written. `tail` (a citation mark) stays with the
 * last word.
 */
export function typeset(text: string, tail?: ReactNode): ReactNode {
  const [first = '', ...words] = text.split(' ')
  const groups = [first]
  let previous = first
  for (const word of words) {
    const group = groups[groups.length - 1] ?? ''
    if (belongTogether(previous, word) && group.length + word.length < LONGEST) groups[groups.length - 1] += ` ${word}`
    else groups.push(word)
    previous = word
  }
  const last = tail === undefined ? undefined : groups.pop()
  const line: ReactNode[] = []
  let plain = ''
  for (const [index, group] of groups.entries()) {
    const space = index === 0 ? '' : ' '
    if (group.includes(' ') || REFERENCE.test(group)) {
      line.push(plain + space, together(group, index))
      plain = ''
    } else plain += space + group
  }
  if (last === undefined) return line.length === 0 ? plain : [...line, plain]
  const withTail = (
    <Fragment key="end">
      {last}
      {tail}
    </Fragment>
  )
  // A word as long as a line has to be parted somewhere.
  const end = last.length < LONGEST ? together(withTail, groups.length) : withTail
  return [...line, groups.length > 0 ? `${plain} ` : plain, end]
}

function together(content: ReactNode, key: number): ReactNode {
  return (
    <span key={key} className="nowrap">
      {content}
    </span>
  )
}

function belongTogether(before: string, after: string): boolean {
  if (before.includes('\n') || after.includes('\n')) return false
  if (CLOSING.test(after) || before.endsWith('«')) return true
  if (/^\(?\d{1,2}$/.test(before) && /^\p{Ll}{3}/u.test(after)) return true
  if (/^[A-Z][.,)]?$/.test(after)) return /^\p{L}\p{Ll}+$/u.test(before)
  return (/^\(?[\d.,]+$/.test(before) && UNIT.test(after)) || (before.endsWith('n°') && /^\d/.test(after))
}

/** A paragraph to read: serif, at most some 78 characters wide. */
export function Prose({ children, className = 'prose' }: { children: string; className?: string }) {
  return <p className={className}>{typeset(children)}</p>
}
