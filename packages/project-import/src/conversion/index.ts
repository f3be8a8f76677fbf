export { type ConversionResult, convertStoredProject } from './convert-project.ts'
export { convertFrameClip } from './frames/frame-clip.ts'
export {
  type FrameSizes,
  measureFrameMedia,
  type MediaInfoLoader,
} from './frames/measure-frame-media.ts'
export { isCompanionClip } from './saved-rows.ts'
