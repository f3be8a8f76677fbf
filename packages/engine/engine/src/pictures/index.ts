export { aheadTrace } from './ahead-trace.ts'
export { decodePictureFrames } from './decode-picture-frames.ts'
export type { DecodedPicture, PictureAsset, PictureFrame, PictureKind } from './decoded-picture.ts'
export { openPictureFrames } from './open-picture-frames.ts'
export type { GifLookahead, PicturePasses, UpcomingGifFrames } from './pass-state.ts'
export {
  beginPicturePass,
  createPicturePasses,
  disposePicturePasses,
  endPicturePass,
  registerGifLookahead,
} from './picture-passes.ts'
export { awaitPictureFrame, readPictureFrame } from './read-picture-frame.ts'
export type { PictureAnswer } from './read-picture-frame.ts'
