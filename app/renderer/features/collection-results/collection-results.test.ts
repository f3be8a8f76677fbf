/*
 * Project summaries faked by testProject go through buildCollectionResults, and the resulting
 * edited and clips rows feed the sorting, waiting and search helpers checked here. Expected orders
 * are mostly written as lists of ids, since testProject also uses the id as the title. The cases
 * pin down the tie-breaks and fallbacks: what happens to a row with no score, no duration, no
 * known orientation or no number.
 */
import { expect, test } from 'vitest'

import {
  buildCollectionResults,
  clipSortsFor,
  isAwaitingFirstResult,
  matchesResultSearch,
  scaleScore,
  sortClipResults,
} from './index.ts'
import { testProject } from './testing/test-projects.ts'

const idsOf = (rows: { id: string }[]) => rows.map(({ id }) => id)

test('projects become edited videos and clips; other kinds and unknown statuses make no row', () => {
  // The second argument supplies an orientation when a project has no canvas: 'probed' gets
  // 'vertical' from it, while 'unknown' gets null, falls back to horizontal and stays marked as
  // pending.
  const { edited, clips } = buildCollectionResults(
    [
      testProject('failed', { originType: 'FULL', status: 'FAILED' }),
      testProject('square', { originType: undefined, canvas: { width: 9, height: 9 } }),
      testProject('probed', { originType: 'FULL', canvas: null }),
      testProject('unknown', { originType: 'FULL', canvas: null, mainMediaUrl: 'a.mp4' }),
      testProject('building', { status: 'BUILDING' }),
      testProject('teaser', { originType: 'TRAILERS' }),
      testProject('odd', { status: undefined }),
    ],
    ({ id }) => (id === 'probed' ? 'vertical' : null),
  )
  // Matching an array also checks its length, so an extra row for 'teaser' or 'odd' would fail
  // here or in the clips check below.
  expect(edited).toMatchObject([
    { id: 'failed', kind: 'edited-vertical', status: 'failed' },
    { id: 'square', kind: 'edited-horizontal', isSquare: true, status: 'ready' },
    { id: 'probed', kind: 'edited-vertical', isOrientationPending: false },
    { id: 'unknown', kind: 'edited-horizontal', isOrientationPending: true },
  ])
  expect(clips).toMatchObject([{ id: 'building', status: 'generating' }])
  // The first edited row has failed and the one clip is still generating, so nothing is ready yet.
  // With the full edited list, 'square' is ready and the wait is over.
  expect(isAwaitingFirstResult('BUILDING', { edited: edited.slice(0, 1), clips })).toBe(true)
  expect(isAwaitingFirstResult('BUILDING', { edited, clips })).toBe(false)
})

test('clips are ordered by owner, score, rank, run and id, and earlier ones follow', () => {
  // Written in the expected order. A score of 9 counts as 90, so 'earlier run' ties with 'later
  // run' and the run id decides. An originOutput of 0 or of the string '1' gives no rank, which
  // puts those two behind rank 2. A score of 0 still beats no score, and 'replaced' comes last in
  // spite of its 95.
  const ordered = [
    testProject('own', { originRunId: null, score: 40 }),
    testProject('later run', { score: 90, originOutput: 1, originRunId: 'run-10' }),
    testProject('earlier run', { score: 9, originOutput: 1, originRunId: 'run-9' }),
    testProject('second', { score: 90, originOutput: 2 }),
    testProject('unranked 10', { score: 90, originOutput: 0 }),
    testProject('unranked 9', { score: 90, originOutput: '1' }),
    testProject('nought', { score: 0 }),
    testProject('unscored', { originOutput: 1 }),
    testProject('replaced', { isEarlier: true, score: 95 }),
  ]
  // The input is reversed so that a build which merely kept the given order would fail.
  expect(idsOf(buildCollectionResults(ordered.toReversed()).clips)).toEqual(idsOf(ordered))
})

test('clips that their chat counts stand in its order, unless another one is chosen', () => {
  const { clips } = buildCollectionResults([
    testProject('second', { score: 90, number: 2 }),
    testProject('first', { score: 70, number: 1 }),
    testProject('own', { originRunId: null, score: 10 }),
    testProject('teaser', { score: 80 }),
  ])
  // Numbers 1 and 2 outrank the scores 70 and 90, and the unnumbered 'teaser' follows them
  // although its 80 beats 'first'.
  expect(idsOf(clips)).toEqual(['own', 'first', 'second', 'teaser'])
  expect(idsOf(sortClipResults(clips, 'virality'))).toEqual(['own', 'second', 'teaser', 'first'])
  expect(clipSortsFor(clips)[0]).toBe('number')
  // The remaining row, 'own', has no number, so the number order is no longer the first choice.
  expect(clipSortsFor(clips.slice(0, 1))[0]).toBe('virality')
})

test('a chosen sort puts what it cannot place last, in the clip order', () => {
  const { clips } = buildCollectionResults([
    testProject('a', { score: 90, estimatedTime: null }),
    testProject('b', { score: 80, estimatedTime: 0, data: { format: 'other' } }),
    testProject('c', { score: 70, estimatedTime: 30_000 }),
    testProject('d', { score: 60, estimatedTime: null, data: { timeline: { fitDuration: 12 } } }),
    testProject('e', { isEarlier: true, estimatedTime: 1_000 }),
  ])
  // The stored fitDuration of 12 places 'd' before the 30 seconds of 'c'. The 0 of 'b' counts as
  // unknown rather than shortest, and 'e' stays behind as an earlier clip even with the smallest
  // positive estimate.
  expect(idsOf(sortClipResults(clips, 'duration'))).toEqual(['d', 'c', 'a', 'b', 'e'])
  expect(idsOf(sortClipResults(clips, 'recent', ['d', 'b']))).toEqual(['d', 'b', 'a', 'c', 'e'])
})

test('scores out of ten and out of a hundred meet on one scale', () => {
  // Values up to and including 10 are multiplied by ten, so 10 becomes 100, while 10.4 is already
  // out of a hundred and rounds to 10.
  expect([0, 7.5, 10, 10.4, 99.6, NaN, null].map(scaleScore)).toEqual([
    0,
    75,
    100,
    10,
    100,
    null,
    null,
  ])
})

// A blank query trims to an empty string, which every text contains. Accents are folded in the
// query as well as in the title, and the excerpt is searched too.
test.for([
  ['  ', true],
  [' CAFE ', true],
  ['lisbóa', true],
  ['one euro', true],
  ['tea', false],
] as const)('a search for "%s" matches: %s', ([query, matches]) => {
  const [clip] = buildCollectionResults([testProject('Café in Lisboa')]).clips
  expect(matchesResultSearch({ ...clip!, excerpt: 'for one euro' }, query)).toBe(matches)
})
