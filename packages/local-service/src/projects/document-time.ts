import { TICKS_PER_SECOND } from '@kavrix/editor-document'

export const TICKS_PER_MS = TICKS_PER_SECOND / 1_000
export const FRAME_RATE = 30
export const FRAME_TICKS = TICKS_PER_SECOND / FRAME_RATE

export const onFrameGrid = (milliseconds: number): number =>
  Math.round((milliseconds * TICKS_PER_MS) / FRAME_TICKS) * FRAME_TICKS

/** The first frame that shows nothing from before a cut, whose time is rounded to milliseconds. */
export const frameAfterCut = (milliseconds: number): number =>
  Math.ceil(((milliseconds - 0.5) * TICKS_PER_MS) / FRAME_TICKS) * FRAME_TICKS

/** The start of the frame in which something begins. */
export const frameOf = (milliseconds: number): number =>
  Math.floor((milliseconds * TICKS_PER_MS) / FRAME_TICKS) * FRAME_TICKS
