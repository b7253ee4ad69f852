import { Later } from '../../shell/Later.tsx'

export function ArchiveView() {
  return <Later title="shell.view.dossier" />
}
