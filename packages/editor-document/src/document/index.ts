export { checkAudioClipMedia, checkVideoClipMedia } from './check-media.ts'
export {
  type EditorDocument,
  editorDocumentFormat,
  readEditedProject,
  readEditorDocument,
} from './editor-document.ts'
export { expectNonEmptyString, parseEditorMediaKind, rejectUnknownKeys } from './expect.ts'
export { mapHostedFonts } from './map-hosted-fonts.ts'
export type { MediaAsset } from './media-asset.ts'
export {
  mediaFromUrl,
  type MediaReference,
  type MediaSource,
  readEditorMediaReference,
} from './media-reference.ts'
