export { catalogStaleMs, useCatalogItems, useCatalogPages } from './catalog-queries.ts'
export { type MotionBackground, useMotionBackgrounds } from './motion-backgrounds.ts'
