export { cropToRegion, fitCropToAspect, type Region, regionToCrop } from './crop-regions.ts'
export {
  framedClipAt,
  isFramingLocked,
  mainRowFramedClips,
  openedPictureOf,
  useFramedClip,
  useIsOnScreen,
} from './framed-clips.ts'
export {
  applyFramingLayout,
  buildFramingLayout,
  copyFraming,
  setFramingCrop,
} from './framing-edits.ts'
export {
  areStacked,
  bandsOf,
  layoutOfClip,
  placementShotOrder,
  placementsOf,
} from './placements.ts'
