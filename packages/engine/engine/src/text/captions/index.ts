/** Timed words as lines on screen: where they break, how wide they are, and their picture. */

export { cachedTextLayout, disposeTextLayouts } from '../raster/index.ts'
export {
  breakCaptionIntoLines,
  type CaptionBlock,
  findActiveCaptionBlock,
} from './caption-blocks.ts'
export {
  captionContainerWidth,
  type CaptionMeasure,
  measureCaptionStyle,
} from './caption-measure.ts'
export { renderCaptionFrame } from './render-caption-frame.ts'
