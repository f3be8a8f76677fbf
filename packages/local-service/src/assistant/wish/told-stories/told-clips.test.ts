/*
 * Checks which told stories a message refuses, and what the plan then asks for and counts. Each
 * case builds a plan from a request and the indexes of the stories it shows, runs it with the
 * message through withoutRefused, and turns the refused start times back into indexes. Stories sit
 * one per minute, so index, clock time and spoken line follow from each other. The last test
 * covers the way back, where naming a refused story lets it in again.
 */
import { expect, test } from 'vitest'

import { askedOf } from '../../../requests/index.ts'
import type { ToldStory } from '../../../runs/brief.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'
import { withLetIn, withoutRefused } from './told-clips.ts'

const SAID = [
  'We took the ferry across the lake, and it rained.',
  'The goat ate my passport at the border.',
  'Okay, the money. We spent four hundred in a week.',
]
const storyOf = (at: number, topics: string[]): ToldStory => {
  // Story 1 runs from 60,000 to 90,000 ms, which is how "the 1:00 one" finds it.
  const [startMs, endMs] = [at * 60_000, at * 60_000 + 30_000]
  return { mediaId: 'film', startMs, endMs, title: SAID[at]!.slice(0, 20), score: 50, topics }
}
const FACTS = {
  videoMs: 180_000,
  filmsIn: () => [],
  meantIn: () => [],
  toldOf: () => [],
  // Only the last word is looked up: "the intro" finds no line, so the plan's single story is
  // taken as meant.
  showing: (phrase: string) => SAID.filter((text) => text.includes(phrase.split(' ').at(-1)!)),
  saidIn: () => '',
  saidWithin: ({ startMs }: ToldStory) => SAID[startMs / 60_000],
  resultsOf: () => ({ projectIds: [], titles: [], shapes: [] }),
} as unknown as Facts

const planOf = (request: string, told: number[]): Wish => {
  const topics = askedOf(request).wanted.map(({ phrase }) => phrase)
  const shows = told.map((at) => storyOf(at, topics))
  return { request, goal: 'CLIPS', count: told.length, links: [], shows }
}

test.each<[string, number[], string, number[], string, number]>([
  ['3 clips', [0, 1, 2], 'swap number 2', [1], '', 3],
  ['3 clips', [0, 1, 2], 'not the ferry one', [0], '', 3],
  ['3 clips', [0, 1, 2], 'without the 1:00 one please', [1], '', 3],
  ['3 clips', [0, 1, 2], 'the first one is fine, another one for the second', [1], '', 3],
  ['3 clips', [0, 1, 2], 'drop the goat one', [1], '', 2],
  ['a clip about the money', [0], 'no, not that one', [0], 'the money', 1],
  ['3 clips', [0, 1, 2], 'just the first 2 of those, not 3', [2], '', 2],
  // What the others are like stays, too.
  [
    '3 funny clips',
    [0, 1, 2],
    'no not the one with the goat thats not funny!! put the queue in instead',
    [1],
    'funny ones,the queue',
    3,
  ],
  // Nobody says "intro": it is what was told.
  ['a clip about the price', [0], 'not the intro, the bit about the money', [0], 'the money', 1],
])('"%s" that shows %j, and then "%s": %j goes', (request, told, text, out, about, count) => {
  const next = withoutRefused(planOf(request, told), text, FACTS)!
  expect(next.refused!.map(({ startMs }) => startMs / 60_000)).toEqual(out)
  const { wanted, barred } = askedOf(next.request)
  // The count falls only where nothing replaces what went, as 3 - 1 = 2 for "drop the goat one".
  expect([wanted.map(({ phrase }) => phrase).join(), barred, next.count]).toEqual([
    about,
    [],
    count,
  ])
})

test.each(['make the second one square', 'no politics please', 'make it 4', 'one more, please'])(
  '"%s" refuses nothing of what was told',
  (text) => {
    expect(withoutRefused(planOf('3 clips', [0, 1, 2]), text, FACTS)).toBeUndefined()
  },
)

test('a story that was refused comes back for whoever names it', () => {
  const [ferry, goat] = [0, 1].map((at) => storyOf(at, []))
  const latest = { said: { passages: [{ mark: 'wanted', text: 'the goat that ate my passport' }] } }
  // Refused parts are matched by identity, so one plan serves as both the next and the earlier
  // one.
  const plan = { ...planOf('1 clip', [2]), refused: [ferry!, goat!], latest } as unknown as Wish
  expect(withLetIn(plan, plan, FACTS).refused).toEqual([ferry])
})
