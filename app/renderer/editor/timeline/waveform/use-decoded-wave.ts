import type { AudioSampleSource } from '@kavrix/engine'
import { useEffect, useState } from 'react'

import { decodedAudioPeaks } from './decoded-peaks.ts'
import type { Wave } from './peaks.ts'
import { createSharedLoads } from './shared-loads.ts'

const decodedWaves = createSharedLoads<Wave>(64)

/** The waveform of an opened sound. A sound that cannot be read has none; playback reports why. */
export function useDecodedWave(source: AudioSampleSource | undefined): Wave | undefined {
  const [, showLoaded] = useState<Wave>()
  useEffect(() => {
    if (!source) return
    const { result, release } = decodedWaves.take(source.version, (signal) =>
      decodedAudioPeaks(source, signal),
    )
    result.then(showLoaded, () => {})
    return release
  }, [source])
  return source && decodedWaves.peek(source.version)
}
