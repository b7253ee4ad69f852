import { Button } from '../look/Button.tsx'
import { Panel } from '../look/Page.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { fileAgain, isStopping, unfiledParts } from './recordMeeting.ts'
import { useUnderWay } from './reportUnderWay.ts'

/** Sound that is only in memory. No draft was written from it, and it holds the quit. */
export function UnsavedRecording({ siteId }: { siteId: string }) {
  const t = useText()
  const count = useUnderWay(() => unfiledParts(siteId))
  const stopping = useUnderWay(() => isStopping(siteId))
  if (count === 0) return null
  return (
    <Panel title={t('report.source.unfiled', { count })} text={t('report.source.unfiledHint')}>
      <Button disabled={stopping} onClick={() => void fileAgain(siteId)}>
        {t('common.retry')}
      </Button>
    </Panel>
  )
}
