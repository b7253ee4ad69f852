import { mkdirSync, mkdtempSync, readdirSync, readFileSync, realpathSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { TUTORIAL_TRANSCRIPT } from '../../core/demo/tutorialMeeting.ts'
import type { Shell } from '../../desktop/shell.ts'
import { Base, ENCRYPTION_REFUSED } from '../app/database.ts'
import { base, setEngine, sites } from '../app/engine.ts'
import { setShell } from '../app/runningShell.ts'
import { Sites } from '../app/sites.ts'
import { tutorialRequests } from './tutorialRequests.ts'

const TEXTS = [
  '01-Lisez-moi.txt',
  '02-Compte-rendu-precedent.txt',
  '03-Intervenants.txt',
  '04-Reunion-transcription.txt',
]
let home: string
let resources: string

beforeEach(() => {
  home = realpathSync(mkdtempSync(join(tmpdir(), 'quillbeam-tutorial-')))
  resources = join(import.meta.dirname, '../../resources')
  mkdirSync(join(home, 'data'))
  setShell({ folder: (which) => (which === 'resources' ? resources : join(home, 'data')) } as Shell)
  const opened = Base.open(':memory:', ENCRYPTION_REFUSED)
  setEngine({ base: opened, sites: new Sites(opened, () => {}) })
})
afterEach(() => {
  base().close()
  setEngine(null)
  rmSync(home, { recursive: true })
})

test('each start makes a site of its own, with the four texts and the recording', () => {
  const [first, second] = [tutorialRequests.createTutorial(), tutorialRequests.createTutorial()]
  expect(second).toMatchObject({ name: first.name, code: 'EX', tutorial: true })
  expect(second.dir).not.toBe(first.dir)
  const dir = second.dir!
  expect(basename(dir)).toMatch(/^Quillbeam-Exemple-./)
  expect(readdirSync(dir).toSorted()).toEqual([...TEXTS, '05-Reunion-voix-synthetique.mp3'])
  const texts = TEXTS.map((name) => readFileSync(join(dir, name), 'utf8'))
  expect(texts.map((text) => text.split('\n').length)).toEqual([5, 4, 4, 5])
  expect(texts[3]).toBe(TUTORIAL_TRANSCRIPT)
  expect(sites().open(dir).id).toBe(second.id)
})

test('the recording was spoken from the transcript as it stands', () => {
  const recording = readFileSync(join(tutorialRequests.createTutorial().dir!, '05-Reunion-voix-synthetique.mp3'))
  // The script that speaks a text leaves it in the file's tags.
  expect(recording.includes(TUTORIAL_TRANSCRIPT)).toBe(true)
  expect(recording.length).toBeGreaterThan(100_000)
})

test('without its recording the tutorial fails: the texts stay, and no site is made of them', () => {
  resources = home
  expect(() => tutorialRequests.createTutorial()).toThrow('ENOENT')
  const [folder = ''] = readdirSync(join(home, 'data', 'Tutorials'))
  expect(readdirSync(join(home, 'data', 'Tutorials', folder)).toSorted()).toEqual(TEXTS)
  expect(
    sites()
      .list()
      .filter((site) => site.tutorial),
  ).toEqual([])
})

test('a site whose folder holds the application’s data leaves no room for a tutorial', () => {
  sites().open(home)
  expect(() => tutorialRequests.createTutorial()).toThrow('site_conflict')
})
