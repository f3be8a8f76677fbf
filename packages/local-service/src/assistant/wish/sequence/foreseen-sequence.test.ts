/*
 * Checks in which order the stories found for a plan end up once a message has said how it wants
 * them. Invented stories, each with its own stretch of one film, go through `foreseenInSequence`,
 * and the titles or project ids that come out are compared. The cases cover plans of new clips
 * only, stories planned earlier, and plans that also hold finished clips.
 */
import { expect, test } from 'vitest'

import { filmWordOf } from '../../../film-names/film-words.ts'
import type { Brief, PlannedClip } from '../../../runs/brief.ts'
import { finishedClips } from '../testing/finished-clips.ts'
import type { Wish } from '../wish.ts'
import { foreseenInSequence } from './foreseen-sequence.ts'

const { made, facts } = finishedClips({
  ring: ['He lost his wedding ring in the dough.', 'It came back from Canada.'],
})
/** What was found for the words that somebody has asked for it with, as the film tells it */
const TOPICS: Record<string, string> = {
  flood: 'the flood of 47',
  bell: 'the stolen bell',
  funny: 'funny stories',
  goat: 'the goat',
}
const found = (title: string) => {
  // The order of `TOPICS` is the order in the film: the flood starts at 0, the bell at 60,000 ms
  // and the goat at 180,000 ms. A title missing there would start at -60,000.
  const startMs = 60_000 * Object.keys(TOPICS).indexOf(title)
  const parts = [{ mediaId: 'film', startMs, endMs: startMs + 20_000 }]
  return {
    title,
    headline: '',
    score: null,
    aspect: '9:16' as const,
    parts,
    topics: [TOPICS[title]!],
  }
}
const NEW: PlannedClip = { becomes: 'new' }

/** The clips of a plan that a message orders, as they stand then */
function standing(message: string, stories: string[], clips?: PlannedClip[], known: string[] = []) {
  const results = stories.map(found)
  const outputs = stories.length
  const brief = { media: ['film'], outputs, clips, results, request: '' } as unknown as Brief
  const wish: Wish = { request: '', links: [], goal: 'CLIPS', before: clips && made }
  // The same stretch as in `found`, so a story planned before has the same times as its result.
  const before = known.map((title) => ({ ...found(title).parts[0]!, title }))
  const next = foreseenInSequence(brief, wish, message, before, facts).brief
  const titles = next.results!.map(({ title }) => title)
  // New clips have no project id, so each takes the next title off the list; without clips the
  // titles are the answer.
  return next.clips?.map(({ projectId = titles.shift() }) => projectId) ?? titles
}

// Each row has the message, the stories as found and the order expected. Unnamed stories keep
// their turn: with only the goat asked for, the flood and the bell follow as they were.
test.each([
  [
    '1. the flood of 47, 2. the goat, 3. the stolen bell',
    ['flood', 'bell', 'goat'],
    'flood goat bell',
  ],
  ['the goat, two funny ones, and the flood of 47', ['flood', 'funny', 'goat'], 'goat funny flood'],
  ['the goat please, and the rest is up to you', ['flood', 'bell', 'goat'], 'goat flood bell'],
  ['2 clips: the flood and the goat, goat first', ['flood', 'goat'], 'goat flood'],
  ['the flood last: the goat, the bell, the flood', ['flood', 'bell', 'goat'], 'goat bell flood'],
  ['the flood and the goat. the goat first', ['flood', 'goat'], 'goat flood'],
  [
    'three clips. The flood of 47 must be in, and it should come last, as a kind of dessert',
    ['flood', 'bell', 'goat'],
    'bell goat flood',
  ],
])('who asks for “%s” gets these stories in that order', (message, stories, order) => {
  expect(standing(message, stories).join(' ')).toBe(order)
})

test('what was planned before stays where it is', () => {
  const planned = standing('and the bell, please', ['flood', 'bell', 'goat'], undefined, [
    'flood',
    'goat',
  ])
  expect(planned).toEqual(['flood', 'bell', 'goat'])
})

test('a new clip goes where it is wanted among finished ones', () => {
  const kept: PlannedClip = { projectId: 'ring', becomes: 'kept' }
  expect(standing('the goat, and put it first', ['goat'], [kept, NEW])).toEqual(['goat', 'ring'])
})

test('of more clips than go, one of the same film comes in the place of each', () => {
  const flood = found('flood')
  const parts = flood.parts.map((part) => ({ ...part, mediaId: 'other' }))
  const results = [found('goat'), { ...flood, parts }]
  const clips: PlannedClip[] = [{ projectId: 'ring', becomes: 'replaced' }, NEW, NEW]
  const brief = { media: ['film', 'other'], outputs: 2, clips, results } as unknown as Brief
  const wish: Wish = { request: '', links: [], goal: 'CLIPS', before: made }
  // Whatever the project, its film is the other one, so the ring counts as cut from there.
  const own = { ...facts, filmsIn: () => [filmWordOf('other')] }
  const message = 'another one from the other film for the ring, and the goat'
  const next = foreseenInSequence(brief, wish, message, [], own).brief
  // The goat was found first, but the place of the ring goes to the only story from the same film,
  // so the two change places.
  expect(next.results!.map(({ title }) => title)).toEqual(['flood', 'goat'])
})
