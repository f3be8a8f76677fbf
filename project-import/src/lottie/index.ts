export { applyLottieProperties, type LottiePropertiesResult } from './apply-properties.ts'
export { inlineLottieSources } from './inline-sources.ts'
