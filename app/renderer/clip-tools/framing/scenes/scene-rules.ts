import { boxCentre } from '../../layouts/geometry/index.ts'
import {
  type FaceBox,
  isFacecamSized,
  isProminentFace,
  MIN_TRACK_LOOKS,
  tallFacesOf,
} from '../faces/index.ts'
import { NOBODY, type SceneSubject } from './scene-framing.ts'

/** What the content types do differently when scenes are built. */
export type SceneRules = {
  cornerSupport: number
  /** Whether the unconfirmed large faces of a frame without anybody else are taken for people. */
  acceptsAlone: (faces: readonly FaceBox[]) => boolean
  classifyFaces: (faces: readonly FaceBox[]) => SceneSubject
  /** Whether a frame shows more people than a scene of so many faces would frame. */
  isCrowded: (faces: readonly FaceBox[], framedCount: number) => boolean
}

const BIG_FACE_SHARE = 0.6
export const SMALLEST_CAMERA_FACE = 0.15

function mainFacesOf(faces: readonly FaceBox[]): readonly FaceBox[] {
  return faces.every(isFacecamSized) ? faces : faces.filter((face) => !isFacecamSized(face))
}

function classifyStreamFaces(faces: readonly FaceBox[]): SceneSubject {
  const big = tallFacesOf(mainFacesOf(faces), BIG_FACE_SHARE)
  if (big.length === 0) return NOBODY
  if (big.length === 1) return { kind: isProminentFace(big[0]!) ? 'camera' : 'facecam', faces: big }
  const inOverlays = big.filter(({ overlay }) => overlay)
  if (inOverlays.length === 1) return { kind: 'facecam', faces: inOverlays }
  const areAlike = inOverlays.length === 0 || inOverlays.length === big.length
  return areAlike && !big.every(isFacecamSized) ? { kind: 'people', faces: big } : NOBODY
}

function classifyPodcastFaces(faces: readonly FaceBox[]): SceneSubject {
  const big = tallFacesOf(faces, BIG_FACE_SHARE)
  if (big.length > 1) return { kind: 'people', faces: big }
  return big[0] && big[0].height >= SMALLEST_CAMERA_FACE ? { kind: 'camera', faces: big } : NOBODY
}

function sideBySide(a: FaceBox, b: FaceBox): boolean {
  const taller = Math.max(a.height, b.height)
  return (
    Math.min(a.height, b.height) >= BIG_FACE_SHARE * taller &&
    Math.abs(boxCentre(a).y - boxCentre(b).y) < taller
  )
}

export const STREAM_RULES: SceneRules = {
  cornerSupport: 1,
  acceptsAlone: (faces) => faces.length === 1,
  classifyFaces: classifyStreamFaces,
  isCrowded: (faces, framed) => faces.length - framed >= 2 || mainFacesOf(faces).length > 2,
}

export const VIDEO_RULES: SceneRules = { ...STREAM_RULES, cornerSupport: MIN_TRACK_LOOKS }

export const PODCAST_RULES: SceneRules = {
  cornerSupport: MIN_TRACK_LOOKS,
  acceptsAlone: (faces) =>
    faces.length === 1 || (faces.length === 2 && sideBySide(faces[0]!, faces[1]!)),
  classifyFaces: classifyPodcastFaces,
  isCrowded: (faces, framed) => tallFacesOf(faces, BIG_FACE_SHARE).length > Math.min(2, framed),
}
