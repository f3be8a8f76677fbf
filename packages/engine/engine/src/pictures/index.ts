export { aheadTrace } from './ahead-trace.ts'
export type { PictureAsset, PictureImage } from './decoded-picture.ts'
export { openPictureFrames } from './open-picture-frames.ts'
export type { GifLookahead, PicturePasses } from './pass-state.ts'
export {
  beginPicturePass,
  createPicturePasses,
  disposePicturePasses,
  endPicturePass,
  registerGifLookahead,
} from './picture-passes.ts'
export { awaitPictureFrame, readPictureFrame } from './read-picture-frame.ts'
