const TIMESLICE_MS = 250
/** A recorder that never got a frame still writes a header. */
const EMPTY_FILE_BYTES = 256
const REMEMBERED_DELAYS = 4
const SHORTEST_QUIET_MS = 150
const LONGEST_QUIET_MS = 3000
const LONGEST_CLOSING_MS = 12_000

export type RecordedSegment = { blob: Blob; mimeType: string }

export type RunningSegment = {
  /** On a busy computer the first frame takes a while to be written. */
  hasData: () => boolean
  /** Also comes unasked, when the platform's recorder gives up. Nothing when nothing was written. */
  ended: Promise<RecordedSegment | undefined>
  stop: () => void
}

const sleep = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

/** Starts the recorder and collects what it writes. Throws when the platform refuses. */
export function runRecorder(recorder: MediaRecorder): RunningSegment {
  const { promise: ended, resolve } = Promise.withResolvers<RecordedSegment | undefined>()
  const chunks: Blob[] = []
  /** How late the latest slices came, which is about how long the encoder takes for a frame. */
  let delaysMs: number[] = []
  let writtenAt = performance.now()
  let bytes = 0
  let onDelivery = () => {}
  const hasData = () => bytes > EMPTY_FILE_BYTES
  const delayMs = () => performance.now() - writtenAt - TIMESLICE_MS

  recorder.addEventListener('dataavailable', ({ data }) => {
    onDelivery()
    if (data.size === 0) return
    chunks.push(data)
    bytes += data.size
    delaysMs = [...delaysMs, delayMs()].slice(-REMEMBERED_DELAYS)
    writtenAt = performance.now()
  })
  // The last chunk always comes before this event, at which the recorder has forgotten its type.
  recorder.addEventListener('stop', () => {
    const mimeType = chunks[0]?.type || 'video/webm'
    resolve(hasData() ? { blob: new Blob(chunks, { type: mimeType }), mimeType } : undefined)
  })

  async function fetchWritten(): Promise<void> {
    if (recorder.state === 'inactive') return
    const delivered = new Promise<void>((done) => (onDelivery = done))
    recorder.requestData()
    await Promise.race([delivered, ended])
  }

  /**
   * Stopping throws away the frames that still wait for the encoder: on a busy computer the last
   * seconds, or all of a short take. A paused recorder takes no more, but writes those it has.
   */
  async function drain(): Promise<void> {
    const deadline = performance.now() + LONGEST_CLOSING_MS
    let quietMs = SHORTEST_QUIET_MS
    recorder.pause()
    await fetchWritten()
    while (recorder.state === 'paused' && performance.now() < deadline) {
      const before = bytes
      quietMs = Math.min(LONGEST_QUIET_MS, Math.max(quietMs, 3 * Math.max(...delaysMs)))
      await sleep(quietMs)
      await fetchWritten()
      if (bytes === before && hasData()) return
    }
  }

  async function stop(): Promise<void> {
    if (recorder.state !== 'recording') return
    // MP4 is written in long fragments, so its silence says nothing about the encoder.
    if (!recorder.mimeType.includes('mp4')) await drain()
    recorder.stop()
  }

  recorder.start(TIMESLICE_MS)
  return { hasData, ended, stop: () => void stop() }
}
