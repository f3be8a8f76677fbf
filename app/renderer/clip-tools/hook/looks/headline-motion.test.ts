import { secondsToTicks, type TextClip } from '@kavrix/editor-document'
import { WHOLE_RANGE } from '@kavrix/editor-document/testing'
import { expect, test } from 'vitest'

import { hookAnimationsFor } from '../headline/index.ts'
import { headlineMotionAt, visibleLineParts } from './headline-motion.ts'

const TYPED = [
  {
    kind: 'timed',
    phase: 'in',
    durationTicks: secondsToTicks(1),
    steps: [{ atTicks: 0, pose: { opacity: 0 }, easing: 'linear' }],
    split: {
      by: 'char',
      selector: WHOLE_RANGE,
      pivot: 'self',
      stagger: { amount: 1, easing: 'linear', reverse: false },
    },
  },
] satisfies TextClip['animations']

test('a headline pops in, rests, fades out and starts over', () => {
  const animations = hookAnimationsFor({ kind: 'preset', style: 'box' }, null, undefined)
  const at = (seconds: number) => headlineMotionAt(animations, seconds)
  expect(at(0)).toMatchObject({
    opacity: expect.closeTo(0),
    scaleX: expect.closeTo(0.5),
  })
  expect(at(0.2).scaleX).toBeGreaterThan(1)
  expect(at(1)).toEqual({ opacity: 1, scaleX: 1, scaleY: 1, x: 0, y: 0, shownShare: 1 })
  expect(at(1.95).opacity).toBeLessThan(0.5)
  expect(at(2.2).opacity).toBe(0)
  expect(at(2.4)).toEqual(at(0))
})

test('a headline that is typed shows its first part', () => {
  const { opacity, shownShare } = headlineMotionAt(TYPED, 0.5)
  expect([opacity, shownShare]).toEqual([1, expect.closeTo(0.5, 1)])
  expect([3, 4, 0].map((count) => visibleLineParts(['ab', 'cd'], count))).toEqual([
    ['ab', ''],
    ['ab', 'c'],
    ['', ''],
  ])
})
