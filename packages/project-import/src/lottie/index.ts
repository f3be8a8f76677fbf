export { applyLottieProperties } from './apply-properties.ts'
export { inlineLottieSources } from './inline-sources.ts'
