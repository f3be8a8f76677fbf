import { SAMPLE_RATE } from './sound.ts'
import { FRAME_SAMPLES } from './voice-activity.ts'

/** A piece of talk without a pause, in samples. */
export type Piece = { from: number; to: number }

const FRAMES_PER_SECOND = SAMPLE_RATE / FRAME_SAMPLES
const VOICE = 0.5
const PAUSE_FRAMES = Math.round(0.3 * FRAMES_PER_SECOND)
const MARGIN_SAMPLES = 0.15 * SAMPLE_RATE
const LONGEST_FRAMES = Math.round(12 * FRAMES_PER_SECOND)

/** Where somebody talks, cut at the pauses. */
export function piecesOf(voice: Float32Array, length: number): Piece[] {
  const runs: { first: number; last: number }[] = []
  for (const [frame, likelihood] of voice.entries()) {
    if (likelihood < VOICE) continue
    const run = runs.at(-1)
    const goesOn = run && frame - run.last <= PAUSE_FRAMES && frame - run.first < LONGEST_FRAMES
    if (goesOn) run.last = frame
    else runs.push({ first: frame, last: frame })
  }
  return runs.map(({ first, last }) => ({
    from: Math.max(0, first * FRAME_SAMPLES - MARGIN_SAMPLES),
    to: Math.min(length, (last + 1) * FRAME_SAMPLES + MARGIN_SAMPLES),
  }))
}
