import { type EditorDocument, ticksToSeconds } from '@kavrix/editor-document'

import { mainAssetClips } from '../../hook/index.ts'

/** Where a scene plays in the clip, and from which second of the source. */
export type SceneClip = { startTime: number; duration: number; trimStart: number; speed: number }

/** A chosen scene is entered this far in, clear of the cut before it. */
export const SCENE_ENTRY_SECONDS = 0.05

/** One for each kept range. They start behind a teaser, which is no scene of its own. */
export function sceneTrackClips(document: EditorDocument): SceneClip[] {
  return mainAssetClips(document).map((clip) => ({
    startTime: ticksToSeconds(clip.startTicks),
    duration: ticksToSeconds(clip.durationTicks),
    trimStart: ticksToSeconds(clip.contentInTicks),
    speed: clip.speed ?? 1,
  }))
}

export function sceneSpanOf({ trimStart, duration, speed }: SceneClip) {
  return { start: trimStart, end: trimStart + duration * speed }
}

/** -1 outside every scene. */
export function sceneIndexAt(clips: readonly SceneClip[], time: number): number {
  return clips.findIndex(
    ({ startTime, duration }) => time >= startTime && time < startTime + duration,
  )
}
