import {
  type Composition,
  compositionDurationTicks,
  ticksToSeconds,
  frameDurationTicks,
  secondsToTicks,
  type Tick,
} from '@kavrix/editor-document'

import type { EditorHost } from '../host/index.ts'

export function snapTicksToFrame(project: Composition, seconds: number): Tick {
  const frame = frameDurationTicks(project.timeline.fps)
  return Math.max(0, Math.round(secondsToTicks(seconds) / frame) * frame)
}

export function playheadTicks({ project, editor }: EditorHost): Tick {
  return snapTicksToFrame(project, editor?.getObservation().time ?? 0)
}

/** The start of the frame nearest to a time, among the frames that the project has. */
function frameSeekTimeOf(seconds: number, duration: number, fps: number): number {
  return Math.max(0, Math.min(duration - 1 / fps, Math.round(seconds * fps) / fps))
}

export function seekToFrame({ project, editor, run }: EditorHost, seconds: number): void {
  const duration = ticksToSeconds(compositionDurationTicks(project))
  run(() => editor?.seek(frameSeekTimeOf(seconds, duration, project.timeline.fps)))
}
