import { domainLogger } from '../../../foundation/api/index.ts'
import {
  SCENE_ENTRY_SECONDS,
  type SceneClip,
  sceneIndexAt,
  sceneSpanOf,
} from './scene-track-clips.ts'

/** What the hidden video should be doing. */
export type SourceTarget = {
  time: number
  speed: number
  isPlaying: boolean
  scene: { start: number; end: number }
}

const SEEK_TOLERANCE_SECONDS = 0.25

/** Outside every scene the first one is being edited, so the video waits there. */
export function sourceTargetOf(
  clips: readonly SceneClip[],
  clipTime: number,
  isPlaying: boolean,
): SourceTarget | undefined {
  const current = clips[sceneIndexAt(clips, clipTime)]
  const clip = current ?? clips[0]
  if (!clip) return undefined
  const offset = current ? clipTime - clip.startTime : SCENE_ENTRY_SECONDS
  return {
    time: clip.trimStart + offset * clip.speed,
    speed: clip.speed,
    isPlaying: isPlaying && Boolean(current),
    scene: sceneSpanOf(clip),
  }
}

export function createSourceVideo(url: string): HTMLVideoElement {
  const settings = { crossOrigin: 'anonymous', muted: true, playsInline: true, preload: 'auto' }
  return Object.assign(document.createElement('video'), settings, { src: url })
}

/** A video keeps its time in microseconds. */
const TIME_ROUNDING = 0.001

export function isSourceSettled(
  video: HTMLVideoElement,
  target: SourceTarget | undefined,
): boolean {
  if (!target) return true
  const { currentTime, duration } = video
  const distance = Math.abs(currentTime - Math.min(target.time, duration || Infinity))
  // A near miss will do, unless it stands still on the other side of a cut.
  const isInScene = currentTime >= target.scene.start && currentTime < target.scene.end
  return distance <= (target.isPlaying || isInScene ? SEEK_TOLERANCE_SECONDS : TIME_ROUNDING)
}

/** Gives the step that keeps a video with the player, to be taken on every animation frame. */
export function createSourceSync(video: HTMLVideoElement): (target?: SourceTarget) => void {
  let wasRefused = false

  function onRefusal(error: unknown): void {
    // A pause that comes before playing has begun is no refusal.
    if (error instanceof DOMException && error.name === 'AbortError') return
    wasRefused = true
    domainLogger.error('The framing source video could not play', error)
  }

  return (target) => {
    const canSeek = video.readyState >= video.HAVE_METADATA && !video.seeking
    if (target && canSeek && !isSourceSettled(video, target)) video.currentTime = target.time
    if (!target?.isPlaying) {
      wasRefused = false
      if (!video.paused) video.pause()
      return
    }
    if (video.playbackRate !== target.speed) video.playbackRate = target.speed
    if (video.paused && !video.ended && !wasRefused) video.play().catch(onRefusal)
  }
}
