/** Spoken words in source seconds, and their grouping into captions. */

export { type ActiveCaptionPage, captionPageAt, captionPages, chunkList } from './caption-pages.ts'
export {
  applyCaptionTexts,
  type CaptionRow,
  captionRowKey,
  captionRowsOf,
  captionRowText,
  retimeRowText,
} from './caption-rows.ts'
export * from './spoken-words.ts'
