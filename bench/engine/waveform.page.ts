/*
 * Compares the peaks computed for a long file's waveform with a full mix of the same sound, in
 * time, and with a twelfth of the file, in memory. If memory does not depend on length, the second
 * ratio stays near one.
 */
import { decodedAudioPeaks } from '../../app/renderer/editor/timeline/waveform/decoded-peaks.ts'
import { audioSourceOf } from '../../packages/engine/engine/src/index.ts'
import { ratioLine, secondsOf } from './comparing.page.ts'
import { openVideo } from './decoding.page.ts'
import type { Plan } from './plan.page.ts'
import { mix } from './sound.page.ts'

const SHORT_SHARE = 1 / 12

/** What is still held after a collection, looked at once a second. */
const peakMebibytesOf = async (work: () => Promise<unknown>): Promise<number> => {
  let peak = 0
  const look = () => {
    ;(globalThis as unknown as { gc: () => void }).gc()
    const { memory } = performance as unknown as { memory: { usedJSHeapSize: number } }
    // The heap is read right after the collection, so the peak is one of live data and not of
    // garbage.
    peak = Math.max(peak, memory.usedJSHeapSize)
  }
  const timer = setInterval(look, 1000)
  await work()
  clearInterval(timer)
  // A last look covers work that ended before the timer first fired, which would otherwise report
  // 0.
  look()
  return peak / 1_048_576
}

/** The timeline's waveform of a long file. */
export const measureWaveform = async ({ urls }: Plan): Promise<string[]> => {
  const { signal } = new AbortController()
  const open = async () => audioSourceOf(await openVideo(urls.mp4))!
  const source = await open()
  // Only the duration is cut, so both runs read the same file from its start: an hour becomes five
  // minutes.
  const start = { ...source, durationTicks: Math.round(source.durationTicks * SHORT_SHARE) }
  const shortPeak = await peakMebibytesOf(() => decodedAudioPeaks(start, signal))
  let seconds = 0
  const peak = await peakMebibytesOf(async () => {
    seconds = await secondsOf(() => decodedAudioPeaks(source, signal))
  })
  // The mix gets a newly opened source, not the one the waveform has already read from.
  const mixed = await open()
  const mixSeconds = await secondsOf(() => mix(mixed, 1, mixed.durationTicks))
  return [
    ratioLine('the waveform of a long file against its mix', seconds, mixSeconds),
    `its peak memory against that of a twelfth: ${(peak / shortPeak).toFixed(2)} (${peak.toFixed(0)} MiB against ${shortPeak.toFixed(0)} MiB)`,
  ]
}
