import FFT from 'fft.js'

import { SAMPLE_RATE } from '../sound.ts'

/** How the voice of a word sounds, summed over the moments in which it sounds. */
export type VoicePrint = {
  moments: number
  /** The shape of its spectrum, without its loudness: sums, and sums of squares. */
  timbre: number[]
  squares: number[]
  /** The logarithm of its pitch in the middle one of these moments. */
  pitch: number
}

const FRAME = 512
const HOP = 512
const SIZE = 1_024
export const TIMBRES = 19
const BANDS = 26
const [LOWEST_HZ, HIGHEST_HZ] = [80, 7_600]
/** Voices of adults and children */
const [DEEPEST_HZ, BRIGHTEST_HZ] = [65, 420]
/** How much a voice has to repeat itself within a frame. */
const LEAST_PERIODICITY = 0.45
const SILENCE = 1e-6

const fft = new FFT(SIZE)

const hann = Float64Array.from(
  { length: FRAME },
  (_, at) => 0.5 - 0.5 * Math.cos((2 * Math.PI * at) / (FRAME - 1)),
)

const melOf = (hz: number): number => 1_127 * Math.log(1 + hz / 700)
const hzOf = (mel: number): number => 700 * (Math.exp(mel / 1_127) - 1)

/** Overlapping bands that get wider as the ear hears them. */
const bands = Array.from({ length: BANDS }, (_, band) => {
  const edgeAt = (edge: number): number => {
    const [low, high] = [melOf(LOWEST_HZ), melOf(HIGHEST_HZ)]
    return (hzOf(low + ((high - low) * edge) / (BANDS + 1)) * SIZE) / SAMPLE_RATE
  }
  const [from, middle, to] = [edgeAt(band), edgeAt(band + 1), edgeAt(band + 2)]
  const first = Math.ceil(from)
  return {
    first,
    weights: Array.from({ length: Math.max(1, Math.floor(to) - first + 1) }, (_unused, at) => {
      const bin = first + at
      const weight = bin <= middle ? (bin - from) / (middle - from) : (to - bin) / (to - middle)
      return Math.max(0, weight)
    }),
  }
})

const cosines = Array.from({ length: TIMBRES }, (_, at) =>
  Array.from({ length: BANDS }, (_unused, band) =>
    Math.cos((Math.PI * (at + 1) * (band + 0.5)) / BANDS),
  ),
)

function timbreOf(power: Float64Array): number[] {
  const loudness = bands.map(({ first, weights }) => {
    let sum = 0
    for (const [at, weight] of weights.entries()) sum += weight * power[first + at]!
    return Math.log(sum + SILENCE)
  })
  return cosines.map((cosine) =>
    cosine.reduce((sum, value, band) => sum + value * loudness[band]!, 0),
  )
}

const folded = new Float64Array(SIZE)
const repeated = fft.createComplexArray()

/** The pitch of a frame, if it has any: how soon its sound repeats itself. */
function pitchOf(power: Float64Array): number | undefined {
  // A spectrum of real numbers that is the same from both ends, so its sound is real, too.
  for (let bin = 0; bin <= SIZE / 2; bin++) folded[bin] = power[bin]!
  for (let bin = 1; bin < SIZE / 2; bin++) folded[SIZE - bin] = power[bin]!
  fft.realTransform(repeated, folded)
  const [shortest, longest] = [
    Math.floor(SAMPLE_RATE / BRIGHTEST_HZ),
    Math.ceil(SAMPLE_RATE / DEEPEST_HZ),
  ]
  let [best, period] = [0, 0]
  for (let lag = shortest; lag <= longest; lag++) {
    // Longer lags compare less of the frame.
    const likeness = repeated[2 * lag]! / repeated[0]! / (1 - lag / FRAME)
    if (likeness > best * 1.05) [best, period] = [likeness, lag]
  }
  return best >= LEAST_PERIODICITY ? Math.log(SAMPLE_RATE / period) : undefined
}

export const middleOf = (values: number[]): number =>
  values.toSorted((left, right) => left - right)[Math.floor(values.length / 2)] ?? 0

export function voicePrintOf(samples: Float32Array): VoicePrint {
  const timbre = Array.from({ length: TIMBRES }, () => 0)
  const squares = [...timbre]
  const pitches: number[] = []
  const frame = new Float64Array(SIZE)
  const spectrum = fft.createComplexArray()
  const power = new Float64Array(SIZE / 2 + 1)
  for (let start = 0; start + FRAME <= samples.length; start += HOP) {
    for (let at = 0; at < FRAME; at++) frame[at] = samples[start + at]! * hann[at]!
    fft.realTransform(spectrum, frame)
    for (let bin = 0; bin <= SIZE / 2; bin++)
      power[bin] = spectrum[2 * bin]! ** 2 + spectrum[2 * bin + 1]! ** 2
    const pitch = pitchOf(power)
    if (pitch === undefined) continue
    pitches.push(pitch)
    for (const [at, value] of timbreOf(power).entries()) {
      timbre[at]! += value
      squares[at]! += value * value
    }
  }
  return { moments: pitches.length, timbre, squares, pitch: middleOf(pitches) }
}
