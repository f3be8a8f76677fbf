import type { MarkedPassage } from '@kavrix/request-reader'
import { expect, test } from 'vitest'

import { askedOf, type Reading, withPlanLines } from '../../requests/index.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'
import { changedWish } from './changed-wish.ts'

const FACTS: Facts = {
  films: [],
  filmsMs: () => 600_000,
  isDelivered: true,
  saidIn: () => '',
  isVideo: () => true,
  resultsOf: () => ({ projectIds: [], titles: [], shapes: [] }),
}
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

test.each([
  ["where's the bike race clip?", 'the bike race'],
  ['the bike race is missing, i paid for it', 'the bike race'],
  ['the bike race is missing, make another one with it', undefined],
  ['where is the button for the music?', undefined],
])('"%s" misses %s in finished clips', (text, missed) => {
  const wish = { ...MADE, request: '2 clips about the bike race' }
  expect(changedWish(wish, text, FACTS).latest?.missed?.topic).toBe(missed)
})
