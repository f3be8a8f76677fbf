/*
 * Checks the order in which `readingPixels` passes on what a decoder gives out while one frame's
 * pixels are still being read. A stub decoder hands its events back to the test, which then pushes
 * two frames through them and decides when the reading ends. What reaches the outer events, and
 * which frames get closed, lands in one list, so a single comparison covers both content and
 * order.
 */
import { expect, test } from 'vitest'

import type { DecoderEvents } from './decoder-handle.ts'
import { readingPixels } from './reading-pixels.ts'

/** Frame 1 is wanted and takes until `finishReading`; frame 2 is not wanted. */
const withTwoFramesOut = () => {
  const heard: string[] = []
  const reading = Promise.withResolvers<void>()
  let platform!: DecoderEvents
  const decoder = readingPixels(
    (events) => {
      platform = events
      const idle = { submit: () => undefined, flush: async () => undefined, close: () => undefined }
      return { ...idle, decoders: 1, decodeQueueSize: 0, state: 'configured' }
    },
    {
      isWanted: (timestamp) => timestamp === 1,
      output: ({ timestamp }) => heard.push(`frame ${timestamp}`),
      error: ({ message }) => heard.push(message),
      dequeue: () => heard.push('room'),
    },
  )
  for (const timestamp of [1, 2]) {
    platform.output({
      timestamp,
      readPixels: () => reading.promise,
      copy: () => [],
      close: () => heard.push(`closed ${timestamp}`),
    })
  }
  return { decoder, platform, heard, finishReading: reading.resolve }
}

test('nothing overtakes a frame that is being read', async () => {
  const { decoder, platform, heard, finishReading } = withTwoFramesOut()
  platform.error(new Error('damaged'))
  const flushed = decoder.flush().then(() => heard.push('flushed'))
  // A full turn of the event loop lets pending promise callbacks run, so an error or flush that
  // did not wait would show up in `heard` by now.
  await new Promise(setImmediate)
  // The stub's own queue is 0, so the 2 is the two frames held back.
  expect([heard, decoder.decodeQueueSize]).toEqual([[], 2])
  finishReading()
  await flushed
  expect(heard).toEqual(['frame 1', 'frame 2', 'room', 'damaged', 'flushed'])
})

test('closing gives back the frames that wait', async () => {
  const { decoder, heard, finishReading } = withTwoFramesOut()
  decoder.close()
  finishReading()
  await decoder.flush()
  // The resumed hand-over sees that it was closed and returns, so neither a frame nor 'room' is
  // heard.
  expect(heard).toEqual(['closed 1', 'closed 2'])
})
