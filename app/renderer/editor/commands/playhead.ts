import {
  type Composition,
  compositionDurationTicks,
  ticksToSeconds,
  frameDurationTicks,
  secondsToTicks,
  type Tick,
} from '@kavrix/editor-document'
import { isPreviewInterruption } from '@kavrix/engine/playback'

import type { EditorHost } from '../host/index.ts'
import type { NativeEditorSession } from '../session/index.ts'

export function snapTicksToFrame(project: Composition, seconds: number): Tick {
  const frame = frameDurationTicks(project.timeline.fps)
  return Math.max(0, Math.round(secondsToTicks(seconds) / frame) * frame)
}

export function playheadTicks({ project, editor }: EditorHost): Tick {
  return snapTicksToFrame(project, editor?.getObservation().time ?? 0)
}

/** The timeline goes on after the video has ended, but the playhead stops on the last frame. */
export function reachableTimeOf(project: Composition, seconds: number): number {
  const lastFrame = compositionDurationTicks(project) - frameDurationTicks(project.timeline.fps)
  return Math.max(0, Math.min(seconds, ticksToSeconds(lastFrame)))
}

export function seekToFrame({ project, editor, run }: EditorHost, seconds: number): void {
  const { fps } = project.timeline
  run(() => editor?.seek(reachableTimeOf(project, Math.round(seconds * fps) / fps)))
}

/** Shows a change at work. When this takes too long, playback must not go on past the stretch. */
export async function playStretch(
  editor: NativeEditorSession,
  startSeconds: number,
  seconds: number,
): Promise<void> {
  await editor.seek(startSeconds)
  try {
    await editor.playFor(seconds)
  } catch (error) {
    // Then a newer command has the playback.
    if (isPreviewInterruption(error)) return
    console.warn('[native editor preview] the stretch was not played to its end', error)
    await editor.pause()
  }
}
