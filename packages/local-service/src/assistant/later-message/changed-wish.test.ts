import type { MarkedPassage } from '@kavrix/request-reader'
import { expect, test } from 'vitest'

import { askedOf, type Reading, withPlanLines } from '../../requests/index.ts'
import type { Facts, Wish } from '../wish.ts'
import { changedWish } from './changed-wish.ts'

const FACTS: Facts = {
  videoMs: 600_000,
  videoCount: 1,
  isDelivered: true,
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
  expect(latest?.missed).toBe(missed)
  expect(askedOf(request).isMore).toBe(missed === undefined)
})
