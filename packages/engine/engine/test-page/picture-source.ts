/*
 * Answers which picture of a medium belongs to a given time. `createPictureSource` chooses a
 * video, still or blank source, and the player uses them alike: it calls `show` on every draw. For
 * video and stills, `show` turns the ticks into a frame index, opens a pass, asks for that frame,
 * registers the playhead for lookahead while playing, and closes the pass before it throws a
 * reported error. Each of these two owns the store or passes behind its pictures, which `close`
 * disposes.
 */
import type { Tick } from '@kavrix/editor-document'

import { copyFrame } from '../src/compositor/index.ts'
import type { Compositor, PictureRequest } from '../src/compositor/index.ts'
import { frameIndexAtTicks, frameTicks, isOpenedVideo, mediaSpanTicks } from '../src/index.ts'
import type { OpenedMedia, VideoAsset } from '../src/index.ts'
import {
  beginPicturePass,
  createPicturePasses,
  disposePicturePasses,
  endPicturePass,
  readPictureFrame,
  registerGifLookahead,
} from '../src/pictures/index.ts'
import type { PictureAsset } from '../src/pictures/index.ts'
import {
  beginVideoDemandPass,
  createVideoFrameStore,
  disposeVideoFrameStore,
  endVideoDemandPass,
  frameCopyKey,
  nearestHeldFrame,
  registerVideoLookahead,
  requestVideoFrame,
} from '../src/video/index.ts'
import type { FrameCopy, HeldFrame } from '../src/video/index.ts'

export type ShownPicture = {
  picture?: PictureRequest
  frame: number
  /** The picture is the one that belongs to the time, not a stand-in. */
  isExact: boolean
}

/** The pictures of one medium by their time. */
export type PictureSource = {
  width: number
  height: number
  durationTicks: Tick
  frameCount: number
  ticksOfFrame(frame: number): Tick
  /** To be called for every drawn picture; playing prepares the ones that follow. */
  show(ticks: Tick, isPlaying: boolean): ShownPicture
  close(): void
}

const LONGEST_SIDE = 1280

/** The screen shows no more pixels than this, whatever the video has. */
const sizeShown = ({ width, height }: { width: number; height: number }): FrameCopy => {
  // Capped at 1, so a small video is never enlarged. For 3840 x 2160 the scale is 1280 / 3840,
  // which gives 1280 x 720.
  const scale = Math.min(1, LONGEST_SIDE / Math.max(width, height))
  return { width: Math.round(width * scale), height: Math.round(height * scale) }
}

const createVideoSource = (compositor: Compositor, asset: VideoAsset): PictureSource => {
  const store = createVideoFrameStore({
    decoding: 'latency',
    copyFrame: (source, copies) => copyFrame(compositor, source, copies),
  })
  const copy = sizeShown(asset.video)
  const frameCount = asset.video.frames.length
  // The asset counts its frame times from `mediaStartTicks`, this source from 0. `frameAt` adds
  // back what is subtracted here, so the two have to change together.
  const ticksOfFrame = (frame: number): Tick => frameTicks(asset, frame) - asset.mediaStartTicks
  const frameAt = (ticks: Tick): number => frameIndexAtTicks(asset, ticks + asset.mediaStartTicks)
  const requestOf = (frameNumber: number) => ({
    asset,
    frameNumber,
    copies: [copy],
    caller: 'test page',
  })
  const playhead = {
    ticks: 0,
    next(after: Tick) {
      const frame = frameAt(after) + 1
      return frame < frameCount
        ? { ticks: ticksOfFrame(frame), requests: [requestOf(frame)] }
        : undefined
    },
  }
  const pictureOf = (frame: HeldFrame | undefined): PictureRequest | undefined => {
    // Looked up by the same size that `requestOf` asks for; another size would find no texture.
    const texture = frame?.copies.get(frameCopyKey(copy))
    return texture && { copy: texture }
  }
  return {
    ...copy,
    durationTicks: mediaSpanTicks(asset),
    frameCount,
    ticksOfFrame,
    show(ticks, isPlaying) {
      const frame = frameAt(ticks)
      playhead.ticks = ticks
      beginVideoDemandPass(store, performance.now())
      const { frame: held, error } = requestVideoFrame(store, requestOf(frame))
      if (isPlaying) registerVideoLookahead(store, playhead)
      const shown = held ?? nearestHeldFrame(store, requestOf(frame))
      endVideoDemandPass(store)
      // Thrown only after the pass has ended, so a failed frame does not leave the pass open.
      if (error) throw error.cause
      const picture = pictureOf(shown)
      return { picture, frame: shown?.frameNumber ?? frame, isExact: held !== undefined }
    },
    close: () => disposeVideoFrameStore(store),
  }
}

const createStillSource = (asset: PictureAsset): PictureSource => {
  const passes = createPicturePasses()
  const { frames, durationTicks, width, height } = asset
  // A frame starts where the one before it ends: with ends at 10 and 25, frame 1 starts at 10 and
  // frame 2 at 25.
  const ticksOfFrame = (frame: number): Tick => (frame === 0 ? 0 : frames[frame - 1]!.endTicks)
  const frameAt = (ticks: Tick): number => {
    // An end is exclusive: with ends at 10 and 25, tick 10 already belongs to frame 1. At or after
    // the last end nothing is found, and the last frame stays.
    const frame = frames.findIndex(({ endTicks }) => endTicks > ticks)
    return frame === -1 ? frames.length - 1 : frame
  }
  const playhead = {
    ticks: 0,
    next(after: Tick) {
      const frame = frameAt(after) + 1
      return frame < frames.length
        ? { ticks: ticksOfFrame(frame), frames: [{ asset, frame }] }
        : undefined
    },
  }
  return {
    width,
    height,
    durationTicks,
    frameCount: frames.length,
    ticksOfFrame,
    show(ticks, isPlaying) {
      const frame = frameAt(ticks)
      playhead.ticks = ticks
      beginPicturePass(passes)
      const { image, error } = readPictureFrame(passes, asset, frame)
      if (isPlaying) registerGifLookahead(passes, playhead)
      endPicturePass(passes)
      if (error) throw error
      // The frame index is enough as a key because the player makes a new compositor for each
      // medium.
      const picture = image && {
        key: `${frame}`,
        width,
        height,
        pixels: () => image,
        premultiply: true,
      }
      return { picture, frame, isExact: image !== undefined }
    },
    close: () => disposePicturePasses(passes),
  }
}

/** Sound alone has nothing to show. */
const createBlankSource = (durationTicks: Tick): PictureSource => ({
  width: 640,
  height: 360,
  durationTicks,
  frameCount: 0,
  ticksOfFrame: () => 0,
  // Exact although there is no picture: the player would otherwise hold the sound for one that
  // never comes.
  show: () => ({ frame: 0, isExact: true }),
  close: () => undefined,
})

export const createPictureSource = (compositor: Compositor, media: OpenedMedia): PictureSource => {
  if (isOpenedVideo(media)) return createVideoSource(compositor, media)
  if (media.kind === 'image' || media.kind === 'gif') return createStillSource(media)
  return createBlankSource(media.durationTicks)
}
