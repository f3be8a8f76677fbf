export { canvasPicture, expectSamePicture, pictureOf, pixelAt, upsideDown } from './pictures.ts'
export type { Picture } from './pictures.ts'
export {
  createTestCompositor,
  expectNoGlError,
  inVisualPass,
  readCanvas,
  readTexture,
  textureOf,
  texturesOnLoan,
} from './test-compositor.ts'
export type { RowOrder } from './test-compositor.ts'
