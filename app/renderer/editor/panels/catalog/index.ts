export { catalogStaleMs, useCatalogItems, useCatalogPages } from './catalog-queries.ts'
export { type MotionBackground, useMotionBackgrounds } from './motion-backgrounds.ts'
export {
  catalogFormatOf,
  type Orientation,
  orientationOfFormat,
  projectOrientationOf,
} from './orientation.ts'
