export {
  canvasPicture,
  expectSamePicture,
  pictureOf,
  pixelAt,
  roughnessOf,
  upsideDown,
} from './pictures.ts'
export type { Picture } from './pictures.ts'
export {
  createTestCompositor,
  inVisualPass,
  readCanvas,
  readTexture,
  textureOf,
  texturesOnLoan,
} from './test-compositor.ts'
