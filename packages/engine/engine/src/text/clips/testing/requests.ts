/*
 * Small, predictable inputs for tests of text clips. A text goes into a request for one moment of
 * a four-second clip, and a split goes into an entrance that a caller hands to that request as an
 * animation. Callers override just the fields that their case is about.
 */
import type {
  Pose,
  TextDefinition,
  TextSplit,
  TextStyle,
  TimedTextAnimation,
} from '@kavrix/editor-document'
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import { WHOLE_RANGE } from '@kavrix/editor-document/testing'

import type { TextClipRequest } from '../text-clip-request.ts'

export const SECOND = TICKS_PER_SECOND
export const TEST_STYLE = {
  fontFamily: 'Archivo Black',
  fontSize: 32,
  fill: '#ffffff',
} satisfies TextStyle

/** A text of one run that names what its block names. */
export function textOf(value: string, changes: TextStyle = {}): TextDefinition {
  const style = { ...TEST_STYLE, ...changes }
  const { fill, fontFamily, fontSize, stroke, shadow, glow } = style
  // Effects that the style lacks stay here as undefined keys.
  const run = {
    start: 0,
    end: value.length,
    style: { fill, fontFamily, fontSize, stroke, shadow, glow },
  }
  // An empty text gets no run, since one from 0 to 0 would cover nothing.
  return { value, style, runs: value === '' ? [] : [run] }
}

export const requestOf = (
  definition: TextDefinition,
  changes: Partial<TextClipRequest> = {},
): TextClipRequest => ({
  definition,
  elapsedTicks: 0,
  contentTicks: 0,
  durationTicks: 4 * SECOND,
  palette: {},
  ...changes,
})

export function splitBy(by: TextSplit['by'], amount = 0): TextSplit {
  // A whole text is a single unit, so there is nothing to stagger and the amount is dropped.
  if (by === 'whole') return { by }
  return {
    by,
    pivot: 'self',
    selector: WHOLE_RANGE,
    stagger: { amount, easing: 'linear', reverse: false },
  }
}

/** From a pose to rest in one second. */
export const entranceOf = (
  pose: Pose,
  split: TextSplit = splitBy('whole'),
): TimedTextAnimation => ({
  kind: 'timed',
  phase: 'in',
  split,
  durationTicks: SECOND,
  steps: [{ atTicks: 0, pose, easing: 'linear' }],
})
