export { useCatalogItems, useCatalogPages } from './catalog-queries.ts'
export { useMotionBackgrounds } from './motion-backgrounds.ts'
export { catalogFormatOf, orientationOfFormat, projectOrientationOf } from './orientation.ts'
