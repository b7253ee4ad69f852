import { Empty, PageHead } from '../look/Page.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { useDesk } from '../store/state.ts'
import { type ViewId, VIEWS_TITLE } from './screenRequests.ts'

/** A screen of a site whose document another version has saved: it is not empty, it is not shown. */
export function NotShown({ view, by }: { view: ViewId; by: 'newer' | 'older' }) {
  const t = useText()
  const code = useDesk((state) => state.site.code)
  return (
    <div className="scroller">
      <div className="page">
        <PageHead over={code} title={t(VIEWS_TITLE[view])} />
        <Empty sentence={t(`store.frozen.${by}`)} />
      </div>
    </div>
  )
}
