/*
 * Tracks which GIF frames one preview or export needs, and registers that record among the live
 * passes from which the kept frames are gathered. Frames read go into `drawing` while a pass is
 * open, and its end turns them into `drawn`, so they last until the next end. A lookahead must be
 * registered between begin and end of each pass, or its walk and its taken frames are dropped.
 */
import { trimGifFrames } from './gif-frames.ts'
import { scheduleGifPool } from './gif-pool.ts'
import { livePasses } from './pass-state.ts'
import type { GifLookahead, PicturePasses } from './pass-state.ts'

export const createPicturePasses = (): PicturePasses => {
  const passes: PicturePasses = {
    drawn: new Map(),
    pulls: new Map(),
    passPulls: new Set(),
    taken: [],
  }
  livePasses.add(passes)
  return passes
}

/** Opens a pass: the frames read in it stay until the next one ends. */
export const beginPicturePass = (passes: PicturePasses): void => {
  passes.drawing = new Map()
  passes.passPulls = new Set()
}

/** Has the coming frames of a playhead decoded; to be repeated in every pass. */
export const registerGifLookahead = (passes: PicturePasses, lookahead: GifLookahead): void => {
  if (!passes.drawing) throw new Error('GIF frames ahead are requested within a picture pass')
  if (!passes.pulls.has(lookahead)) {
    passes.pulls.set(lookahead, { after: lookahead.ticks, offered: [] })
  }
  passes.passPulls.add(lookahead)
  scheduleGifPool()
}

export const endPicturePass = (passes: PicturePasses): void => {
  passes.drawn = passes.drawing ?? new Map()
  passes.drawing = undefined
  for (const lookahead of passes.pulls.keys()) {
    if (!passes.passPulls.has(lookahead)) passes.pulls.delete(lookahead)
  }
  // Runs after stale pulls are gone: with the playhead at 500, a frame for 500 goes and one for
  // 600 stays.
  passes.taken = passes.taken.filter(
    ({ pull, ticks }) => passes.pulls.has(pull) && ticks > pull.ticks,
  )
  trimGifFrames()
  scheduleGifPool()
}

export const disposePicturePasses = (passes: PicturePasses): void => {
  livePasses.delete(passes)
  passes.drawn.clear()
  passes.drawing = undefined
  passes.pulls.clear()
  passes.passPulls.clear()
  passes.taken = []
}
