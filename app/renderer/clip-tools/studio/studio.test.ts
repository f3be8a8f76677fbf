import { expect, test } from 'vitest'

import { spoken } from '../testing/hook-clips.ts'
import { CLIP_RESULT, SPOKEN_LANDSCAPE } from '../testing/results.ts'
import { clipSentencesOf } from './source/clip-sentences.ts'
import { sourceRefreshMs } from './source/collection-source.ts'
import { wordsAroundOwn } from './source/transcript-words.ts'
import { availableTools } from './tools/tool-availability.ts'

test.each([
  [{}, {}, 'sentences captions framing hook quality'],
  [{ status: 'generating' }, {}, 'sentences captions… framing… hook quality'],
  [{ orientation: 'horizontal', hasQualityAnalysis: false }, {}, 'sentences captions'],
  [{}, { speech: 'silent', sourceOrientation: 'vertical' }, 'sentences hook quality'],
  [{}, { speech: 'loading', isSourceLoading: true }, 'sentences quality'],
  [{}, { isAdvanced: true }, 'sentences captions framing quality'],
  [{ kind: 'edited-vertical' }, {}, 'sentences framing hook quality'],
  [{ kind: 'edited-vertical' }, { isAdvanced: true }, ''],
] as const)('the tools of a result with %o and %o', (result, inputs, expected) => {
  const tools = availableTools({ ...CLIP_RESULT, ...result }, { ...SPOKEN_LANDSCAPE, ...inputs })
  expect(tools.map(({ id, isPreparing }) => (isPreparing ? `${id}…` : id)).join(' ')).toBe(expected)
})

test('a sentence ends at its mark, at a pause, or after 22 words', () => {
  const words = [...spoken('Before «Why?» so then', 9.5), ...spoken('on '.repeat(23).trim(), 75)]
  const { sentences } = clipSentencesOf(words, { start: 10, end: 100 })
  expect(sentences.map(({ at, timedWords }) => [at, timedWords.length])).toEqual([
    ['00:00', 1],
    ['00:00', 2],
    ['01:05', 22],
    ['01:16', 1],
  ])
})

test('the source is read again while it transcodes and before its address expires', () => {
  const now = Date.parse('2026-03-01T10:00:00Z')
  const signed = (seconds: number) => ({
    url: null,
    transcoding: null,
    playback: { url: `https://s.test/a?X-Goog-Date=20260301T100000Z&X-Goog-Expires=${seconds}` },
  })
  expect(sourceRefreshMs(signed(3600), 1, now)).toBe(3_300_000)
  expect(sourceRefreshMs(signed(240), 1, now)).toBe(10_000)
  const transcoding = { url: null, transcoding: null, playback: null }
  expect(sourceRefreshMs(transcoding, 719, now)).toBe(5_000)
  expect(sourceRefreshMs(transcoding, 720, now)).toBeGreaterThan(60_000)
})

test("a trim takes the source's words around the fixed ones", () => {
  const words = wordsAroundOwn(spoken('a b c d', 0), spoken('B C', 0.5))
  expect(words.map(({ text }) => text)).toEqual(['a', 'B', 'C', 'd'])
})
