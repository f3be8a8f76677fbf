import type { Tick } from '@kavrix/editor-document'

import {
  beginVisualPass,
  createCompositor,
  destroyCompositor,
  drawQuad,
  endVisualPass,
  releaseTexture,
  requestPicture,
} from '../src/compositor/index.ts'
import type { Compositor, PictureRequest } from '../src/compositor/index.ts'
import { trimMediaCaches } from '../src/index.ts'
import type { OpenedMedia } from '../src/index.ts'
import { createPictureSource } from './picture-source.ts'
import type { PictureSource } from './picture-source.ts'
import { createPlaybackClock } from './playback-clock.ts'

export type PlayerState = {
  ticks: Tick
  frame: number
  isPlaying: boolean
  /** The exact picture of this time is on the screen. */
  isExact: boolean
  error?: Error
}

export type Player = {
  readonly source: PictureSource
  play(): void
  pause(): void
  seek(ticks: Tick): void
  close(): void
}

/** How long the sound goes on without its picture. */
const PATIENCE_MS = 150
/** How long a picture may take before scrubbing goes on without it. */
const SCRUB_PATIENCE_MS = 500

const showPicture = (compositor: Compositor, picture: PictureRequest): void => {
  beginVisualPass(compositor, compositor.canvas.width, compositor.canvas.height)
  try {
    const { handle, owned } = requestPicture(compositor, picture)
    drawQuad(compositor, handle)
    if (owned) releaseTexture(compositor.texturePool, handle)
  } finally {
    endVisualPass(compositor)
  }
}

/** Plays one medium on a canvas, the picture in step with the sound. */
export const createPlayer = (
  media: OpenedMedia,
  canvas: HTMLCanvasElement,
  onChange: (state: PlayerState) => void,
): Player => {
  const compositor = createCompositor(canvas)
  const source = createPictureSource(compositor, media)
  const clock = createPlaybackClock(media, source.durationTicks)
  canvas.width = source.width
  canvas.height = source.height
  let isPlaying = false
  let exactAt = performance.now()
  let nextDraw = 0
  let wanted: Tick | undefined

  /** A picture that is on its way is shown first: a quick hand would else see none at all. */
  const followScrubbing = (isShown: boolean): void => {
    if (wanted === undefined || (!isShown && performance.now() - exactAt < SCRUB_PATIENCE_MS))
      return
    clock.seek(wanted)
    wanted = undefined
    exactAt = performance.now()
  }

  const draw = (): void => {
    nextDraw = requestAnimationFrame(draw)
    try {
      const isLate = performance.now() - exactAt > PATIENCE_MS
      const { ticks, hasEnded } = clock.update(isPlaying ? (isLate ? 'held' : 'playing') : 'paused')
      if (hasEnded) isPlaying = false
      const { picture, frame, isExact } = source.show(ticks, isPlaying)
      if (picture) showPicture(compositor, picture)
      if (isExact) exactAt = performance.now()
      followScrubbing(isExact)
      trimMediaCaches()
      onChange({ ticks, frame, isPlaying, isExact })
    } catch (error) {
      isPlaying = false
      cancelAnimationFrame(nextDraw)
      onChange({ ticks: 0, frame: 0, isPlaying, isExact: false, error: error as Error })
    }
  }
  nextDraw = requestAnimationFrame(draw)

  return {
    source,
    play() {
      isPlaying = true
    },
    pause() {
      isPlaying = false
    },
    seek(ticks) {
      wanted = ticks
    },
    close() {
      cancelAnimationFrame(nextDraw)
      clock.close()
      source.close()
      destroyCompositor(compositor)
    },
  }
}
