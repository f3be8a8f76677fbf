export { iconAssetOf, lottieEditTargets, openLottieData } from './lottie-edit-targets.ts'
