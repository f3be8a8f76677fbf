export { PreviewViewCanvas } from './preview-view-canvas.tsx'
export {
  clipAssetId,
  type PictureSize,
  pictureSizeOf,
  singleClipProject,
} from './single-clip-project.ts'
