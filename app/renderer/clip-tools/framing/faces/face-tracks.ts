/*
 * Links the faces of successive frames into tracks that end at each cut, then reads the movement
 * within a track, or between two tracks paired by time, as evidence of what was filmed. Distances
 * are measured in sizes of the face, so near and distant heads meet the same limits. Frames and
 * cuts must be in ascending order, because the shot counter only moves forward.
 */
import { boxCentre } from '../../layouts/geometry/index.ts'
import { type FaceBox, type FaceFrame, nearBox, offsetBetween } from './face-boxes.ts'
import { greatestOf, residualSpreadOf, spreadOf } from './statistics.ts'

export type Look = { time: number; face: FaceBox }

/** One face through one shot. */
export type FaceTrack = { shot: number; looks: Look[] }

export const MIN_TRACK_LOOKS = 4
const MIN_SHARED_LOOKS = 3
/** In sizes of the face: movement below this is the detector's own noise. */
const JITTER = 0.02

export function tracksByShot(frames: readonly FaceFrame[], cuts: readonly number[]): FaceTrack[] {
  const tracks: FaceTrack[] = []
  let shot = 0
  let open: FaceTrack[] = []
  for (const { time, faces } of frames) {
    // Several cuts may fall between two frames, hence a loop. A frame exactly at a cut belongs to
    // the new shot.
    while (time >= (cuts[shot] ?? Infinity)) {
      shot++
      open = []
    }
    for (const face of faces) {
      let track = open.find(({ looks }) => nearBox(looks.at(-1)!.face, face))
      if (!track) {
        track = { shot, looks: [] }
        open.push(track)
        tracks.push(track)
      }
      track.looks.push({ time, face })
    }
  }
  return tracks
}

/** A picture holds its place, or glides evenly under a pan; a living head sways. */
export function isStillTrack(looks: readonly Look[]): boolean {
  if (looks.length < MIN_TRACK_LOOKS) return false
  const { width, height } = looks[0]!.face
  const times = looks.map(({ time }) => time)
  const swayOf = (axis: 'x' | 'y') =>
    residualSpreadOf(
      times,
      looks.map(({ face }) => boxCentre(face)[axis]),
    )
  return Math.max(swayOf('x') / width, swayOf('y') / height) < JITTER
}

export function isSteadySize(looks: readonly Look[]): boolean {
  const tallest = greatestOf(looks.map(({ face }) => face.height))
  return looks.every(({ face }) => tallest / face.height < 1.15)
}

type Pair = [own: FaceBox, other: FaceBox]

function pairsOf(own: readonly Look[], other: readonly Look[]): Pair[] {
  // Two faces of one frame can join the same track, so a time may occur twice. Reversing makes the
  // earliest look at a time the last one written, and so the one kept.
  const firstAt = new Map(other.toReversed().map(({ time, face }) => [time, face]))
  return own.flatMap(({ time, face }): Pair[] => {
    const partner = firstAt.get(time)
    return partner ? [[face, partner]] : []
  })
}

function offsetSpreadOf(pairs: readonly Pair[]): number {
  const offsets = pairs.map((pair) => offsetBetween(...pair))
  return Math.max(spreadOf(offsets.map(({ x }) => x)), spreadOf(offsets.map(({ y }) => y)))
}

/** The other face rides along at a fixed offset and size, as two faces on a poster do. */
export function movesWithFace(own: readonly Look[], other: readonly Look[]): boolean {
  const pairs = pairsOf(own, other)
  if (pairs.length < MIN_SHARED_LOOKS) return false
  const [first] = pairs[0]!
  // Two faces that both stand still keep their offset too, so a shared movement only counts once
  // the own face has moved or grown by more than 0.15 of its first size.
  const hasMoved = pairs.some(([face]) => {
    const { x, y } = offsetBetween(first, face)
    return Math.max(Math.abs(x), Math.abs(y), Math.abs(face.height / first.height - 1)) > 0.15
  })
  const sizeSpread = spreadOf(pairs.map(([face, partner]) => partner.height / face.height))
  return hasMoved && Math.max(offsetSpreadOf(pairs), sizeSpread) < JITTER
}

/**
 * Not the opposite of movesWithFace: a spread from 0.02 up to 0.05 satisfies neither. Sizes must
 * be steady because offsets are measured in them and would change with a growing face.
 */
export function movesApart(own: readonly Look[], other: readonly Look[]): boolean {
  const pairs = pairsOf(own, other)
  return (
    pairs.length >= MIN_SHARED_LOOKS &&
    isSteadySize(own) &&
    isSteadySize(other) &&
    offsetSpreadOf(pairs) >= 0.05
  )
}
