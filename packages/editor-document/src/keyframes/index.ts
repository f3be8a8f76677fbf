export { applyEasing, Easing, reverseEasing, solveCubicBezier } from './easing.ts'
export {
  interpolateKeyframes,
  Keyframe,
  KeyframeTrack,
  mergeCoincidentKeyframes,
  trackSampler,
} from './keyframe-track.ts'
export { mergeKeyframeTracks } from './merge-tracks.ts'
export { readSavedKeyframes, type SavedKeyframeOptions } from './saved-keyframes.ts'
