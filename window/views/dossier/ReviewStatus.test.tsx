/*
 * Checks the sentence that Review shows for each state of a rewrite, as plain text in French. The
 * clock is faked, so that elapsed seconds are exact and can be moved on by hand.
 */
import { act } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { RewriteStatus } from '../../store/state.ts'
import { render } from '../../testing/render.tsx'
import { Review } from './ReviewStatus.tsx'

/**
 * Each start time below is counted back from this moment.
 */
const NOW = Date.parse('2026-07-15T10:00:00Z')

beforeEach(() => void vi.useFakeTimers({ now: NOW }))
afterEach(() => void vi.useRealTimers())

/**
 * Gives back a function that reads the text, not the text itself, so a test can read again after
 * time has passed. The review counts as rewritable throughout, which is why the failed cases end
 * in a retry button.
 */
function show(rewrite: Partial<RewriteStatus>, model = '', checked = true): () => string | null {
  const status: RewriteStatus = { state: 'failed', since: NOW, ...rewrite }
  const { host } = render(<Review rewrite={status} model={model} checked={checked} rewritable onReview={() => {}} />)
  return () => host.textContent
}

// The first case began 90 s ago but took 3 s: the recorded duration wins over the elapsed time.
// The second shows that the rewrite's own model wins over the configured one, and that only the
// part before the first colon is cut.
test.each<[Partial<RewriteStatus>, string, string]>([
  [
    { state: 'rewritten', since: NOW - 90_000, duration: 3, model: 'local:atelier-7b' },
    '',
    'Relue par atelier-7b en 3 s — chaque citation vérifiée dans sa pièce',
  ],
  [
    { state: 'rewritten', duration: 3, model: 'ollama:qwen3:8b' },
    'mistral-small',
    'Relue par qwen3:8b en 3 s — chaque citation vérifiée dans sa pièce',
  ],
  [{ state: 'rewritten', duration: 3 }, '', 'Relue par le modèle en 3 s — chaque citation vérifiée dans sa pièce'],
  [
    { state: 'failed', reason: 'délai dépassé' },
    '',
    'Relecture impossible — délai dépassé · première version conservée · Réessayer',
  ],
  [{ state: 'failed' }, '', 'Relecture impossible · première version conservée · Réessayer'],
  [{ state: 'kept' }, '', 'Version conservée · la relecture du modèle n’a pas été appliquée'],
])('%o, with "%s" configured: %s', (rewrite, model, text) => {
  expect(show(rewrite, model)()).toBe(text)
})

test('a worksheet with a doubtful citation is not said to be checked, and a model keeps its whole name', () => {
  expect(show({ state: 'rewritten', duration: 3 }, 'qwen3:8b', false)()).toBe('Relue par qwen3:8b en 3 s')
})

test('a review under way counts its seconds', () => {
  // 61,400 ms round to 61 s; two seconds later 63,400 ms round to 63 s.
  const text = show({ state: 'in-progress', since: NOW - 61_400, model: 'local:atelier-7b' })
  expect(text()).toBe('Relecture par atelier-7b en cours · 61 s — la première version reste lisible')
  act(() => void vi.advanceTimersByTime(2000))
  expect(text()).toContain('63 s')
})
