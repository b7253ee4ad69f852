import { existsSync, globSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'

const root = join(import.meta.dirname, '..')

test.each(globSync(['README.md', 'docs/*.md'], { cwd: root }))('every link of %s leads somewhere', (page) => {
  const links = Array.from(
    readFileSync(join(root, page), 'utf8').matchAll(/\]\((?!https?:)([^)#]+)/g),
    ([, to = '']) => to,
  )
  expect(links.filter((to) => !existsSync(join(root, dirname(page), to)))).toEqual([])
})
