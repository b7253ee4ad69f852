import { join } from 'node:path'
import type { Handlers } from '../../bridge/operations.ts'
import { shell } from '../app/runningShell.ts'
import { openFolder } from '../app/siteRequests.ts'
import { createTutorialFolder } from './tutorialFolder.ts'

export const tutorialRequests = {
  createTutorial() {
    const recording = join(shell().folder('resources'), 'tutorial', 'reunion.mp3')
    const parent = join(shell().folder('userData'), 'Tutorials')
    return openFolder(createTutorialFolder(parent, recording), true)
  },
} satisfies Partial<Handlers>
