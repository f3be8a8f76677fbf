import { expect, test } from 'vitest'

import { SAMPLE_RATE } from './sound.ts'
import { stretchesOf } from './stretches.ts'

const SECONDS = 150
const QUIET_SECONDS = [47, 100]

/** Every sample differs a little from its neighbours, so that none can be lost or doubled unseen. */
const SOUND = Float32Array.from({ length: SECONDS * SAMPLE_RATE + 7 }, (_, index) => {
  const isQuiet = QUIET_SECONDS.includes(Math.floor(index / SAMPLE_RATE))
  return ((index % 1_009) + 1) * (isQuiet ? 1e-6 : 1e-3)
})

test.for([777, 100_000, SOUND.length])(
  'a long sound that arrives %i samples at a time is cut where it is quiet',
  async (pieceSamples) => {
    async function* arriving(): AsyncGenerator<Float32Array> {
      for (let from = 0; from < SOUND.length; from += pieceSamples) {
        yield SOUND.subarray(from, from + pieceSamples)
      }
    }
    const stretches = await Array.fromAsync(stretchesOf(arriving()))

    const starts = stretches.map(({ startMs }) => Math.floor(startMs / 1_000))
    expect(starts).toEqual([0, ...QUIET_SECONDS])
    let at = 0
    for (const { startMs, samples } of stretches) {
      expect(startMs).toBeCloseTo((at / SAMPLE_RATE) * 1_000)
      at += samples.length
    }
    const bytes = Buffer.concat(stretches.map(({ samples }) => Buffer.from(samples.buffer)))
    expect(bytes.equals(Buffer.from(SOUND.buffer))).toBe(true)
  },
)
