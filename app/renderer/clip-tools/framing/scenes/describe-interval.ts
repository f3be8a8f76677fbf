import { boxCentre, doubledBox } from '../../layouts/geometry/index.ts'
import {
  type FaceBox,
  type FaceFrame,
  isFacecamSized,
  MOST_FACES,
  stableOverlayBox,
  topFaces,
  unionBox,
} from '../faces/index.ts'
import { detectGameplay } from './detect-gameplay.ts'
import { NOBODY, type SceneSubject, WIDEST_CAMERA_FACE } from './scene-framing.ts'
import { type SceneRules, SMALLEST_CAMERA_FACE } from './scene-rules.ts'

/** `looked` are the faces of the one frame from which the kind was read. */
export type IntervalSubject = SceneSubject & { looked: readonly FaceBox[] }

const EMPTY: IntervalSubject = { ...NOBODY, looked: [] }
const DOMINANT_SHARE = 0.3
/** In sizes of the face. A corner camera does not move. */
const WANDERING = 3

function dominantFaceCount(frames: readonly FaceFrame[]): number {
  for (let count = MOST_FACES; count > 0; count--) {
    const showing = frames.filter(({ faces }) => faces.length >= count)
    if (showing.length >= DOMINANT_SHARE * frames.length) return count
  }
  return 0
}

function describeFacecam(
  face: FaceBox,
  places: readonly FaceBox[],
  frames: readonly FaceFrame[],
): IntervalSubject {
  const range = unionBox(places)
  if (range.width > WANDERING * face.width || range.height > WANDERING * face.height) return EMPTY
  const seen = { faces: [range], looked: [face] }
  const overlay = stableOverlayBox(
    places.map((place) => place.overlay),
    face,
  )
  const looksLikeFacecam =
    overlay || isFacecamSized(face) || Math.abs(boxCentre(face).x - 0.5) > 0.25
  if (!looksLikeFacecam) {
    return face.height < SMALLEST_CAMERA_FACE ? EMPTY : { kind: 'camera', ...seen }
  }
  const isGameplay = detectGameplay(frames, overlay ?? doubledBox(range))
  return { kind: 'facecam', ...seen, overlay, isGameplay }
}

/** Of frames that hold only the faces to be framed. */
export function describeInterval(frames: readonly FaceFrame[], rules: SceneRules): IntervalSubject {
  const count = dominantFaceCount(frames)
  const lineups = frames
    .map(({ faces }) => topFaces(faces))
    .filter(({ length }) => length === count)
  const middle = lineups[Math.floor(lineups.length / 2)] ?? []
  const placesOf = (face: FaceBox) => lineups.map((lineup) => lineup[middle.indexOf(face)]!)

  const { kind, faces: looked } = rules.classifyFaces(middle)
  if (kind === 'facecam') return describeFacecam(looked[0]!, placesOf(looked[0]!), frames)
  const faces = looked.map((face) => unionBox(placesOf(face)))
  return kind === 'camera' && faces[0]!.width > WIDEST_CAMERA_FACE ? EMPTY : { kind, faces, looked }
}
