export { hasLottieTargets, LottieToolbar } from './lottie-toolbar.tsx'
