import './Crumbs.css'

/** Where the user is: the site's code and name, if the view is about one, then the view. */
export function Crumbs({ code, site, view }: { code?: string; site?: string; view: string }) {
  return (
    <div className="crumbs">
      {code && <span>{code}</span>}
      {site && (
        <>
          <strong title={site}>{site}</strong>
          <span aria-hidden>›</span>
        </>
      )}
      <span>{view}</span>
    </div>
  )
}
