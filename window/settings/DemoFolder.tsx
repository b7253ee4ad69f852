/*
 * Links a folder on the disk to the demonstration site and unlinks it again. The path shown comes
 * from the shared settings, not from state of its own, and both buttons end in setLocalFolder:
 * pick with the chosen path, unlink with null.
 */
import { FolderOpen } from 'lucide-react'
import type { Bridge } from '../../bridge/operations.ts'
import { Button } from '../look/Button.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { getState, useDesk } from '../store/state.ts'
import { toast } from '../store/showNotices.ts'
import { setLocalFolder } from '../store/pieces/rereadFolder.ts'
import { Path, Section, Setting } from './Section.tsx'

/** A folder whose files show up in the demonstration site. */
export function DemoFolderSection({ api }: { api: Bridge }) {
  const t = useText()
  const folder = useDesk((state) => state.settings.localFolder)

  async function pick(): Promise<void> {
    const dir = await api.pickFolder()
    // Outside the native application the answer is not used: a notice explains why, and the linked
    // folder stays as it was.
    if (!api.native) return toast(t('settings.native.title'), t('settings.native.pick'))
    // The user may have opened a site of their own while the dialog stood.
    if (!dir || getState().mode !== 'demo') return
    setLocalFolder(dir)
    toast(t('settings.toast.localFolderLinked'), t('settings.toast.localFolderLinkedDetail', { dir }), 'ok')
  }

  function unlink(): void {
    // The end of the watch is not awaited, so the folder leaves the settings without waiting for
    // the bridge.
    void api.stopWatching()
    setLocalFolder(null)
  }

  return (
    <Section title={t('settings.localFolder.title')}>
      <Setting
        line={folder ? <Path of={folder} /> : t('settings.localFolder.none')}
        hint={t('settings.localFolder.hint')}
      >
        <Button icon={FolderOpen} onClick={() => void pick()}>
          {t('settings.localFolder.pick')}
        </Button>
        {folder && (
          <Button kind="plain" onClick={unlink}>
            {t('settings.localFolder.unlink')}
          </Button>
        )}
      </Setting>
    </Section>
  )
}
