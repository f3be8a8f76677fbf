/** The source video beside the player: where the scenes lie in it, and its live picture. */

export {
  SCENE_ENTRY_SECONDS,
  type SceneClip,
  sceneIndexAt,
  sceneSpanOf,
  sceneTrackClips,
} from './scene-track-clips.ts'
export { canvasFrameOf, type SourceFrameReader } from './source-frame-reader.ts'
export { useLayoutPreviewFrame } from './use-layout-preview-frame.ts'
export { useSourceFrameReader } from './use-source-frame-reader.ts'
