import type { ClipsAfter, StoryAfter, Subject } from '@kavrix/request-reader'
import { expect, test } from 'vitest'

import type { Latest } from '../../wish.ts'
import type { Story } from '../there/stories-known.ts'
import { withoutLoss } from './without-loss.ts'

const GOAT = {
  clips: [{ projectId: 'goat', shape: 'upright' }],
  known: { there: ['upright'], planned: ['upright'], isPlannedCut: false },
} as unknown as Story
const [GONE, CUT]: StoryAfter[] = [
  { shapes: [], extent: 'same' },
  { shapes: ['upright'], extent: 'cut' },
]

const endAfter = (
  subjects: Subject[],
  others: ClipsAfter['others'] = [],
  text = '',
): StoryAfter => {
  const latest = { acts: ['tool'], said: { subjects, text } } as unknown as Latest
  return withoutLoss({ stories: [GONE!], added: 0, others }, latest, [GOAT]).stories[0]!
}

test('nobody loses a clip by what they say of its sentences', () => {
  const cut = { stories: [CUT!], added: 0, lack: 3 }
  expect(endAfter(['cut'], [cut])).toEqual(CUT)
  expect(endAfter(['cut'])).toEqual({ shapes: ['upright'], extent: 'same' })
  expect(endAfter([], [cut], 'could that bit come out')).toEqual(CUT)
  expect(endAfter(['cut', 'delete'], [cut])).toEqual(GONE)
})
