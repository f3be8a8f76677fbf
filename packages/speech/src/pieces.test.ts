import { expect, test } from 'vitest'

import { piecesOf } from './pieces.ts'
import { SAMPLE_RATE } from './sound.ts'
import { FRAME_SAMPLES } from './voice-activity.ts'

/** Seconds of talk and of silence, or of a weaker voice, in turns. */
function piecesIn(seconds: readonly number[], silence = 0): string[] {
  const voice = seconds.flatMap((length, index) =>
    Array.from({ length: (length * SAMPLE_RATE) / FRAME_SAMPLES }, () =>
      index % 2 === 0 ? 1 : silence,
    ),
  )
  const pieces = piecesOf(Float32Array.from(voice), voice.length * FRAME_SAMPLES)
  return pieces.map(({ from, to }) =>
    [from, to].map((sample) => Math.round(sample / SAMPLE_RATE)).join('-'),
  )
}

test.for([
  ['silence has none', [0, 5], []],
  ['a click is none', [0.05, 4, 5], ['4-9']],
  ['sentences stay together', [4, 0.5, 4, 0.5, 4], ['0-13']],
  ['a long pause parts them', [4, 3, 4], ['0-4', '7-11']],
  ['a long talk is cut at its longest pause', [6, 0.3, 5, 0.6, 6, 0.3, 6], ['0-11', '12-24']],
  ['nobody has to pause', [40], ['0-16', '16-32', '32-40']],
] as const)('pieces of talk: %s', ([, seconds, pieces]) => {
  expect(piecesIn(seconds)).toEqual(pieces)
})

test('talk without a pause is cut where the voice is weakest', () => {
  expect(piecesIn([5, 0.1, 6, 0.1, 12], 0.7)).toEqual(['0-11', '11-23'])
})
