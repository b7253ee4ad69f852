/** Leads to a place of the page, or to a field in it, also where that is folded away. */
export function leadTo(id: string, field?: string): void {
  const place = document.getElementById(id)
  const target = field ? place?.querySelector<HTMLElement>(field) : place
  for (let fold = target?.closest('details'); fold; fold = fold.parentElement?.closest('details')) fold.open = true
  target?.focus({ preventScroll: true })
  target?.scrollIntoView({ block: 'center' })
}
