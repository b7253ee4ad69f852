import { mkdirSync, symlinkSync } from 'node:fs'
import { basename, join } from 'node:path'
import sharp from 'sharp'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { accessible, allowedPaths } from '../app/allowedPaths.ts'
import { intakeRequests } from './fileRequests.ts'
import { type MainPart, startMainPart } from './testing/startIntake.ts'

const { pickFolder, readFiles, readPiece, stopWatching, watchFolder } = intakeRequests

let main: MainPart
beforeEach(() => void (main = startMainPart()))
afterEach(() => main.stop())

test('what was dropped is read, but for what is no file and what the application keeps for itself', async () => {
  const secret = main.write('userData/quillbeam.log')
  const own = main.addSite('userData/Tutorials/Parc')
  const link = join(main.home, 'link.txt')
  symlinkSync(secret, link)
  mkdirSync(join(main.home, 'folder.txt'))
  const files = Array.from({ length: 50 }, (_, at) => main.write(`drop/${at}.txt`))
  const dropped = [
    join(main.home, 'gone.txt'),
    join(main.home, 'folder.txt'),
    secret,
    link,
    main.write('userData/Tutorials/Parc/a.txt'),
    ...files,
  ]
  expect(await readFiles(files)).toEqual([])
  for (const path of dropped) allowedPaths.add(path)
  const read = await readFiles(dropped)
  expect(read.map(({ path }) => path)).toEqual([join(own.dir, 'a.txt'), ...files.slice(0, 45)])
  expect(read[1]).toMatchObject({ name: '0.txt', text: 'drop/0.txt' })
  expect(main.told('onFile')).toEqual([])
})

test('the linked folder is watched beside the open site, and again when asked', async () => {
  expect(await pickFolder()).toBeNull()
  expect(await watchFolder()).toBeNull()
  main.picks = join(main.home, 'linked')
  expect(await pickFolder()).toBeNull()
  mkdirSync(main.picks)
  expect(await pickFolder()).toBe(main.picks)
  const file = main.write('linked/a.txt')
  expect(accessible(file)).toBe(true)
  await expect.poll(() => main.told('onFile')).toHaveLength(1)
  expect(main.told('onFile')[0]).toMatchObject({ siteId: null, file: { name: basename(file) } })

  expect(stopWatching()).toBe(true)
  expect(accessible(file)).toBe(false)
  main.picks = null
  expect(await pickFolder()).toBeNull()
  expect(await watchFolder()).toBe(join(main.home, 'linked'))
  expect(main.told('onWatched')).toEqual(Array(2).fill({ siteId: null, path: join(main.home, 'linked') }))
})

test('a scan is read on this machine; what holds no text stays to be read', async () => {
  const { dir } = main.addSite('Parc')
  const draw = async (name: string, text: string) => {
    const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="900" height="200"><rect width="900" height="200" fill="white"/>
      <text x="40" y="120" font-family="sans-serif" font-size="56">${text}</text></svg>`
    await sharp(Buffer.from(drawing)).png().toFile(join(dir, name))
    return readPiece(join(dir, name))
  }
  expect(await draw('bon.png', 'Livraison du 24 juillet')).toMatchObject({
    readable: true,
    text: 'Livraison du 24 juillet',
    nature: expect.stringMatching(/^lecture locale \(confiance \d+ %\)$/),
    model: 'tesseract:fra',
    pages: 1,
    kindPending: true,
  })
  const again = readPiece(join(dir, 'bon.png'))
  main.readers[0]!.kill('SIGKILL')
  expect(await again).toMatchObject({ readable: true })
  expect(await draw('mur.png', '')).toBeNull()
  expect(await readPiece(main.write('Parc/note.txt'))).toBeNull()
  await expect(readPiece(main.write('ailleurs.txt'))).rejects.toThrow('chemin_non_autorise')
})
