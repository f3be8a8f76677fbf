import type {
  Pose,
  TextDefinition,
  TextSplit,
  TextStyle,
  TimedTextAnimation,
} from '@kavrix/editor-document'
import { TICKS_PER_SECOND } from '@kavrix/editor-document'

import { type Picture, pixelAt } from '../../../compositor/testing/index.ts'
import type { TextBounds } from '../../raster/index.ts'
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
  const run = {
    start: 0,
    end: value.length,
    style: { fill, fontFamily, fontSize, stroke, shadow, glow },
  }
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
  if (by === 'whole') return { by }
  return {
    by,
    pivot: 'self',
    selector: {
      start: 0,
      end: 100,
      offset: 0,
      amount: 100,
      shape: 'square',
      feather: 0,
      easeLow: 0,
      easeHigh: 100,
      mode: 'add',
      order: 'forward',
    },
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

/** The box of the pixels that pass a test: by default of all that are not clear. */
export function inkOf(
  picture: Picture,
  isInk = ([, , , alpha]: number[]) => alpha! > 24,
): TextBounds | undefined {
  let [left, top, right, bottom] = [Infinity, Infinity, -1, -1]
  for (let y = 0; y < picture.height; y++) {
    for (let x = 0; x < picture.width; x++) {
      if (!isInk(pixelAt(picture, x, y))) continue
      ;[left, top, right, bottom] = [Math.min(left, x), Math.min(top, y), Math.max(right, x), y]
    }
  }
  return right < 0
    ? undefined
    : { x: left, y: top, width: right - left + 1, height: bottom - top + 1 }
}

export const isRed = ([red, green]: number[]): boolean => red! > 200 && green! < 60
