import {
  allLayers,
  clipInLookOf,
  type CutMaterial,
  type EditorDocument,
  joinedClip,
  looksAlike,
  partOfClip,
  type Tick,
  type TimelineItem,
  type VideoClip,
} from '@kavrix/editor-document'

import { contentEndOf, isSameSourceClip, mainAssetClips, mainRowOf } from './main-video.ts'
import { floorToFrame } from './rows.ts'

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

/** What a time may lose where a scene at another speed begins between two ticks. */
const ROUNDING_TICKS = 2

/**
 * Divides a scene into whole frames that lie inside and outside of the spans, which are in order. A
 * word belongs to the frame in which it begins, so both ends of a span lie at the start of theirs.
 */
export function dividedBy(
  scene: Scene,
  spans: readonly SourceSpan[],
  frame: Tick,
): { part: Scene; spanIndex: number }[] {
  const { contentInTicks, durationTicks, speed = 1 } = scene.clip
  const offsetOf = (contentTicks: Tick) => {
    const offset = (contentTicks - contentInTicks) / speed + ROUNDING_TICKS
    return offset >= durationTicks ? durationTicks : Math.max(0, floorToFrame(offset, frame))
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

/** Whether two parts of the film come from one scene, however far apart. */
export const areOfOneScene = (first: Scene, second: Scene): boolean =>
  !(first.isEnd && second.isStart)

/** At another speed, rounding may have moved them apart by a frame of the film. */
export function meetInSource(first: Scene, second: Scene, frame: Tick): boolean {
  const gap = second.clip.contentInTicks - contentEndOf(first.clip)
  const speed = Math.max(1, first.clip.speed ?? 1, second.clip.speed ?? 1)
  return Math.abs(gap) <= frame * speed + ROUNDING_TICKS
}

const copyOn = ({ copies }: Scene, row: string) =>
  copies.find(({ layerId }) => layerId === row)?.clip

export function scenesLookAlike(one: Scene, other: Scene): boolean {
  const hasMatch = ({ layerId, clip }: Scene['copies'][number]) => {
    const match = copyOn(other, layerId)
    return match !== undefined && looksAlike(clip, match)
  }
  return (
    one.copies.length === other.copies.length &&
    looksAlike(one.clip, other.clip) &&
    one.copies.every(hasMatch)
  )
}

/** A part in the look and sound of another one, in every cell of its layout. */
export function sceneInLookOf<Part extends Scene>(part: Part, other: Scene): Part {
  if (scenesLookAlike(part, other)) return part
  const copies = other.copies.map(({ layerId, clip }) => ({
    layerId,
    clip: clipInLookOf(copyOn(part, layerId) ?? { ...part.clip, id: clip.id }, clip),
  }))
  return { ...part, clip: clipInLookOf(part.clip, other.clip), copies }
}

/** Two parts of one scene as one again, if nothing tells them apart. */
export function joinedScene(first: Scene, second: Scene): Scene | undefined {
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
