import { Button } from '../../look/Button.tsx'
import { Empty } from '../../look/Page.tsx'
import { useText } from '../../store/language.ts'

/** The form of the open site's sheet. */
export function SiteSheet({ onClose }: { onClose: () => void }) {
  const t = useText()
  return (
    <Empty sentence={t('shell.later')}>
      <Button onClick={onClose}>{t('common.close')}</Button>
    </Empty>
  )
}
