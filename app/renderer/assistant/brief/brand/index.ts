export { brandFileSlotOf } from './brand-kit.ts'
export { type BrandAnswer, BrandQuestion } from './brand-question.tsx'
export { BRAND_PALETTES, ColourDots } from './palette-slots.tsx'
export { useBrandKit, useSavedBrand } from './use-brand-kit.ts'
