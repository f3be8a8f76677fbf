import type { Tick } from '@kavrix/editor-document'

import type { DecodedGif, PictureAsset } from './decoded-picture.ts'

export type UpcomingGifFrames = {
  ticks: Tick
  frames: readonly { asset: PictureAsset; frame: number }[]
}

/** What a playhead will draw next of GIFs. */
export type GifLookahead = {
  readonly ticks: Tick
  next(after: Tick): UpcomingGifFrames | undefined
}

export type GifWalk = { after: Tick; offered: UpcomingGifFrames[] }

/** A frame that is kept until its playhead has passed it. */
type TakenFrame = { decoded: DecodedGif; frame: number; pull: GifLookahead; ticks: Tick }

export type DrawnFrames = Map<DecodedGif, Set<number>>

/** What one preview or export draws of pictures. */
export type PicturePasses = {
  drawn: DrawnFrames
  /** Of the pass under way. */
  drawing?: DrawnFrames
  readonly pulls: Map<GifLookahead, GifWalk>
  passPulls: Set<GifLookahead>
  taken: TakenFrame[]
}

export const livePasses = new Set<PicturePasses>()

/** Frames that are drawn or about to be; the rest may be dropped. */
export const keptGifFrames = (): DrawnFrames => {
  const kept: DrawnFrames = new Map()
  const keep = (decoded: DecodedGif, frames: Iterable<number>): void => {
    const known = kept.get(decoded) ?? new Set()
    kept.set(decoded, known)
    for (const frame of frames) known.add(frame)
  }
  for (const { drawn, drawing, taken } of livePasses) {
    for (const [decoded, frames] of [...drawn, ...(drawing ?? [])]) keep(decoded, frames)
    for (const { decoded, frame } of taken) keep(decoded, [frame])
  }
  return kept
}
