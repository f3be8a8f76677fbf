import type { MarkedPassage } from '@kavrix/request-reader'
import { expect, test } from 'vitest'

import { askedOf, type Reading, withPlanLines } from '../../../requests/index.ts'
import type { Facts } from '../facts.ts'
import { UNHEARD_FILM } from '../testing/unheard-film.ts'
import type { Wish } from '../wish.ts'
import { changedWish } from './changed-wish.ts'

const FACTS = { ...UNHEARD_FILM, isDelivered: true }
const MADE: Wish = {
  request: withPlanLines('', [['With', 'electric bikes']]),
  goal: 'CLIPS',
  count: 3,
  links: [],
  isDone: true,
  results: { projectIds: ['a', 'b', 'c'], titles: ['Hills', 'Rain', 'Speed'], shapes: [] },
}

type Marked = [mark: MarkedPassage['mark'], text: string]

function readingOf(text: string, acts: Reading['acts'], marked: Marked[]): Reading {
  const passages = marked.map(([mark, words]): MarkedPassage => {
    return { mark, text: words, start: text.indexOf(words), likelihood: 1, contrary: 0 }
  })
  return {
    text,
    acts,
    passages,
    subjects: [],
    struck: [],
    looks: { isForYouTube: false, wantsColor: false },
    isForeign: false,
  }
}

test.each([
  ['3 clips', 'without the interviewer please', "the interviewer's questions"],
  ['3 clips', 'only his answers please', "the interviewer's questions"],
  ['3 clips', 'the questions can go', 'the questions'],
  ['3 clips, but only her answers', 'put the interviewer back in', ''],
  ['3 clips, skip the Q&A', 'actually I do want the questions', ''],
])(
  '"%s", then "%s" leaves out "%s", of planned clips and of finished ones',
  (request, text, out) => {
    for (const isDone of [false, true]) {
      const wish = changedWish({ ...MADE, request, isDone }, text, FACTS)
      const { places, wanted, isMore } = askedOf(wish.request)
      const told = places.map(({ isOut, phrase }) => isOut && phrase).join()
      expect([told, wanted, isMore, wish.count]).toEqual([out, [], false, 3])
    }
  },
)

test.each<[string, Marked[], string | undefined]>([
  ["That's not about electric bikes", [['wanted', 'electric bikes']], 'electric bikes'],
  [
    '2 others about electric bikes',
    [
      ['count', '2'],
      ['wanted', 'electric bikes'],
    ],
    undefined,
  ],
  ['I wanted the cargo bike race', [['wanted', 'the cargo bike race']], undefined],
])('"%s" says of finished clips that they miss their topic: %s', (text, marked, missed) => {
  const { latest, request } = changedWish(MADE, text, FACTS, readingOf(text, ['others'], marked))
  expect(latest?.missed?.topic).toBe(missed)
  expect(askedOf(request).isMore).toBe(missed === undefined)
})

test('of a kind of clips that are there, others are wanted', () => {
  const made = { ...MADE, request: '2 clips, one funny and one with tips' }
  for (const kind of ['funny ones', 'tips']) {
    const reading = readingOf('a different one', ['others'], [['wanted', kind]])
    expect(changedWish(made, 'a different one', FACTS, reading).latest?.missed).toBeUndefined()
  }
})

test.each([
  ["where's the bike race clip?", 'the bike race'],
  ['the bike race is missing, i paid for it', 'the bike race'],
  ['the bike race is missing, make another one with it', undefined],
  ['where is the button for the music?', undefined],
])('"%s" misses %s in finished clips', (text, missed) => {
  const wish = { ...MADE, request: '2 clips about the bike race' }
  expect(changedWish(wish, text, FACTS).latest?.missed?.topic).toBe(missed)
})

test('something in between lies between what clips last, and what those did in whose place they came', () => {
  const results = { ...MADE.results!, lengthsMs: [60_000, 60_000, 60_000] }
  const wish = { ...MADE, results, successors: { before: 'a' } }
  const facts: Facts = { ...FACTS, resultsOf: () => ({ ...results, lengthsMs: [20_000] }) }
  const text = 'too long now, something in between'
  const read = readingOf(text, ['change'], [['length', 'something in between']])
  const { length } = askedOf(changedWish(wish, text, facts, read).request)
  expect(length?.phrase).toBe('about 40 seconds')
})

test.each([
  ['2 sad clips, no jokes', []],
  ['2 clips about the bike race, no jokes', ['the bike race']],
])('after “%s”, a summary of the film is of %j, and holds what is funny', (request, about) => {
  const wish = changedWish({ ...MADE, request }, 'now a summary, 45 seconds', FACTS)
  const { wanted, barred, isSummary } = askedOf(wish.request)
  expect([wanted.map(({ phrase }) => phrase), barred, isSummary]).toEqual([about, [], true])
})
