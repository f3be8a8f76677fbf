/** The faces of a source: where they are seen, and which of them are people. */

export { type DetectedFaces, detectedFacesOf, framesInRange } from './detected-frames.ts'
export {
  areAlikeInHeight,
  type FaceBox,
  type FaceFrame,
  isFacecamSized,
  isLargeEnough,
  isProminentFace,
  MOST_FACES,
  sameArrangement,
  sameRow,
  summaryBox,
  tallFacesOf,
  topFaces,
  unionBox,
} from './face-boxes.ts'
export { MIN_TRACK_LOOKS } from './face-tracks.ts'
export { type FaceVerdicts, judgeFaceTracks, type Verdict } from './judge-face-tracks.ts'
export { stableOverlayBox } from './stable-overlay-box.ts'
export { meanOf, upperMedian } from './statistics.ts'
