/** Caption settings as edits of a project. Loads neither the engine nor the editor. */

export { captionColourOr } from './caption-colour.ts'
export { captionGenerationStore, useCaptionGeneration } from './caption-generation.ts'
export {
  addCaptionTranscript,
  applyCaptionStyle,
  captionSettingsEdit,
  captionsVisible,
  type CaptionTarget,
  patchCaptionSetting,
  type ScaledCaptionStyle,
  setCaptionSetting,
  setCaptionsVisible,
} from './caption-settings.ts'
export { type CaptionSource, captionSources, transcriptKeyOf } from './caption-sources.ts'
export {
  captionAtTime,
  captionedVideoClips,
  findVideoClip,
  removeClipCaptions,
  requireCaptions,
} from './captioned-clips.ts'
export {
  assetsBeyondWords,
  mapVideoClips,
  withDeletionsKept,
  withMissingWords,
  withTranscript,
  withWordsNear,
} from './known-words.ts'
