import { expect, test } from 'vitest'

import type { SpokenWord } from '../media/speech.ts'
import { timedWordsOf } from '../media/speech.ts'
import { withoutRetakes } from './retakes.ts'

/** Each line is said after a stop of so many seconds. */
function saidAfterStops(lines: [number, string][]): SpokenWord[] {
  const words: SpokenWord[] = []
  for (const [seconds, text] of lines) {
    words.push(...timedWordsOf(text, (words.at(-1)?.end ?? 0) + seconds * 1_000))
  }
  return words
}

test.each<[string, [number, string][], string, number]>([
  [
    'a start that is broken off gives way to the whole sentence',
    [
      [0, 'Today I will show you how to sharpen a'],
      [2, 'Today I will show you how to sharpen a knife.'],
    ],
    'Today I will show you how to sharpen a knife.',
    1,
  ],
  [
    'of nearly the same sentences the last one stays',
    [
      [0, 'You put the stone into the water for 5 minutes.'],
      [3, 'You put the stone into water for about five minutes.'],
      [0.5, 'Then you wait.'],
    ],
    'You put the stone into water for about five minutes. Then you wait.',
    1,
  ],
  [
    'who starts over says all of it again, and leaves out the excuse',
    [
      [0, 'We began in a garage. We had two desks. In the first year we'],
      [1, 'Sorry, let me start again.'],
      [1, 'We began in a garage. We had two desks. In the first year we sold ten lamps.'],
    ],
    'We began in a garage. We had two desks. In the first year we sold ten lamps.',
    1,
  ],
  [
    'an excuse ends what was begun',
    [
      [0, 'First you take the wheel out of the fork, sorry, somebody is at the door.'],
      [2, 'First you take the wheel out of the fork and put it down.'],
    ],
    'First you take the wheel out of the fork and put it down.',
    1,
  ],
  [
    'a further try that is given up leaves the whole one',
    [
      [0, 'That was the whole secret.'],
      [2, 'That was the'],
      [2, 'Come and see us.'],
    ],
    'That was the whole secret. Come and see us.',
    1,
  ],
])('%s', (_, lines, left, count) => {
  const kept = withoutRetakes(saidAfterStops(lines))
  expect([kept.words.map(({ text }) => text).join(' '), kept.count]).toEqual([left, count])
})

test('what only sounds alike is meant to be said', () => {
  const words = saidAfterStops([
    [0, 'You can bake it in the morning. You can bake it in the evening.'],
    [1, 'The first thing is the light.'],
    [1, 'The second thing is the background.'],
    [1, 'We hurry to the mountain.'],
    [1, 'We hurry to the beach.'],
    [0.4, 'Never give up. Never give up.'],
  ])
  expect(withoutRetakes(words)).toEqual({ words, count: 0 })
})

test('a film is gone through once, however many plans ask for its takes', () => {
  const words = timedWordsOf('That was the whole secret.', 0)
  expect(withoutRetakes(words)).toBe(withoutRetakes(words))
})
