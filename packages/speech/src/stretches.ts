import { SAMPLE_RATE } from './sound.ts'

export type Stretch = { startMs: number; samples: Float32Array<ArrayBuffer> }

const LONGEST_SAMPLES = 60 * SAMPLE_RATE
const SHORTEST_SAMPLES = 40 * SAMPLE_RATE
const WINDOW_SAMPLES = 0.3 * SAMPLE_RATE

/** Cuts sound of any length into stretches, each where it is quietest, for several threads. */
export async function* stretchesOf(sound: AsyncIterable<Float32Array>): AsyncGenerator<Stretch> {
  let gathered = new Float32Array(LONGEST_SAMPLES + SAMPLE_RATE)
  let length = 0
  let startMs = 0
  const take = (samples: number): Stretch => {
    const stretch = { startMs, samples: gathered.slice(0, samples) }
    gathered.copyWithin(0, samples, length)
    length -= samples
    startMs += (samples / SAMPLE_RATE) * 1_000
    return stretch
  }
  for await (const samples of sound) {
    for (let from = 0; from < samples.length; from += SAMPLE_RATE) {
      const part = samples.subarray(from, from + SAMPLE_RATE)
      gathered.set(part, length)
      length += part.length
      if (length >= LONGEST_SAMPLES) yield take(quietestOf(gathered))
    }
  }
  if (length > 0) yield take(length)
}

function quietestOf(samples: Float32Array): number {
  let quietest = { at: LONGEST_SAMPLES, energy: Infinity }
  for (let from = SHORTEST_SAMPLES; from < LONGEST_SAMPLES; from += WINDOW_SAMPLES) {
    let energy = 0
    for (let index = from; index < from + WINDOW_SAMPLES; index++) energy += samples[index]! ** 2
    if (energy <= quietest.energy) quietest = { at: from + WINDOW_SAMPLES / 2, energy }
  }
  return quietest.at
}
