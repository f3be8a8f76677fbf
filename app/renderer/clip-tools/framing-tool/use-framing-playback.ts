/*
 * Gives the framing tool a clock that it can read, follow and seek: the studio's playback, or a
 * live value starting at 0 that moves only when sought.
 */
import { useState } from 'react'

import { createLive } from '../../foundation/live-value/index.ts'
import type { StudioPlayback } from '../studio/index.ts'

export type FramingPlayback = Pick<
  StudioPlayback,
  'isPlaying' | 'getCurrentTime' | 'subscribeTime' | 'seek'
>

function createStandingPlayback(): FramingPlayback {
  const time = createLive(0)
  return {
    isPlaying: false,
    getCurrentTime: time.get,
    subscribeTime: time.subscribe,
    seek: time.set,
  }
}

/** The scenes can be stepped through while there is no player. */
export function useFramingPlayback(playback: StudioPlayback | null | undefined): FramingPlayback {
  // Handed over as an initializer, so one clock keeps its time across renders.
  const [standing] = useState(createStandingPlayback)
  return playback ?? standing
}
