import { expect, test } from 'vitest'

import type { ForeseenResult } from '../../../foundation/api/index.ts'
import { type LengthStep, placesAfter } from './chosen-length.ts'

type Sentence = { stays?: number; clip?: number; isSaid: boolean }

/** "0a 1b- 1b": how long each sentence stays, in which of the clips, and whether it is left out */
const sentencesIn = (told: string): Sentence[] =>
  told.split(' ').map((each) => {
    const [, stays, clip] = /^([\d.]+)([ab]?)/.exec(each)!
    return {
      stays: Number(stays),
      isSaid: !each.endsWith('-'),
      ...(clip && { clip: 'ab'.indexOf(clip) }),
    }
  })

const after = (told: string, step: LengthStep): string | undefined => {
  const clip = { story: { sentences: sentencesIn(told) } } as unknown as ForeseenResult
  const places = placesAfter(clip, step)
  return places
    ?.toSorted((one, other) => one - other)
    .map((place) => place + 1)
    .join('')
}

test.each<[string, Record<LengthStep, string | undefined>]>([
  // One story: what goes together comes back together, and what is left at last stays.
  ['1 0.5 0 0.5', { shorter: '124', longer: undefined, whole: undefined }],
  ['1 0.5 0- 0.5', { shorter: '1', longer: '1234', whole: '1234' }],
  ['1 0.5- 0- 0.5-', { shorter: undefined, longer: '124', whole: '1234' }],
  // What somebody has taken out by hand is no step.
  ['1- 0.5 0 0.5', { shorter: '24', longer: '1234', whole: '1234' }],
  // Of two stories, each gets shorter in its turn, as the last one does first when they get longer again.
  ['1a 0a 0b 1b', { shorter: '134', longer: undefined, whole: undefined }],
  ['1a 0a- 0b 1b', { shorter: '14', longer: '1234', whole: '1234' }],
  ['1a 0a- 0b- 1b', { shorter: undefined, longer: '134', whole: '1234' }],
  // One that is out as a whole doesn't come back by that.
  ['1a 0a- 0b- 1b-', { shorter: undefined, longer: '12', whole: '12' }],
])('of %s, a step leaves what it should', (told, expected) => {
  expect({
    shorter: after(told, 'shorter'),
    longer: after(told, 'longer'),
    whole: after(told, 'whole'),
  }).toEqual(expected)
})
