import { useState } from 'react'

import type { StudioPlayback } from '../studio/index.ts'

export type FramingPlayback = Pick<
  StudioPlayback,
  'isPlaying' | 'getCurrentTime' | 'subscribeTime' | 'seek'
>

function createStandingPlayback(): FramingPlayback {
  const listeners = new Set<() => void>()
  let time = 0
  return {
    isPlaying: false,
    getCurrentTime: () => time,
    subscribeTime(listener) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    seek(seconds) {
      time = seconds
      for (const listener of listeners) listener()
    },
  }
}

/** The scenes can be stepped through while there is no player. */
export function useFramingPlayback(playback: StudioPlayback | null | undefined): FramingPlayback {
  const [standing] = useState(createStandingPlayback)
  return playback ?? standing
}
