export { useNewestBrand } from './brand/index.ts'
export { BriefCardReveal } from './card/brief-card-reveal.tsx'
export { BriefCard } from './card/brief-card.tsx'
