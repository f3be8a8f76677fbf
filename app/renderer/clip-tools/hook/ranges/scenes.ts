import {
  allLayers,
  type CutMaterial,
  type EditorDocument,
  joinedClip,
  partOfClip,
  type Tick,
  type TimelineItem,
  type VideoClip,
} from '@kavrix/editor-document'

import { contentEndOf, isSameSourceClip, mainAssetClips, mainRowOf } from './main-video.ts'
import { snapToFrame } from './rows.ts'

/** Ticks of the main video's content. */
export type SourceSpan = { start: Tick; end: Tick }

/** A cut of the main video, with its copies on other rows, or a part of one. */
export type Scene = Pick<
  CutMaterial['scenes'][number],
  'clip' | 'copies' | 'isStart' | 'isEnd' | 'transitionIn'
>

/** What stands on the main row: its scenes, and between them an intro, pictures, a teaser. */
export type FilmPart = Scene | { clip: TimelineItem }

export const isScene = (part: FilmPart | undefined): part is Scene =>
  part !== undefined && 'copies' in part

export const clipsOfScene = ({ clip, copies }: Scene): VideoClip[] => [
  clip,
  ...copies.map((copy) => copy.clip),
]

export const sourceSpanOf = ({ clip }: Scene): SourceSpan => ({
  start: clip.contentInTicks,
  end: contentEndOf(clip),
})

export function scenesOf(document: EditorDocument): Scene[] {
  const mainRow = mainRowOf(document)
  const rows = allLayers(document.project).filter((row) => row !== mainRow && !row.hidden)
  return mainAssetClips(document).map((clip) => ({
    clip,
    copies: rows.flatMap(({ id, clips }) =>
      clips.flatMap((other) => (isSameSourceClip(clip, other) ? { layerId: id, clip: other } : [])),
    ),
    isStart: true,
    isEnd: true,
  }))
}

/** The same change for a scene's clip and for its copies. */
export function withClips<Part extends Scene>(
  scene: Part,
  change: (clip: VideoClip) => VideoClip,
): Part {
  const copies = scene.copies.map(({ layerId, clip }) => ({ layerId, clip: change(clip) }))
  return { ...scene, clip: change(scene.clip), copies }
}

/** Divides a scene into whole frames that lie inside and outside of the spans, which are in order. */
export function dividedBy(
  scene: Scene,
  spans: readonly SourceSpan[],
  frame: Tick,
): { part: Scene; spanIndex: number }[] {
  const { contentInTicks, durationTicks, speed = 1 } = scene.clip
  const offsetOf = (contentTicks: Tick) => {
    const offset = snapToFrame((contentTicks - contentInTicks) / speed, frame)
    return durationTicks - offset < frame / 2 ? durationTicks : Math.max(0, offset)
  }
  const parts: { part: Scene; spanIndex: number }[] = []
  let cursor = 0
  function cutUntil(to: Tick, spanIndex: number): void {
    if (to <= cursor) return
    const part = withClips(scene, (clip) => partOfClip(clip, cursor, to))
    const edges = {
      isStart: scene.isStart && cursor === 0,
      isEnd: scene.isEnd && to === durationTicks,
    }
    parts.push({ part: { ...part, ...edges }, spanIndex })
    cursor = to
  }
  for (const [index, { start, end }] of spans.entries()) {
    if (offsetOf(end) <= offsetOf(start)) continue
    cutUntil(offsetOf(start), OUTSIDE)
    cutUntil(offsetOf(end), index)
  }
  cutUntil(durationTicks, OUTSIDE)
  return parts
}

/** The span index of what lies in none. */
export const OUTSIDE = -1

/** Parts of one scene that meet again, if nobody changed one of them meanwhile. */
export function joinedScene(first: Scene, second: Scene): Scene | undefined {
  if (first.isEnd && second.isStart) return undefined
  const join = (clip: VideoClip, other: VideoClip | undefined) => {
    const joined = other && joinedClip(clip, other)
    // Of the ids that a scene's parts have, the shortest was its own.
    return joined && { ...joined, id: other.id.length < clip.id.length ? other.id : clip.id }
  }
  const clip = join(first.clip, second.clip)
  const copies = first.copies.flatMap(({ layerId, clip }, index) => {
    const joined = join(clip, second.copies[index]?.clip)
    return joined ? [{ layerId, clip: joined }] : []
  })
  const isWhole = copies.length === Math.max(first.copies.length, second.copies.length)
  return clip && isWhole ? { ...first, clip, copies, isEnd: second.isEnd } : undefined
}
