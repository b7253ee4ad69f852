import './Crumbs.css'

/** Where the user is: the site's code and name, then the view. */
export function Crumbs({ code, site, view }: { code: string; site: string; view: string }) {
  return (
    <div className="crumbs">
      <span>{code}</span>
      <strong>{site}</strong>
      <span aria-hidden>›</span>
      <span>{view}</span>
    </div>
  )
}
