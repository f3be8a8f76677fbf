/*
 * Checks the layout cache through its public functions and through real text clips: eviction by
 * count and by bytes, font changes, moving between owners and disposal. The tests share module
 * state, namely the font generation and the usage trackers, so each one that fills a cache
 * disposes its owners at the end.
 */
import { beforeAll, expect, test } from 'vitest'

import { createTestCompositor, inVisualPass } from '../../compositor/testing/index.ts'
import { collectCacheUsage } from '../../device/index.ts'
import { loadTestFonts } from '../../testing/test-fonts.ts'
import { layoutTextClip, renderTextClip } from '../clips/index.ts'
import { requestOf, TEST_STYLE, textOf } from '../clips/testing/index.ts'
import {
  cachedTextLayout,
  disposeTextLayouts,
  getTextLayoutCache,
  moveTextLayouts,
} from './index.ts'
import { styleHash } from './raster-keys.ts'

// Loaded up front, since a font that arrives later changes the generation and with it the cache
// keys.
beforeAll(() => loadTestFonts(TEST_STYLE.fontFamily))

test('what a pass uses stays beyond the limit; later the least recently used goes', () => {
  const owner = {}
  // The cached value is the pass that created it, so a result tells a hit from a fresh build.
  const use = (key: number, pass: number) => cachedTextLayout(owner, String(key), () => pass, pass)
  for (let key = 0; key < 129; key++) use(key, 1)
  expect(getTextLayoutCache(owner).entries.size).toBe(129)
  use(0, 2)
  use(200, 2)
  // Using 0 in pass 2 moved it behind the others, so adding 200 made 130 entries and pushed out 1
  // and 2. That leaves 128; key 0 still holds its value from pass 1, while key 1 is built anew in
  // pass 3.
  expect([getTextLayoutCache(owner).entries.size, use(0, 3), use(1, 3)]).toEqual([128, 1, 3])
  disposeTextLayouts(owner)
})

test('a new font makes everything be measured again', async () => {
  const owner = {}
  cachedTextLayout(owner, 'width', () => 'before')
  await loadTestFonts('Bangers')
  expect(cachedTextLayout(owner, 'width', () => 'after')).toBe('after')
  disposeTextLayouts(owner)
})

test('drawn texts count against the budget, outlive their compositor and end with their owner', () => {
  const [compositor, preview] = [createTestCompositor(), {}]
  const [first, second] = [requestOf(textOf('First')), requestOf(textOf('Second'))]
  const { layout: evicted } = layoutTextClip(compositor, first)
  inVisualPass(compositor, () => renderTextClip(compositor, first))
  const cache = getTextLayoutCache(compositor)
  expect(cache.bytes).toBeGreaterThan(4 * 32 * 32)
  // With the limit at exactly what the first text costs, drawing the second must push the first
  // out.
  cache.maxBytes = cache.bytes
  inVisualPass(compositor, () => renderTextClip(compositor, second))
  expect(evicted.sprite.destroyed).toBe(true)

  const { layout } = layoutTextClip(compositor, second)
  moveTextLayouts(compositor, preview)
  expect(layoutTextClip(preview, second).layout).toBe(layout)
  // Gives the compositor a new cache of its own, which is what makes the move back throw.
  layoutTextClip(compositor, first)
  expect(() => moveTextLayouts(preview, compositor)).toThrow(
    'Text layouts moved onto an owner that has its own',
  )
  // The preview is there twice to show that a second disposal does nothing.
  for (const owner of [preview, preview, compositor]) disposeTextLayouts(owner)
  expect(layout.sprite.destroyed).toBe(true)
  expect(collectCacheUsage().map(({ cache }) => cache)).not.toContain('textLayouts')
})

test('a style hash has both its lanes', () => {
  expect(styleHash('abc')).toBe('7a91f9f91ac18c8d')
})
