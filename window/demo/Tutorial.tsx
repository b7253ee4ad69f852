import { Later } from '../shell/Later.tsx'

export interface TutorialViewProps {
  onDossier: () => void
  onConnect: () => void
  onLiteracy: () => void
}

export function TutorialView(_: TutorialViewProps) {
  return <Later title="tutorial.help" />
}
