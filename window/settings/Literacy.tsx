import { Later } from '../shell/Later.tsx'

export function LiteracyView() {
  return <Later title="shell.palette.viewLiteracy" />
}
