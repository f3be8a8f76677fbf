import {
  type EditorDocument,
  secondsToTicks,
  type Tick,
  ticksToSeconds,
} from '@kavrix/editor-document'
import {
  cutClips,
  frameTakenIn,
  frameTicksOf,
  type KeptRange,
  keptRangeOf,
  keptRanges,
  mainAssetClips,
  rebuildWithHook,
} from '@kavrix/editor-document/kept-ranges'

import { usualFraming } from '../edits/index.ts'
import type { DetectedFaces } from '../faces/index.ts'
import { facesPerScene, type SceneSubject } from '../scenes/index.ts'

export type FilmedFaces = {
  detected: DetectedFaces
  sourceAspect: number
  layoutFor: (scene: SceneSubject) => string
}

/** A cut so near to an end is not worth a scene of its own. */
const SHORTEST_SCENE_SECONDS = 0.3

/** The first frame that shows a new shot. */
function frameAfter(seconds: number, frame: Tick): number {
  const rounding = 0.01
  return ticksToSeconds(Math.ceil(secondsToTicks(seconds) / frame - rounding) * frame)
}

function dividedAt(range: KeptRange, cuts: readonly number[]): KeptRange[] {
  const inside = cuts.filter((cut) => isWellInside(cut, range))
  return [range.startTime, ...inside].map((startTime, index) => ({
    startTime,
    endTime: inside[index] ?? range.endTime,
  }))
}

function isWellInside(time: number, { startTime, endTime }: KeptRange): boolean {
  return Math.min(time - startTime, endTime - time) >= SHORTEST_SCENE_SECONDS
}

/** One framing cannot suit two shots, so what was taken in is divided where they meet. */
function withScenePerShot(before: EditorDocument, after: EditorDocument, { cuts }: DetectedFaces) {
  const known = [...mainAssetClips(before), ...cutClips(before)].map(keptRangeOf)
  const ranges = keptRanges(after)
  const frame = frameTicksOf(after)
  const newCuts = cuts
    .map((cut) => frameAfter(cut, frame))
    .filter((cut) => !known.some((range) => isWellInside(cut, range)))
  const divided = ranges.flatMap((range) => dividedAt(range, newCuts))
  return divided.length > ranges.length ? rebuildWithHook(after, divided) : after
}

/** Frames what a clip takes in by its faces, shot by shot. */
export function frameNewMoments(
  before: EditorDocument,
  after: EditorDocument,
  { detected, sourceAspect, layoutFor }: FilmedFaces,
): EditorDocument {
  return frameTakenIn(before, withScenePerShot(before, after, detected), {
    shots: detected.shots,
    framingFor: (moment) => {
      const [scene] = facesPerScene([moment], detected)
      return usualFraming(layoutFor(scene!), scene!, sourceAspect, after.project.display)
    },
  })
}
