/** Edits of timed words. Loads neither the engine nor the editor. */

export { alignTypedCaptionText } from './align-typed-text.ts'
export { captionWordsOf, clipTimeAt, contentTimeAt, deleteSelectedCaption } from './clip-words.ts'
export {
  mergePhrases,
  minPhraseSpan,
  nearestCutWord,
  retimePhrase,
  splitPhrase,
} from './phrase-words.ts'
