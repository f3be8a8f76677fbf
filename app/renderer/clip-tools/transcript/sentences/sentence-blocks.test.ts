import { expect, test } from 'vitest'

import {
  addKeptRange,
  cutFromRanges,
  keptSecondsBefore,
  sentenceClipSpan,
  sourceTimeAtKept,
} from '../../kept-time.ts'
import { speechOf } from '../../testing/spoken-clip.ts'
import { brollOver, brollRegroupingOf, placedBrollOf } from '../b-roll/placed-b-rolls.ts'
import { keptStateOfRange, paragraphFixBlocks } from './paragraph-blocks.ts'
import {
  blockQuote,
  buildSentenceBlocks,
  keptStateOfBlock,
  NO_REGROUPING,
  overlayRegrouping,
  playingBlockId,
  type Regrouping,
  summaryOf,
} from './sentence-blocks.ts'

const ranges = (...pairs: [number, number][]) =>
  pairs.map(([startTime, endTime]) => ({ startTime, endTime }))
const marks = (splits: number[], joins: number[]) => ({
  splitStarts: new Set(splits),
  joinStarts: new Set(joins),
})
const WORDS = speechOf({ 0: 'One two. Three four', 4.5: 'five six.', 8.5: 'Seven.' })

test.each<[string, Regrouping, string[]]>([
  [
    'full stops, gaps and pauses',
    NO_REGROUPING,
    ['One two.', 'Three four', 'five six.', '', 'Seven.'],
  ],
  [
    'joins, but none over a pause',
    marks([], [1, 4.5, 8.5]),
    ['One two. Three four five six.', '', 'Seven.'],
  ],
  [
    'a later split over a join',
    overlayRegrouping(marks([0.5], [1]), marks([1], [0.5])),
    ['One two.', 'Three four', 'five six.', '', 'Seven.'],
  ],
])('blocks follow %s', (_, regrouping, quotes) => {
  expect(buildSentenceBlocks(WORDS, regrouping).map(blockQuote)).toEqual(quotes)
})

test('a paragraph ends at a silence, or with the sentence that fills it', () => {
  const lines = Object.fromEntries(
    [0, 1, 2, 3, 4].map((line) => [line * 5, 'ten '.repeat(9) + 'it.']),
  )
  const words = speechOf({ ...lines, 27: 'After two seconds,', 31.5: 'after three.' })
  const paragraphs = paragraphFixBlocks(words)
  expect(paragraphs.map(({ id, end, pieces }) => [id, end, pieces.length])).toEqual([
    ['block-0', 20, 40],
    ['block-20', 25, 10],
    ['block-27', 28.5, 3],
    ['block-28.5', 32.5, 3],
  ])
  const stateOf = (start: number, end: number) =>
    keptStateOfRange(paragraphs, ranges([0, 28.5], [31.5, 33]), { start, end })
  expect([stateOf(15, 28.5), stateOf(27, 33), stateOf(28.5, 31.5)]).toEqual([
    'kept',
    'mixed',
    'cut',
  ])
})

test('a half-cut sentence counts as in, and its seconds as neither', () => {
  const kept = ranges([0, 1.5], [8.5, 9])
  const summary = summaryOf(buildSentenceBlocks(WORDS, NO_REGROUPING), (block) =>
    keptStateOfBlock(block, kept),
  )
  expect(summary).toEqual({ kept: 3, total: 4, pausesCut: 1, secondsKept: 2, secondsCut: 4 })
})

test('a cut drops slivers, and a sentence put back closes gaps of less than a frame', () => {
  expect(cutFromRanges(ranges([0, 5.2], [9, 9.1]), { start: 1, end: 5 })).toEqual(
    ranges([0, 1], [9, 9.1]),
  )
  expect(
    addKeptRange(ranges([0, 4.98], [8.02, 10], [10.1, 11]), { start: 5, end: 8 }, 1 / 30),
  ).toEqual(ranges([0, 10], [10.1, 11]))
  // A scene at triple speed ends up to three frames of the source early.
  const [fast] = addKeptRange(
    [{ startTime: 0, endTime: 4.92, speed: 3 }],
    { start: 5, end: 8 },
    1 / 30,
  )
  expect(fast).toEqual({ startTime: 0, endTime: 8, speed: 3 })
})

test('a sentence plays after the teaser and the kept time before it', () => {
  const kept = ranges([10, 13], [20, 30])
  expect(sentenceClipSpan(kept, [0, 3], { start: 12, end: 14 })).toBeNull()
  const span = sentenceClipSpan(kept, [2, 5], { start: 21, end: 22.5 })!
  expect(span).toEqual({ startSecs: 6, endSecs: 7.5 })
  expect([5.9, 5.96, 7.5].map((time) => playingBlockId([{ ...span, id: 'it' }], time))).toEqual([
    null,
    'it',
    null,
  ])
})

test('timecodes follow the order and the speed in which the scenes play', () => {
  const kept = [{ startTime: 20, endTime: 30, speed: 2 }, ...ranges([0, 4], [10, 13])]
  const times = [20, 24, 2, 11, 5, 40]
  expect(times.map((time) => keptSecondsBefore(kept, time))).toEqual([0, 2, 7, 10, 4, 12])
  expect(sentenceClipSpan(kept, [0, 5, 9], { start: 22, end: 24 })).toEqual({
    startSecs: 1,
    endSecs: 2,
  })
  expect(sourceTimeAtKept(kept, [0, 5, 9], 2)).toBe(24)
})

test('a sentence plays after the pictures that stand before it', () => {
  const kept = ranges([10, 13], [20, 30])
  const spanOf = (start: number, end: number) => sentenceClipSpan(kept, [2, 9], { start, end })
  expect([spanOf(9.9, 12), spanOf(12, 13.1), spanOf(19.9, 22)]).toEqual([
    { startSecs: 2, endSecs: 4 },
    { startSecs: 4, endSecs: 5 },
    { startSecs: 9, endSecs: 11 },
  ])
})

test('a B-roll makes its words one block, and does not reach over the cuts beside it', () => {
  const words = speechOf({ 0: 'Kept one. Cut one. Under it. And on. Cut two. Kept two.' })
  const clip = {
    layerId: 'brolls',
    clipId: 'b',
    kind: 'image',
    startSecs: 0.98,
    endSecs: 3.01,
  } as const
  const placed = placedBrollOf(clip, ranges([0, 1], [2, 4], [5, 6]), [0, 1, 3])
  const blocks = buildSentenceBlocks(words, brollRegroupingOf([placed], words))
  expect(blocks.filter((block) => brollOver([placed], block)).map(blockQuote)).toEqual([
    'Under it. And on.',
  ])
})

test('a B-roll over a whole sentence does not split off its short last word', () => {
  const words = [...speechOf({ 0: 'Only warming' }), { text: 'up.', start: 1, end: 1.2 }]
  const blocks = buildSentenceBlocks(words, brollRegroupingOf([{ start: 0, end: 1.2 }], words))
  expect(blocks.map(blockQuote)).toEqual(['Only warming up.'])
})
