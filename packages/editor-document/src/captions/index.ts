export { CaptionAnimation } from './caption-animation.ts'
export {
  ActiveTextStyle,
  CaptionLayout,
  CaptionOverride,
  CaptionPlacement,
  type CaptionSettings,
  CaptionStyle,
  captionStyleWith,
  CaptionWord,
  Transcripts,
  validateCaptionStyle,
} from './caption-style.ts'
export { withDeletedWords } from './deleted-words.ts'
export {
  captionSpanOf,
  resolveClipCaptions,
  type ResolvedCaptions,
  storedWordsOf,
  transcriptOf,
} from './resolve-captions.ts'
