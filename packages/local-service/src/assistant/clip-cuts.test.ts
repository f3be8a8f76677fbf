import { expect, test } from 'vitest'

import { clipCutIn } from './clip-cuts.ts'
import { changedWish } from './later-message/changed-wish.ts'
import type { Facts, Wish } from './wish.ts'

const SAID = [
  'That was the ferry.',
  'Now, the goat.',
  'Idris had hidden the ring in a sandwich box.',
  'The goat came out of nowhere and took the whole box.',
  'He ran down the hill after it.',
  'He was shouting please.',
  "She'd said yes before he got back up.",
  'And that is why there is no cheese tonight.',
]
const SHOWN = { first: 3, last: 5 }

const RESULTS = { projectIds: ['goat'], titles: ['The whole box'], shapes: ['9:16' as const] }
const FACTS: Facts = {
  videoMs: 300_000,
  videoCount: 1,
  mediaIds: [],
  isVideo: () => true,
  isDelivered: true,
  filmsIn: () => [],
  filmCalled: () => undefined,
  showing: () => [],
  saidIn: () => SAID.slice(SHOWN.first, SHOWN.last + 1).join(' '),
  saidWithin: () => '',
  spokenNear: () => ({
    sentences: SAID.map((text, at) => ({
      text,
      startMs: at * 5_000,
      endMs: at * 5_000 + 5_000,
      isShown: at >= SHOWN.first && at <= SHOWN.last,
      isOpening: at === 1 || at === 7,
    })),
    likeliest: (words) => {
      const at = SAID.findIndex((text) =>
        words.split(' ').some((word) => word.length > 4 && text.includes(word)),
      )
      return at < 0 ? undefined : at
    },
  }),
  meantIn: () => [],
  resultsOf: () => RESULTS,
}
const THERE: Wish = {
  request: '1 clip about the goat',
  goal: 'CLIPS',
  count: 1,
  links: [],
  isDone: true,
  made: ['goat'],
  results: RESULTS,
}

test.each([
  ['Can it start with "He ran down the hill"?', [4, 5]],
  ["make it start where he says he'd hidden the ring in a sandwich box", [2, 5]],
  ["can you make it go on a bit longer, till she'd said yes?", [3, 6]],
  ['cut off the first sentence', [4, 5]],
  ['the last sentence can go', [3, 4]],
  ["so close! it needs one more sentence, the one where she'd said yes", [3, 6]],
  ['it ends too early', [3, 6]],
  ['it starts in the middle, can it start earlier?', [1, 5]],
  ['It only has the end of the goat story, can you put the whole story in?', [1, 6]],
  // Nothing is said there, or another clip is wanted.
  ['start it where the helicopter lands', undefined],
  ['one more clip, from the goat until she said yes', undefined],
  ['make it 20 seconds', undefined],
  ['how long is it?', undefined],
])('“%s” makes a finished clip show %j of what is said', (message, shown) => {
  const { latest } = changedWish(THERE, message, FACTS)
  const [part, ...others] = clipCutIn(THERE, latest!, FACTS)?.cut.parts ?? []
  expect(others).toEqual([])
  expect(part && [part.startMs / 5_000, part.endMs / 5_000 - 1]).toEqual(shown)
})
