/*
 * Checks with fake time that stopping a recorder first lets a slow encoder write its waiting
 * frames, and gives up on one that never writes. The fake recorder delivers on a timer, so each
 * row sets only its pace and the length of the take.
 */
import { expect, onTestFinished, test, vi } from 'vitest'

import { runRecorder } from './run-recorder.ts'

/**
 * One frame is already larger than the 256 bytes up to which a recording counts as empty.
 */
const FRAME = 'x'.repeat(1000)

/** Holds ten frames for its encoder and, like the real one, forgets them when it is stopped. */
function slowRecorder(msPerFrame: number) {
  const events = new EventTarget()
  const deliver = (text: string) =>
    events.dispatchEvent(Object.assign(new Event('dataavailable'), { data: new Blob([text]) }))
  const recorder = Object.assign(events, {
    state: 'inactive',
    mimeType: 'video/webm',
    waitingFrames: 10,
    start: () => (recorder.state = 'recording'),
    pause: () => (recorder.state = 'paused'),
    requestData: () => deliver(''),
    stop() {
      recorder.state = 'inactive'
      events.dispatchEvent(new Event('stop'))
    },
  })
  setInterval(() => {
    if (recorder.state === 'inactive' || recorder.waitingFrames === 0) return
    // While recording, new frames replace the written ones, so the queue shrinks only once paused.
    if (recorder.state === 'paused') recorder.waitingFrames--
    deliver(FRAME)
  }, msPerFrame)
  return recorder
}

test.each([
  ['keeps up', 30, 1000, 0],
  ['lags behind', 700, 3000, 0],
  ['has written nothing yet', 900, 100, 0],
  ['never writes', 60_000, 1000, 10],
])('stopping waits for an encoder that %s', async (_, msPerFrame, recordedMs, lostFrames) => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const recorder = slowRecorder(msPerFrame)
  const { stop, ended } = runRecorder(recorder as unknown as MediaRecorder)
  await vi.advanceTimersByTimeAsync(recordedMs)
  stop()
  // Outlasts the 12 second limit on closing, plus a last quiet wait of up to 3 seconds.
  await vi.advanceTimersByTimeAsync(20_000)
  expect(recorder).toMatchObject({ state: 'inactive', waitingFrames: lostFrames })
  expect((await ended) === undefined).toBe(lostFrames > 0)
})
