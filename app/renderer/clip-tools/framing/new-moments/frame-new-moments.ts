import {
  type EditorDocument,
  secondsToTicks,
  type Tick,
  ticksToSeconds,
  type VideoClip,
} from '@kavrix/editor-document'

import {
  contentEndOf,
  cutClips,
  frameTicksOf,
  type KeptRange,
  keptRangeOf,
  keptRanges,
  mainAssetClips,
  rebuildWithHook,
} from '../../hook/index.ts'
import { cheapestOf } from '../../layouts/geometry/index.ts'
import { framingFromDocument, reframe, reframingLike, usualFraming } from '../edits/index.ts'
import type { DetectedFaces } from '../faces/index.ts'
import { layoutPreferenceKey } from '../layout-preferences.ts'
import {
  contentTypeFraming,
  facesPerScene,
  FULL_SCREEN,
  type SceneFraming,
  type SourceSpan,
  usualFacesIn,
} from '../scenes/index.ts'

export type FilmedFaces = {
  detected: DetectedFaces
  sourceAspect: number
}

/** A cut so near to an end is not worth a scene of its own. */
const SHORTEST_SCENE_SECONDS = 0.3

const spanOf = (clip: VideoClip): SourceSpan => ({
  start: ticksToSeconds(clip.contentInTicks),
  end: ticksToSeconds(contentEndOf(clip)),
})
const middleOf = ({ start, end }: SourceSpan) => (start + end) / 2
const holds = ({ start, end }: SourceSpan, time: number) => start <= time && time < end

const nearestTo = (span: SourceSpan, clips: readonly VideoClip[]) =>
  cheapestOf(clips, (clip) => Math.abs(middleOf(spanOf(clip)) - middleOf(span)))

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

/** What was cut returns as it was framed. */
const knownClips = (document: EditorDocument) => [
  ...mainAssetClips(document),
  ...cutClips(document),
]

/** One framing cannot suit two shots, so what was taken in is divided where they meet. */
function withScenePerShot(before: EditorDocument, after: EditorDocument, { cuts }: DetectedFaces) {
  const known = knownClips(before).map(keptRangeOf)
  const ranges = keptRanges(after)
  const frame = frameTicksOf(after)
  const newCuts = cuts
    .map((cut) => frameAfter(cut, frame))
    .filter((cut) => !known.some((range) => isWellInside(cut, range)))
  const divided = ranges.flatMap((range) => dividedAt(range, newCuts))
  return divided.length > ranges.length ? rebuildWithHook(after, divided) : after
}

/** A scene may reach a little into the next shot without showing it. */
function isMoreOf(old: SourceSpan, { start, end }: SourceSpan): boolean {
  const overlap = Math.min(end, old.end) - Math.max(start, old.start)
  return overlap >= Math.min(SHORTEST_SCENE_SECONDS, (end - start) / 2)
}

const sceneIn = (span: SourceSpan, detected: DetectedFaces) => facesPerScene([span], detected)[0]!

/** The layout that the clip has where as many people are seen, or else the suggested one. */
function layoutFor(
  scene: SceneFraming,
  clip: EditorDocument,
  { detected, sourceAspect }: FilmedFaces,
): string {
  const kind = layoutPreferenceKey(scene)
  const alike = mainAssetClips(clip).filter(
    (each) => layoutPreferenceKey(sceneIn(spanOf(each), detected)) === kind,
  )
  const nearest = nearestTo(scene, alike)
  const framing = nearest && framingFromDocument(clip, spanOf(nearest).start)
  return framing?.layoutId ?? contentTypeFraming().defaultLayoutFor(scene, undefined, sourceAspect)
}

/**
 * Moments that a clip takes in come with the framing of its nearest scene, which in another shot
 * may halve the faces. They get that of a scene in their own shot, else the one their faces need.
 */
export function frameNewMoments(
  before: EditorDocument,
  after: EditorDocument,
  filmed: FilmedFaces,
): EditorDocument {
  const { detected, sourceAspect } = filmed
  const document = withScenePerShot(before, after, detected)
  const known = knownClips(before)
  const isNew = (clip: VideoClip) => known.every((old) => !isMoreOf(spanOf(old), spanOf(clip)))
  const reframings = mainAssetClips(document).flatMap((clip) => {
    const span = spanOf(clip)
    const shot = detected.shots.find((each) => holds(each, middleOf(span)))
    if (!shot || !isNew(clip)) return []
    const siblingAmong = (clips: readonly VideoClip[]) =>
      nearestTo(
        span,
        clips.filter((old) => holds(shot, middleOf(spanOf(old)))),
      )
    // What is cut may have been framed before the rest of its shot was framed anew.
    const sibling = siblingAmong(mainAssetClips(before)) ?? siblingAmong(cutClips(before))
    if (sibling) return [reframingLike(sibling, before, clip)]
    const { display } = document.project
    // Only upright clips have split screens. Any other is filled, around whoever is seen.
    const isUpright = display.height > display.width
    const scene: SceneFraming = isUpright
      ? sceneIn(span, detected)
      : { ...span, kind: 'camera', faces: usualFacesIn(span, detected) }
    const layoutId = isUpright ? layoutFor(scene, before, filmed) : FULL_SCREEN
    const framing = usualFraming(layoutId, scene, sourceAspect, display)
    return [{ clip, framing }]
  })
  return reframe(document, reframings)
}
