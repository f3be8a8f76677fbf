import { expect, test } from 'vitest'

import { type Present, readingOf } from '../../../../requests/index.ts'
import { finishedClips } from '../../testing/finished-clips.ts'
import type { Entry } from '../there/planned-clips.ts'
import { withLooksSaid } from './looks-said.ts'

const { facts: FACTS } = finishedClips({})
const STORIES = ['the van', 'the stars', 'the oven', 'the trumpet']
const FIRST_MS = 300_000
const EACH_MS = 20_000

const entryOf = (topic: string): Entry => {
  const startMs = FIRST_MS + STORIES.indexOf(topic) * EACH_MS
  const told = { mediaId: 'film', startMs, endMs: startMs + EACH_MS, title: '', score: null }
  return { becomes: 'new', aspect: '9:16', told: { ...told, topics: [topic] } }
}

const PLAN: Present = { state: 'plan', form: 'clips', count: STORIES.length, about: STORIES }

/** All clips of a plan once a message was sent, by what each is about */
function looksAfter(text: string, present: Present, entries = STORIES.map(entryOf)): string {
  const sentences =
    present.state === 'none'
      ? [readingOf(text, present)]
      : text.split(/(?<=[.!?]) /).map((each) => readingOf(each, present))
  const wish = { request: '4 clips', goal: 'CLIPS' as const, count: entries.length, links: [] }
  const isAdded = (): boolean => present.state === 'none'
  return withLooksSaid(entries, sentences, { wish, isAdded, facts: FACTS })
    .map(({ told, aspect, lasting }) => [told!.topics![0]!.slice(4), aspect, lasting])
    .map((each) => each.filter((look) => look && look !== '9:16').join(' '))
    .join(', ')
}

test.each([
  [
    'All five 9:16 please! Plus one extra square version of the van',
    'van, van 1:1, stars, oven, trumpet',
  ],
  ['square, not upright', 'van 1:1, stars 1:1, oven 1:1, trumpet 1:1'],
  ['the oven in square, the others wide', 'van 16:9, stars 16:9, oven 1:1, trumpet 16:9'],
  ['all wide except the stars', 'van 16:9, stars, oven 16:9, trumpet 16:9'],
  ['everything wide, but the van square', 'van 1:1, stars 16:9, oven 16:9, trumpet 16:9'],
  ['leave the oven as it is, the others wide', 'van 16:9, stars 16:9, oven, trumpet 16:9'],
  [
    'The oven one is so sweet, leave it. The others wide',
    'van 16:9, stars 16:9, oven, trumpet 16:9',
  ],
  ['the trumpet in landscape as well', 'van, stars, oven, trumpet, trumpet 16:9'],
  [
    'all 4 square, all 10-15s',
    STORIES.map((each) => `${each.slice(4)} 1:1 10 to 15 seconds`).join(', '),
  ],
])('of a plan that nobody has started, “%s” leads to %s', (text, looks) => {
  expect(looksAfter(text, PLAN)).toBe(looks)
})

test('a first order tells the look of all clips and of those that it names', () => {
  const order = '4 clips: the van, the stars, the oven, the trumpet.'
  expect(
    looksAfter(`${order} All 1:1, and the oven one also in landscape`, { state: 'none' }),
  ).toBe('van 1:1, stars 1:1, oven 1:1, oven 16:9, trumpet 1:1')
  expect(looksAfter(`${order} Each in 16:9 and 1:1`, { state: 'none' })).toBe(
    STORIES.map((each) => `${each.slice(4)} 16:9, ${each.slice(4)} 1:1`).join(', '),
  )
})

test('no clip is there twice in the same shape', () => {
  const [van, stars] = STORIES.map(entryOf)
  const square: Entry = { ...van!, aspect: '1:1' }
  expect(looksAfter('forget the square, all upright', PLAN, [van!, square, stars!])).toBe(
    'van, stars',
  )
})
