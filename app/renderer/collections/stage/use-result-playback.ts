/*
 * Keeps the state of one video element and gives the handlers and actions that a picture and its
 * controls need. The element's events write the state and the actions act on the element through
 * its ref, so the picture must attach both the ref and the events. Positions are turned from the
 * video's own time into time within the range here and nowhere else. Sound is kept apart, so it
 * survives a change of video.
 */
import { type SyntheticEvent, useRef, useState } from 'react'

import { toggleFullscreen } from '../../design-system/index.ts'
import type { ResultRange } from '../../features/collection-results/index.ts'

const SPEEDS = [1, 1.25, 1.5, 2]

type VideoEvent = SyntheticEvent<HTMLVideoElement>

export type ResultPlayback = ReturnType<typeof useResultPlayback>

/**
 * Without a video nothing will ever end the loading, so it starts as false.
 */
const restingOf = (source: string, hasVideo: boolean) => ({
  source,
  isPlaying: false,
  currentTime: 0,
  duration: 0,
  isLoading: hasVideo,
  hasError: false,
})

/** Drives a video element; times count from the start of the range, which plays in a loop. */
export function useResultPlayback(videoUrl: string | null, range: ResultRange | null) {
  const videoRef = useRef<HTMLVideoElement>(null)
  const frameRef = useRef<HTMLDivElement>(null)
  const { start = 0, end } = range ?? {}
  // Names what is playing by address and range together, so a new range of the same video also
  // counts as a new source.
  const source = `${videoUrl} ${start} ${end}`
  const [state, setState] = useState(restingOf(source, videoUrl !== null))
  // Set during render so that React starts over at once and never paints the last video's time or
  // error with the new one.
  if (state.source !== source) setState(restingOf(source, videoUrl !== null))
  // Builds on the last state, since several media events can arrive before the next render.
  const change = (changes: Partial<typeof state>) => setState((last) => ({ ...last, ...changes }))
  const { applySoundTo, ...sound } = useSound(() => videoRef.current)

  const videoEvents = {
    onLoadedMetadata({ currentTarget: video }: VideoEvent) {
      // A new or reloaded element starts at its default speed, so the chosen sound and speed are
      // applied again.
      applySoundTo(video)
      video.currentTime = start
      // A range from 1 to 3 gives 2; without an end the video's own duration counts. An endless
      // stream gives 0, which also turns seeking off.
      const length = (end ?? video.duration) - start
      change({ duration: Number.isFinite(length) ? length : 0, isLoading: false })
    },
    onTimeUpdate({ currentTarget: video }: VideoEvent) {
      // With a range from 1 to 3, an update at 3.2 goes back to 1 and counts as 0.
      if (end !== undefined && video.currentTime >= end) video.currentTime = start
      change({ currentTime: Math.max(0, video.currentTime - start) })
    },
    onPlay: () => change({ isPlaying: true }),
    onPause: () => change({ isPlaying: false }),
    onWaiting: () => change({ isLoading: true }),
    onCanPlay: () => change({ isLoading: false }),
    onError: () => change({ hasError: true, isLoading: false, isPlaying: false }),
  }

  return {
    ...state,
    ...sound,
    videoRef,
    frameRef,
    videoEvents,
    reload(): void {
      change({ hasError: false, isLoading: true })
      videoRef.current?.load()
    },
    togglePlay(): void {
      const video = videoRef.current
      // The browser may refuse to play, which rejects the promise.
      if (video?.paused) video.play().catch(() => change({ isPlaying: false }))
      else video?.pause()
    },
    // Takes a fraction of the range: 0.5 of 1 to 3 moves the video to 2 and shows 1. The state is
    // set at once, without waiting for the next time update.
    seek(fraction: number): void {
      if (!videoRef.current || state.duration <= 0) return
      videoRef.current.currentTime = start + fraction * state.duration
      change({ currentTime: fraction * state.duration })
    },
    toggleFullscreen: () => void toggleFullscreen(frameRef.current, videoRef.current),
  }
}

/** Outlives the element: the next video sounds as the last one did. */
function useSound(videoOf: () => HTMLVideoElement | null) {
  const [sound, setSound] = useState({ isMuted: false, volume: 1, speed: 1 })
  function applySoundTo(video: HTMLVideoElement | null, { isMuted, volume, speed } = sound): void {
    if (video) Object.assign(video, { muted: isMuted, volume, playbackRate: speed })
  }
  // The new values are passed on directly, because `sound` still holds the old ones until the next
  // render.
  function change(changes: Partial<typeof sound>): void {
    setSound({ ...sound, ...changes })
    applySoundTo(videoOf(), { ...sound, ...changes })
  }
  return {
    ...sound,
    applySoundTo,
    // Unmuting at volume 0 would stay silent, so the volume goes back to 1.
    toggleMute: () => change({ isMuted: !sound.isMuted, volume: sound.volume || 1 }),
    setVolume: (volume: number) => change({ volume, isMuted: volume === 0 }),
    // Wraps around: 2 is followed by 1.
    cycleSpeed: () => change({ speed: SPEEDS[(SPEEDS.indexOf(sound.speed) + 1) % SPEEDS.length] }),
  }
}
