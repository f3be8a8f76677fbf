/*
 * Checks when the results kept in a brief still stand for what its card asks, and when they are
 * dropped. One plan with four results is edited case by case and read back through briefIn, then
 * matched by resultsForeseenIn. The order of the titles matters as much as which ones are there.
 */
import { expect, test } from 'vitest'

import type { StoredMedia } from '../../media/media-record.ts'
import { type Brief, briefIn, type PlannedClip } from '../brief.ts'
import type { Moment } from '../clips/moment.ts'
import { foreseenOf, resultsForeseenIn } from './foreseen-results.ts'

const source = { mediaId: 'talk' } as StoredMedia
const clip = { headline: '', startMs: 0, endMs: 9_000, score: 50, topicShare: 1, source }
const MOMENTS: Moment[] = [
  { ...clip, title: 'The cat, square', projectId: 'cat', aspect: '1:1' },
  { ...clip, title: 'The dog', projectId: 'dog' },
  { ...clip, title: 'The goat' },
  { ...clip, title: 'The hen' },
]
const FORMAT = { aspect: '9:16' } as const
const CLIPS: PlannedClip[] = [
  { projectId: 'cat', becomes: 'changed', aspect: '1:1' },
  { projectId: 'fox', becomes: 'kept' },
  { projectId: 'dog', becomes: 'changed' },
]
/**
 * Four outputs are two changed clips, cat and dog, and two new ones. The fox is kept, so it has no
 * result here.
 */
const PLAN = {
  goal: 'CLIPS',
  request: '4 clips',
  format: FORMAT,
  outputs: 4,
  language: 'en',
  platforms: [],
  tier: 'standard',
  media: ['talk'],
  clips: CLIPS,
  results: MOMENTS.map((moment) => foreseenOf(moment, { format: FORMAT })),
} satisfies Brief

const withClip = (at: number, becomes: PlannedClip['becomes']): Partial<Brief> => ({
  clips: CLIPS.with(at, { ...CLIPS[at]!, becomes }),
})

// A changed fox matches no result by its projectId, so at most four are found where five are
// asked. A plan of "trip" fails otherwise: its results have parts from "talk", which its media no
// longer include.
test.each<[string, Partial<Brief>, string[] | undefined]>([
  ['is left alone', {}, ['The cat, square', 'The dog', 'The goat', 'The hen']],
  [
    'has another look',
    { level: 'advanced' },
    ['The cat, square', 'The dog', 'The goat', 'The hen'],
  ],
  [
    'leaves the cat as it is',
    { ...withClip(0, 'kept'), outputs: 3 },
    ['The dog', 'The goat', 'The hen'],
  ],
  ['has one less', { outputs: 3 }, ['The cat, square', 'The dog', 'The goat']],
  // Nobody has looked up what the fox would show.
  ['changes the fox, too', { ...withClip(1, 'changed'), outputs: 5 }, undefined],
  ['is of another film', { media: ['trip'] }, undefined],
])('a plan whose card %s makes %j', (_, edited, titles) => {
  const results = resultsForeseenIn(briefIn({ ...PLAN, ...edited }))
  expect(results?.map(({ title }) => title)).toEqual(titles)
})

test.each([
  ['no list', 'all of them'],
  ['parts without times', [{ ...PLAN.results![0], parts: [{ mediaId: 'talk' }] }]],
  ['nothing to show', [{ ...PLAN.results![0], parts: [] }]],
])('a card that sends %s for results is priced as if nothing was looked up', (_, results) => {
  // One malformed entry is enough to lose the list.
  expect(briefIn({ ...PLAN, results }).results).toBeUndefined()
})
