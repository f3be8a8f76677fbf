/*
 * Checks that a message about the stories of a summary changes only those it names, and that one
 * about shape or length leaves its stories alone. The same texts run against a finished summary
 * and a planned one, which have to give the same result.
 */
import { expect, test } from 'vitest'

import { FACTS, MADE, storyOf } from '../testing/long-clip.ts'
import { withText } from '../text-wish.ts'
import type { Wish } from '../wish.ts'

const SUMMARY: Wish = { ...MADE, request: 'a summary', count: 1 }
const FINISHED: Wish = {
  ...SUMMARY,
  made: ['long'],
  results: FACTS.resultsOf(['long']),
  compilations: { long: 'summary' },
}
/**
 * With isDone set, asPutTogether would return before it looks for a planned clip, so what a
 * finished summary carries is cleared here.
 */
const PLANNED: Wish = {
  ...SUMMARY,
  isDone: undefined,
  made: undefined,
  results: undefined,
  foreseen: [
    { title: '', headline: '', score: null, aspect: '9:16', parts: FACTS.shownIn('long') },
  ],
}

/**
 * Each joined story is told by its first part alone; without any joined clip the result is
 * undefined.
 */
const shownAfter = (there: Wish, text: string): string | undefined =>
  withText(there, text, FACTS)
    .clips?.find(({ joins }) => joins)
    ?.joins!.map(({ parts }) => storyOf([parts[0]]))
    .join(' + ')

// The summary shows ring, goat and roof. The trumpet takes the ring's place in the swap, where
// “roof last” moves nothing; put between ring and roof, it leaves the goat to come last.
test.each([
  ['without the roof', 'ring + goat'],
  ['the goat first', 'goat + ring + roof'],
  [
    '1) Swap the ring for the trumpet. 2) The roof last. Still under 90 secs.',
    'TRUMPET + goat + roof',
  ],
  [
    'the trumpet has to come in, between the ring and the roof. Everything else in the reel stays.',
    'ring + TRUMPET + roof + goat',
  ],
])('“%s” changes no more of a summary than it names, finished or planned', (text, stories) => {
  const trumpet =
    'A man once paid with a trumpet. I have never played it, but it hangs above the till.'
  const shown = stories.replace('TRUMPET', trumpet)
  expect(shownAfter(FINISHED, text)).toBe(shown)
  expect(shownAfter(PLANNED, text)).toBe(shown)
})

test.each(['make it square', '30 seconds', 'a bit shorter'])(
  '“%s” says nothing of what a summary shows',
  (text) => {
    expect(shownAfter(FINISHED, text)).toBeUndefined()
    expect(shownAfter(PLANNED, text)).toBeUndefined()
  },
)
