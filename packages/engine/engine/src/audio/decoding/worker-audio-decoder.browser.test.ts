/*
 * Runs the page's side against a real worker in a browser, on packets of a ramp whose samples can
 * be computed. It covers the order of sound and flush, the reasons given to waiting flushes, and
 * the replacement of a worker that broke.
 */
import { expect, test, vi } from 'vitest'

import { createRampSound } from '../testing/ramp-sound.ts'
import { createWorkerAudioDecoder, getAudioDecoderWorker } from './worker-audio-decoder.ts'

const { source, sampleAt } = createRampSound({ id: 'ramp', seconds: 1, side: 1 })

/**
 * Times are the packet's index in milliseconds, not its place in the sound.
 */
const packets = async (count: number): Promise<EncodedAudioChunk[]> => {
  const { chunks } = await source.readSamples(0, count)
  return chunks!.map(
    ({ data, sample }) =>
      new EncodedAudioChunk({ type: 'key', timestamp: sample.index * 1000, data }),
  )
}

const open = () => {
  const heard: AudioData[] = []
  const failures: string[] = []
  const decoder = createWorkerAudioDecoder({
    output: (audio) => heard.push(audio),
    error: ({ name, message }) => failures.push(`${name}: ${message}`),
  })
  return { decoder, heard, failures }
}

test('all sound is there when a flush completes, and the queue is empty', async () => {
  const { decoder, heard } = open()
  const [first, ...others] = await packets(8)
  expect(() => decoder.decode(first!)).toThrow('Audio decoder is unconfigured')
  await expect(decoder.flush()).rejects.toThrow('Audio decoder is unconfigured')
  decoder.configure(source.decoderConfig)
  for (const packet of [first!, ...others]) decoder.decode(packet)
  // Replies arrive as messages, and the test has not yielded since the first packet, so none can
  // be counted as consumed yet.
  expect(decoder.decodeQueueSize).toBe(8)
  await decoder.flush()
  expect([heard.length, decoder.decodeQueueSize]).toEqual([8, 0])
  const samples = new Float32Array(1024)
  heard[2]!.copyTo(samples, { planeIndex: 1 })
  // At 1024 frames a packet, sample 10 of the third is frame 2058 of the ramp.
  expect(samples[10]).toBeCloseTo(sampleAt(2 * 1024 + 10), 6)
  for (const audio of heard) audio.close()
  decoder.close()
  expect(() => decoder.configure(source.decoderConfig)).toThrow('Audio decoder is closed')
})

test('whoever waits for a decoder that ends is told why', async () => {
  const closing = open()
  closing.decoder.configure(source.decoderConfig)
  const flush = closing.decoder.flush()
  closing.decoder.close()
  await expect(flush).rejects.toMatchObject({ name: 'AbortError', message: 'Audio decoder closed' })
  // Closing on purpose rejects the flush but is no failure for the error callback.
  expect(closing.failures).toEqual([])

  const failing = open()
  failing.decoder.configure({ ...source.decoderConfig, codec: 'none' })
  await expect(failing.decoder.flush()).rejects.toThrow()
  // The configuration and the flush may both fail in the worker; the first error removes the
  // client, so the second reaches nobody.
  expect([failing.decoder.state, failing.failures.length]).toEqual(['closed', 1])
})

test('a worker that breaks takes its decoders along, and the next one gets another', async () => {
  const lost = open()
  lost.decoder.configure(source.decoderConfig)
  // Listeners run within `dispatchEvent`, so the failure can be checked at once.
  getAudioDecoderWorker().dispatchEvent(new ErrorEvent('error', { message: 'out of memory' }))
  expect(lost.failures).toEqual(['EncodingError: out of memory'])
  const next = open()
  next.decoder.configure(source.decoderConfig)
  for (const packet of await packets(2)) next.decoder.decode(packet)
  // The time allows for loading the worker's code again; sound arrives without a flush.
  await vi.waitUntil(() => next.heard.length === 2, 15_000)
  for (const audio of next.heard) audio.close()
  next.decoder.close()
})
