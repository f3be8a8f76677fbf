import {
  type FaceFrame,
  isLargeEnough,
  isProminentFace,
  sameArrangement,
  unionBox,
} from '../faces/index.ts'
import type { IntervalSubject } from './describe-interval.ts'
import { framesDuring, NOBODY, type SceneFraming, WIDEST_CAMERA_FACE } from './scene-framing.ts'
import type { SceneRules } from './scene-rules.ts'

type IntervalScene = SceneFraming & IntervalSubject & { hasFrames: boolean }

const SHORTEST_SCENE_SECONDS = 2

function continues(previous: IntervalScene, next: IntervalScene): boolean {
  if (previous.kind !== next.kind || !sameArrangement(previous.looked, next.looked)) return false
  return (
    previous.faces.length !== 1 ||
    unionBox([...previous.faces, ...next.faces]).width <= WIDEST_CAMERA_FACE
  )
}

function joined(previous: IntervalScene, next: IntervalScene): IntervalScene | undefined {
  if (!next.hasFrames) return { ...previous, end: next.end }
  if (!previous.hasFrames) return { ...next, start: previous.start }
  if (!continues(previous, next)) return undefined
  return {
    ...previous,
    end: next.end,
    faces: previous.faces.map((face, slot) => unionBox([face, next.faces[slot]!])),
    overlay: previous.overlay ?? next.overlay,
    isGameplay: previous.isGameplay ?? next.isGameplay,
    isSure: previous.isSure && next.isSure,
  }
}

export function mergeScenes(intervals: readonly IntervalScene[]): SceneFraming[] {
  const merged: IntervalScene[] = []
  for (const interval of intervals) {
    const previous = merged.at(-1)
    const both = previous && joined(previous, interval)
    if (both) merged[merged.length - 1] = both
    else merged.push(interval)
  }
  return merged.map(({ looked: _looked, hasFrames: _hasFrames, ...scene }) => scene)
}

/** A fleeting face, or a few picked from many, are better shown as the whole picture. */
export function demoteWeakFaceScenes(
  scenes: readonly SceneFraming[],
  frames: readonly FaceFrame[],
  end: number,
  rules: SceneRules,
): SceneFraming[] {
  return scenes.map((scene) => {
    if (scene.kind !== 'camera' && scene.kind !== 'people') return scene
    const isShort = scene.end < end && scene.end - scene.start < SHORTEST_SCENE_SECONDS
    const mayBeShort = scene.kind === 'camera' && scene.faces.every(isProminentFace)
    const isCrowded = framesDuring(frames, scene).some(({ faces }) =>
      rules.isCrowded(faces.filter(isLargeEnough), scene.faces.length),
    )
    return (isShort && !mayBeShort) || isCrowded ? { ...scene, ...NOBODY } : scene
  })
}

/** A corner camera that returns is framed as it was the first time. */
export function carryFacecamOverlays(scenes: readonly SceneFraming[]): SceneFraming[] {
  const carried: SceneFraming[] = []
  for (const scene of scenes) {
    const first =
      scene.kind === 'facecam' &&
      carried.find(({ kind, faces }) => kind === 'facecam' && sameArrangement(faces, scene.faces))
    carried.push(first ? { ...scene, overlay: first.overlay, isGameplay: first.isGameplay } : scene)
  }
  return carried
}
