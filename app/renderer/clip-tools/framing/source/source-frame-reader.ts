import { fitCanvasToScreen, type LayoutFrame, resizeCanvas } from '../../layouts/index.ts'
import {
  createSourceSync,
  createSourceVideo,
  isSourceSettled,
  type SourceTarget,
} from './sync-source-video.ts'

export type SourceFrameReader = ReturnType<typeof createSourceFrameReader>

/** A playing video's time moves on every display frame, its picture less often. */
const PLAYING_STEP_SECONDS = 1 / 30

export function canvasFrameOf(canvas: HTMLCanvasElement | undefined): LayoutFrame | null {
  if (!canvas?.width || !canvas.height) return null
  return { image: canvas, width: canvas.width, height: canvas.height }
}

/** The uncropped source at the player's moment, from a hidden video of its own. */
export function createSourceFrameReader() {
  const canvas = Object.assign(document.createElement('canvas'), { width: 0, height: 0 })
  const listeners = new Set<() => void>()
  const waiting = new Set<(frame?: HTMLCanvasElement) => void>()
  let paintTarget: HTMLCanvasElement | null = null
  let drawnTime: number | undefined

  function answerReads(frame?: HTMLCanvasElement): void {
    for (const resolve of waiting) resolve(frame)
    waiting.clear()
  }

  function draw(video: HTMLVideoElement): void {
    drawnTime = video.currentTime
    resizeCanvas(canvas, video.videoWidth, video.videoHeight)
    canvas.getContext('2d')?.drawImage(video, 0, 0)
    if (paintTarget && canvasFrameOf(canvas) && fitCanvasToScreen(paintTarget)) {
      paintTarget.getContext('2d')?.drawImage(canvas, 0, 0, paintTarget.width, paintTarget.height)
    }
    for (const listener of listeners) listener()
  }

  // A panel that is still sliding open would keep the picture at its first, tiny size.
  const resizing = new ResizeObserver(() => (drawnTime = undefined))

  return {
    /** The last frame drawn, at the video's own size. */
    canvas,

    /** Follows the target until the returned function is called. */
    follow(url: string, targetNow: () => SourceTarget | undefined): () => void {
      const video = createSourceVideo(url)
      const syncSourceVideo = createSourceSync(video)
      drawnTime = undefined
      let request = requestAnimationFrame(function pass() {
        request = requestAnimationFrame(pass)
        const target = targetNow()
        syncSourceVideo(target)
        if (video.seeking || video.readyState < video.HAVE_CURRENT_DATA) return
        const moved = Math.abs(video.currentTime - (drawnTime ?? -Infinity))
        if (moved > (video.paused ? 0 : PLAYING_STEP_SECONDS)) draw(video)
        if (isSourceSettled(video, target)) answerReads(canvas)
      })
      return () => {
        cancelAnimationFrame(request)
        answerReads()
        video.pause()
        video.removeAttribute('src')
        video.load()
      }
    },

    /** Waits until the canvas shows the player's moment; gives nothing when it is called off. */
    readSettledFrame(signal: AbortSignal): Promise<HTMLCanvasElement | undefined> {
      return new Promise((resolve) => {
        if (signal.aborted) return resolve(undefined)
        waiting.add(resolve)
        signal.addEventListener('abort', () => {
          waiting.delete(resolve)
          resolve(undefined)
        })
      })
    },

    subscribeFrame(listener: () => void): () => void {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },

    /** The one canvas on the screen that gets every frame as well. */
    paintInto(target: HTMLCanvasElement | null): void {
      resizing.disconnect()
      if (target) resizing.observe(target)
      paintTarget = target
      drawnTime = undefined
    },
  }
}
