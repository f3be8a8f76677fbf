import { type RefObject, type SyntheticEvent, useEffect, useState } from 'react'

/** In seconds of the medium. */
export type ClipRange = { startTime?: number; endTime?: number }

const RESTING = {
  isPlaying: false,
  isBuffering: false,
  isMuted: false,
  volume: 1,
  time: 0,
  duration: 0,
}

/** The one video of the page that plays, and how to tell it that another has begun. */
let playing: { video: HTMLVideoElement; giveWay: () => void } | undefined

export type VideoPlayback = ReturnType<typeof useVideoPlayback>

/** A video element's state and commands, with times counted from the range's start. */
export function useVideoPlayback(
  element: RefObject<HTMLVideoElement | null>,
  { startTime = 0, endTime = Infinity }: ClipRange = {},
) {
  const [state, setState] = useState(RESTING)
  const [isInactive, setInactive] = useState(true)
  const endOf = (video: HTMLVideoElement) => Math.min(endTime, video.duration || 0)
  useEffect(() => {
    const video = element.current
    return () => release(video)
  }, [element])

  const follow = ({ type, currentTarget: video }: SyntheticEvent<HTMLVideoElement>) => {
    if (type === 'loadedmetadata' && video.currentTime < startTime) video.currentTime = startTime
    if (type === 'timeupdate' && !video.paused && video.currentTime >= endTime) {
      video.pause()
      video.currentTime = endTime
    }
    if (type === 'ended') {
      video.currentTime = startTime
      release(video)
    }
    if (type === 'play') {
      if (playing?.video !== video) playing?.giveWay()
      playing = { video, giveWay: () => [video.pause(), setInactive(true)] }
      setInactive(false)
    }
    const isPlaying = !video.paused && !video.error
    setState({
      isPlaying,
      isBuffering: isPlaying && video.readyState < video.HAVE_FUTURE_DATA,
      isMuted: video.muted || video.volume === 0,
      volume: video.volume,
      time: Math.max(0, video.currentTime - startTime),
      duration: Number.isFinite(endOf(video)) ? Math.max(0, endOf(video) - startTime) : 0,
    })
  }

  const command =
    <Args extends unknown[]>(act: (video: HTMLVideoElement, ...args: Args) => void) =>
    (...args: Args) => {
      if (element.current) act(element.current, ...args)
    }
  return {
    ...state,
    isInactive,
    handlers: {
      onLoadedMetadata: follow,
      onDurationChange: follow,
      onTimeUpdate: follow,
      onPlay: follow,
      onPlaying: follow,
      onWaiting: follow,
      onPause: follow,
      onEnded: follow,
      onVolumeChange: follow,
      onError: follow,
    },
    toggle: command((video) => {
      if (!video.paused) return video.pause()
      if (video.currentTime >= endTime) video.currentTime = startTime
      video.play().catch(() => {})
    }),
    seek: command((video, time: number) => {
      const within = Math.min(Math.max(time, 0), state.duration)
      video.currentTime = startTime + within
      setState({ ...state, time: within })
    }),
    toggleMute: command((video) => {
      if (video.volume === 0) video.volume = 1
      video.muted = !state.isMuted
    }),
    setVolume: command((video, volume: number) => {
      video.volume = Math.min(Math.max(volume, 0), 1)
      video.muted = video.volume === 0
    }),
  }
}

function release(video: HTMLVideoElement | null): void {
  if (playing?.video === video) playing = undefined
}
