export const SAMPLE_RATE = 32_000

/** The samples of one note, its dying away included. */
export type Instrument = (hertz: number, seconds: number) => Float32Array

type Timbre = {
  /** The strength of each harmonic. */
  harmonics: number[]
  /** In seconds. */
  attack: number
  release: number
  /** Per second; higher harmonics fade faster. */
  decay: number
}

function toneOf({ harmonics, attack, release, decay }: Timbre): Instrument {
  return (hertz, seconds) => {
    const samples = new Float32Array(Math.ceil((seconds + release) * SAMPLE_RATE))
    for (const [index, strength] of harmonics.entries()) {
      const step = (2 * Math.PI * hertz * (index + 1)) / SAMPLE_RATE
      if (strength === 0 || step >= Math.PI) continue
      const fading = Math.exp((-decay * (1 + index * 0.6)) / SAMPLE_RATE)
      for (let at = 0, level = strength; at < samples.length; at++, level *= fading) {
        samples[at]! += level * Math.sin(step * at)
      }
    }
    return samples.map((sample, at) => {
      const time = at / SAMPLE_RATE
      return sample * Math.min(1, time / attack) * Math.min(1, (seconds + release - time) / release)
    })
  }
}

export const INSTRUMENTS = {
  piano: toneOf({ harmonics: [1, 0.45, 0.2, 0.12, 0.05], attack: 0.004, release: 0.3, decay: 1.6 }),
  pluck: toneOf({ harmonics: [1, 0.6, 0.4, 0.25, 0.15], attack: 0.003, release: 0.1, decay: 5 }),
  bell: toneOf({ harmonics: [1, 0, 0.1, 0.3], attack: 0.002, release: 0.8, decay: 2.4 }),
  strings: toneOf({
    harmonics: [0.6, 0.3, 0.2, 0.12, 0.08],
    attack: 0.25,
    release: 0.4,
    decay: 0.1,
  }),
  brass: toneOf({
    harmonics: [0.6, 0.5, 0.35, 0.22, 0.14, 0.08],
    attack: 0.03,
    release: 0.1,
    decay: 0.5,
  }),
  chip: toneOf({
    harmonics: [0.8, 0, 0.27, 0, 0.16, 0, 0.11],
    attack: 0.003,
    release: 0.03,
    decay: 1,
  }),
  bass: toneOf({ harmonics: [1, 0.5, 0.18], attack: 0.006, release: 0.05, decay: 1.2 }),
}

function hitOf(seconds: number, sampleAt: (time: number, noise: number) => number): Float32Array {
  let seed = 1
  let before = 0
  return Float32Array.from({ length: seconds * SAMPLE_RATE }, (_, at) => {
    seed = (seed * 16_807) % 2_147_483_647
    const white = seed / 2_147_483_647
    // The difference of two values keeps the hiss and loses the rumble.
    const noise = white - before
    before = white
    return sampleAt(at / SAMPLE_RATE, noise)
  })
}

export const DRUMS = {
  kick: () =>
    hitOf(
      0.4,
      (t) => Math.sin(2 * Math.PI * (48 * t + 3 * (1 - Math.exp(-35 * t)))) * Math.exp(-12 * t),
    ),
  snare: () =>
    hitOf(
      0.25,
      (t, noise) => (0.45 * noise + 0.3 * Math.sin(2 * Math.PI * 185 * t)) * Math.exp(-22 * t),
    ),
  hat: () => hitOf(0.1, (t, noise) => 0.14 * noise * Math.exp(-65 * t)),
}
