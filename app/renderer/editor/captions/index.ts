/** Captions as the editor changes them. Screens without an editor take `settings` or `phrases`. */

export {
  captionMeasurements,
  type CaptionPhrase,
  captionPhrases,
  phraseAt,
} from './caption-phrases.ts'
export * from './phrases/index.ts'
export { selectedCaptionSettings } from './selected-caption-settings.ts'
export * from './settings/index.ts'
export { useCaptionFonts } from './use-caption-fonts.ts'
