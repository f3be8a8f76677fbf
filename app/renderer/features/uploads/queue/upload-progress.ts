import type { UploadProgress } from '../../../foundation/api/index.ts'
import type { UploadState } from './upload-item.ts'

const PUBLICATION_INTERVAL_MS = 100
const SPEED_WINDOW_MS = 5000

type Publish = (state: UploadState) => void

/** A transfer that stands at a byte and has no speed yet. */
export const restingTransferOf = (sentBytes: number, totalBytes: number): UploadState => ({
  status: 'uploading',
  progress: totalBytes === 0 ? 0 : sentBytes / totalBytes,
  sentBytes,
  bytesPerSecond: 0,
  isReconnecting: false,
})

/** Takes the bytes sent so far and answers the bytes per second of the last few seconds. */
function createSpeedMeter(): (time: number, sentBytes: number) => number {
  const samples: { time: number; sentBytes: number }[] = []
  return (time, sentBytes) => {
    samples.push({ time, sentBytes })
    while (samples.length > 2 && samples[1]!.time < time - SPEED_WINDOW_MS) samples.shift()
    const oldest = samples[0]!
    if (time <= oldest.time) return 0
    return (Math.max(0, sentBytes - oldest.sentBytes) * 1000) / (time - oldest.time)
  }
}

export function createTransferReporter(publish: Publish, now = () => performance.now()) {
  let speedAt = createSpeedMeter()
  let last = { time: -Infinity, acknowledgedBytes: -1, isReconnecting: false }
  return ({ acknowledgedBytes, sentBytes, totalBytes, isReconnecting }: UploadProgress): void => {
    const time = now()
    // The time without a connection says nothing about the speed after it.
    if (last.isReconnecting) speedAt = createSpeedMeter()
    const bytesPerSecond = speedAt(time, sentBytes)
    const isNews =
      acknowledgedBytes !== last.acknowledgedBytes || isReconnecting !== last.isReconnecting
    if (!isNews && time - last.time < PUBLICATION_INTERVAL_MS) return
    last = { time, acknowledgedBytes, isReconnecting }
    const progress = totalBytes === 0 ? 1 : sentBytes / totalBytes
    publish({ status: 'uploading', progress, sentBytes, bytesPerSecond, isReconnecting })
  }
}

/** The hasher reports a thousand times per GiB, far more than a screen should draw. */
export function createHashingReporter(publish: Publish) {
  let publishedAt = performance.now()
  return (progress: number): void => {
    if (performance.now() - publishedAt < PUBLICATION_INTERVAL_MS) return
    publishedAt = performance.now()
    publish({ status: 'hashing', progress })
  }
}
