/** Lottie animations as pictures: any frame at any size, in the item's own words and colours. */

export { createLottiePlayer, type LottiePlayer } from './create-player.ts'
export { type LottieFrame, lottieFrameAt } from './frame-at.ts'
export { loadLottieAsset } from './load-asset.ts'
export {
  acquireLottiePlayer,
  beginLottiePass,
  createLottiePlayerCache,
  disposeLottiePlayers,
  endLottiePass,
  forgetLottieFailures,
  type LottiePlayerCache,
  rgbaByteSize,
} from './player-cache.ts'
