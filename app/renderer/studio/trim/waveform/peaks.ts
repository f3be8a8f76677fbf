/*
 * Produces the loudness values that the waveform draws and keeps them in memory. `loadPeaks`
 * either fetches a finished list or decodes the media itself, depending on the source's kind, and
 * both ways shrink their data with `reducedPeaksOf`. Once it has resolved, `cachedPeaksOf` gives
 * the same array without waiting.
 */
import { z } from 'zod'

const PEAKS_PER_SECOND = 20
const FEWEST_PEAKS = 400
const ANALYSIS_LIMIT_BYTES = 300 * 1024 * 1024

/** Loudness needs no more; at the device's rate ten minutes would take 230 MB. */
const ANALYSIS_SAMPLE_RATE = 16_000

const peaksDocumentSchema = z.object({ peaks: z.array(z.number()) })

export type PeaksSource = { kind: 'precomputed' | 'local'; url: string; count: number }

const peaksCache = new Map<string, Float32Array>()

/**
 * The count is part of the key, since the same media reduced to another number of peaks is another
 * result.
 */
const keyOf = ({ kind, url, count }: PeaksSource) => `${kind}:${url}:${count}`

/**
 * Ten seconds would give 200 peaks and are raised to 400; a minute gives 1200.
 */
export const peakCountOf = (mediaDuration: number) =>
  Math.max(FEWEST_PEAKS, Math.ceil(mediaDuration * PEAKS_PER_SECOND))

/** The loudest value of each of `count` equal slices. */
export function reducedPeaksOf(values: ArrayLike<number>, count: number): Float32Array {
  const peaks = new Float32Array(count)
  for (let index = 0; index < values.length; index++) {
    // With ten values and four slices, indices 0 to 2 go to slice 0, and 3 and 4 to slice 1. The
    // result stays below `count`, as `index` stays below the length.
    const slice = Math.floor((index * count) / values.length)
    peaks[slice] = Math.max(peaks[slice]!, Math.abs(values[index]!))
  }
  return peaks
}

async function loadPrecomputedPeaks({ url, count }: PeaksSource, signal: AbortSignal) {
  const answer = await fetch(url, { signal })
  if (!answer.ok) throw new Error(`HTTP ${answer.status}`)
  const { peaks } = peaksDocumentSchema.parse(await answer.json())
  // More slices than values would leave zeros as gaps between the peaks.
  return reducedPeaksOf(peaks, Math.min(count, peaks.length))
}

async function fetchMediaForAnalysis({ url, count }: PeaksSource, signal: AbortSignal) {
  const answer = await fetch(url, { signal })
  const size = Number(answer.headers.get('content-length'))
  if (size > ANALYSIS_LIMIT_BYTES) {
    await answer.body?.cancel()
    throw new Error(`Media of ${size} bytes is too large to analyse in the browser`)
  }
  // With little room on the disk, the browser refuses a film as a blob.
  const bytes = await answer.arrayBuffer()
  // Decoding takes no signal, so this is the last point where an abort saves that work.
  signal.throwIfAborted()
  // The context never renders, so a length of one frame will do; it is there to set the rate that
  // decoding resamples to.
  const sound = await new OfflineAudioContext(1, 1, ANALYSIS_SAMPLE_RATE).decodeAudioData(bytes)
  const channels = Array.from({ length: sound.numberOfChannels }, (_, channel) =>
    reducedPeaksOf(sound.getChannelData(channel), count),
  )
  const peaks = channels.reduce((all, one) => all.map((peak, at) => Math.max(peak, one[at]!)))
  // Starting just above zero keeps silent media from dividing by zero: its peaks stay 0.
  const loudest = peaks.reduce((most, peak) => Math.max(most, peak), Number.EPSILON)
  return peaks.map((peak) => peak / loudest)
}

export const cachedPeaksOf = (source: PeaksSource) => peaksCache.get(keyOf(source))

export async function loadPeaks(source: PeaksSource, signal: AbortSignal): Promise<Float32Array> {
  const load = source.kind === 'local' ? fetchMediaForAnalysis : loadPrecomputedPeaks
  const peaks = cachedPeaksOf(source) ?? (await load(source, signal))
  peaksCache.set(keyOf(source), peaks)
  return peaks
}
