/*
 * Creates the media opener with Lottie loading plugged in.
 */
import { loadLottieAsset } from '../lottie/index.ts'
import { createMediaOpener } from '../opening/index.ts'

export const { openMediaAsset, openProjectMedia } = createMediaOpener({ loadLottieAsset })
