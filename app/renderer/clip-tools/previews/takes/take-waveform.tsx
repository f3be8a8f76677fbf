/*
 * Reads a take's sound into a fixed number of peaks and draws them as bars; the hook loads and the
 * component only draws.
 */
import { useQuery } from '@tanstack/react-query'

import { audioPeaks } from '../../../editor/timeline/waveform/index.ts'

const BAR_COUNT = 48
const LOWEST_BAR = 0.08
/** Enough to see speech by. */
const SAMPLE_RATE = 8000

/** Empty without a take, and for one that cannot be read. */
export function useTakeWaveform(url: string | null, cacheKey: string): number[] {
  // The key leaves out the URL, and a result never goes stale, so a new recording needs a new
  // `cacheKey`.
  const { data } = useQuery({
    queryKey: ['take-waveform', cacheKey],
    queryFn: async ({ signal }) => {
      const bytes = await (await fetch(url!, { signal })).arrayBuffer()
      // The context serves only to decode: its length of 1 does not matter, but decoding resamples
      // the sound to its rate.
      const sound = await new OfflineAudioContext(1, 1, SAMPLE_RATE).decodeAudioData(bytes)
      return audioPeaks(sound.getChannelData(0), BAR_COUNT)
    },
    enabled: url !== null,
    staleTime: Infinity,
    retry: false,
  })
  // A disabled query can still return data cached under its key, hence the second check of the
  // URL.
  return url !== null && data ? data : []
}

export function TakeWaveform({ peaks }: { peaks: readonly number[] }) {
  return (
    <div aria-hidden className="flex h-10 items-center gap-0.5">
      {peaks.map((peak, index) => (
        <span
          key={index}
          className="flex-1 rounded-full bg-main"
          style={{ height: `${Math.max(LOWEST_BAR, peak) * 100}%` }}
        />
      ))}
    </div>
  )
}
