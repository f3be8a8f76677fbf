/** Times in seconds. */
export type Playback = {
  isPlaying: boolean
  currentTime: number
  duration: number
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
