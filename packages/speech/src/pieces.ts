import { SAMPLE_RATE } from './sound.ts'
import { FRAME_SAMPLES } from './voice-activity.ts'

/** A piece of talk, in samples. */
export type Piece = { from: number; to: number }

/** Frames in which a voice is heard; the last one belongs to it. */
type Run = { first: number; last: number }

const FRAMES_PER_SECOND = SAMPLE_RATE / FRAME_SAMPLES
const VOICE = 0.5
/** A sentence is understood better among others, up to this length. */
const LONGEST_FRAMES = 16 * FRAMES_PER_SECOND
const SHORTEST_FRAMES = 2 * FRAMES_PER_SECOND
/** After such a pause nothing belongs together. */
const LONG_PAUSE_FRAMES = 1.2 * FRAMES_PER_SECOND
/** A click or a cough is no word, though the model would make one of it. */
const SHORTEST_WORD_FRAMES = 0.1 * FRAMES_PER_SECOND
const MARGIN_SAMPLES = 0.15 * SAMPLE_RATE

/** Where somebody talks, cut at the longest pauses: that is where most sentences end. */
export function piecesOf(voice: Float32Array, length: number): Piece[] {
  const runs = runsOf(voice)
  const pieces = runs.length === 0 ? [] : cut(runs)
  return pieces
    .filter(({ first, last }) => last - first >= SHORTEST_WORD_FRAMES)
    .map(({ first, last }) => ({
      from: Math.max(0, first * FRAME_SAMPLES - MARGIN_SAMPLES),
      to: Math.min(length, (last + 1) * FRAME_SAMPLES + MARGIN_SAMPLES),
    }))
}

/** Parted where the voice is weakest around the middle; a short piece has no halves. */
export function halvesOf(voice: Float32Array, { from, to }: Piece): Piece[] {
  const [first, last] = [Math.floor(from / FRAME_SAMPLES), Math.floor(to / FRAME_SAMPLES)]
  if (last - first < 2 * SHORTEST_FRAMES) return []
  let weakest = Math.floor((first + last) / 2)
  const margin = Math.floor((last - first) / 4)
  for (let frame = first + margin; frame < last - margin; frame++) {
    if (voice[frame]! < voice[weakest]!) weakest = frame
  }
  const seam = weakest * FRAME_SAMPLES
  return [
    { from, to: seam },
    { from: seam, to },
  ]
}

function runsOf(voice: Float32Array): Run[] {
  const runs: Run[] = []
  for (const [frame, likelihood] of voice.entries()) {
    if (likelihood < VOICE) continue
    const run = runs.at(-1)
    if (run?.last === frame - 1) run.last = frame
    else runs.push({ first: frame, last: frame })
  }
  return runs.flatMap((run) => breathe(voice, run))
}

/** Parts talk without any pause, as in a room that echoes, where the voice is weakest. */
function breathe(voice: Float32Array, { first, last }: Run): Run[] {
  if (last - first < LONGEST_FRAMES) return [{ first, last }]
  let weakest = first + LONGEST_FRAMES
  for (let frame = weakest; frame > first + LONGEST_FRAMES / 2; frame--) {
    if (voice[frame]! < voice[weakest]!) weakest = frame
  }
  return [{ first, last: weakest - 1 }, ...breathe(voice, { first: weakest, last })]
}

function cut(runs: Run[]): Run[] {
  const [{ first }, { last }] = [runs[0]!, runs.at(-1)!]
  let longest = { at: 0, frames: 0 }
  for (let at = 1; at < runs.length; at++) {
    const [end, start] = [runs[at - 1]!.last, runs[at]!.first]
    const frames = start - end
    const leavesEnough = Math.min(end - first, last - start) >= SHORTEST_FRAMES
    const canCut = leavesEnough || frames >= LONG_PAUSE_FRAMES
    if (canCut && frames > longest.frames) longest = { at, frames }
  }
  const isWhole = last - first <= LONGEST_FRAMES && longest.frames < LONG_PAUSE_FRAMES
  if (isWhole || longest.at === 0) return [{ first, last }]
  return [...cut(runs.slice(0, longest.at)), ...cut(runs.slice(longest.at))]
}
