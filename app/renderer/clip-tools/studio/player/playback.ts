/** Times in seconds. */
export type Playback = {
  isPlaying: boolean
  /** False while a press would do nothing. */
  canPlay?: boolean
  currentTime: number
  /** 0 for as long as there is nothing to seek in. */
  duration: number
  /** The duration that is shown, where it is known before that. */
  knownDuration?: number
  togglePlay: () => void
  /** To a share of the duration. */
  seek: (fraction: number) => void
  toggleFullscreen: () => void
}

export type Sound = {
  isMuted: boolean
  /** 0 to 1. */
  volume: number
  speed: number
  setVolume: (volume: number) => void
  toggleMute: () => void
  cycleSpeed: () => void
}
