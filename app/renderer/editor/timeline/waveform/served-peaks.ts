/*
 * Fetches ready-made waveforms and shares each one among the components that ask for the same
 * address. The effect takes and releases the load, while rendering reads the value straight from
 * the shared loads.
 */
import { useEffect, useState } from 'react'
import { z } from 'zod'

import type { Wave } from './peaks.ts'
import { createSharedLoads } from './shared-loads.ts'

const PeaksFile = z.object({ peaks: z.array(z.number()), peaksPerSecond: z.number().positive() })
/**
 * With no limit on capacity, a loaded waveform is never pushed out by newer ones.
 */
const servedWaves = createSharedLoads<Wave>(Infinity)

async function loadAudioWaveform(url: string, signal: AbortSignal): Promise<Wave> {
  const answer = await fetch(url, { signal })
  if (!answer.ok) throw new Error(`Media request failed: ${answer.status}`)
  const file = PeaksFile.safeParse(await answer.json())
  if (!file.success) throw new Error(`Invalid audio waveform: ${url}`)
  return file.data
}

/** The waveform that the service keeps beside a stored medium. */
export function useAudioWave(url: string | undefined): Wave | undefined {
  // The state only triggers a render once the load is done; its value is not read.
  const [, showLoaded] = useState<Wave>()
  useEffect(() => {
    if (!url) return
    const { result, release } = servedWaves.take(url, (signal) => loadAudioWaveform(url, signal))
    result.then(showLoaded, (error: unknown) => {
      // An abort follows from letting go of the load, so it is not worth a warning.
      if (error instanceof DOMException && error.name === 'AbortError') return
      console.warn('[native editor media] audio-wave-unavailable', url, error)
    })
    return release
  }, [url])
  // Looked up by the current address, so a changed one never shows the previous waveform.
  return url ? servedWaves.peek(url) : undefined
}
