/** What the page and the tools share. `provider`, `player` and `shell` have faces of their own. */

export * from './clips-studio-context.ts'
export {
  type ClipSentence,
  type ResultTranscript,
  ResultTranscriptContext,
  type TranscriptStatus,
  useClipSentences,
} from './source/clip-sentences.ts'
export { playableSourceUrl } from './source/collection-source.ts'
export { wordsAroundOwn } from './source/transcript-words.ts'
export { useCreateClip } from './source/use-create-clip.ts'
export { useResultSource } from './source/use-result-source.ts'
export { useVideoOrientations } from './source/use-video-orientations.ts'
export { TitledBottomSheet } from './titled-bottom-sheet.tsx'
export * from './tools/tool-availability.ts'
export { useActiveTool, useCloseUnavailableTool } from './tools/use-active-tool.ts'
export { useCallout } from './use-callout.ts'
