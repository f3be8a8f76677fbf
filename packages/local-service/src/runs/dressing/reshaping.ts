import { isDeepStrictEqual } from 'node:util'

import {
  allLayers,
  type Display,
  type EditorDocument,
  mainLayerOf,
  mapLayers,
  mergeFields,
  readEditorDocument,
  type Tick,
  type TimelineItem,
  type VideoClip,
} from '@kavrix/editor-document'

import { LAYOUTS } from '../../faces/framing.ts'
import { TICKS_PER_MS } from '../../projects/document-time.ts'
import type { Parts } from '../film/moment.ts'

/** A clip as the assistant would make it, and as its owner has it */
export type OwnClip = { made: EditorDocument; own: EditorDocument }

type Size = { width: number; height: number }

const shotsIn = ({ project }: EditorDocument): VideoClip[] =>
  (mainLayerOf(project)?.clips ?? []).filter((item) => item.kind === 'video')

const endOf = ({ contentInTicks, durationTicks, speed = 1 }: VideoClip): Tick =>
  contentInTicks + durationTicks * speed

const sharedTicksOf = (one: VideoClip, other: VideoClip): Tick =>
  one.video.assetId === other.video.assetId
    ? Math.min(endOf(one), endOf(other)) - Math.max(one.contentInTicks, other.contentInTicks)
    : 0

/** The shot of another document that shows most of what this one does */
function sameShotIn(document: EditorDocument, shot: VideoClip): VideoClip | undefined {
  const shared = (each: VideoClip): Tick => sharedTicksOf(each, shot)
  return shotsIn(document)
    .filter((each) => shared(each) > 0)
    .toSorted((one, other) => shared(other) - shared(one))[0]
}

const framingOf = ({ transform, crop, layout, zoom }: VideoClip) => [transform, crop, layout, zoom]

/** Whether somebody has framed a shot by hand; one that they have put back was framed for them. */
function isFramedByHand(shot: VideoClip, { made }: OwnClip): boolean {
  const before = sameShotIn(made, shot)
  if (!before) return false
  const lengths = [shot, before].map((each) => endOf(each) - each.contentInTicks)
  const isSame = sharedTicksOf(before, shot) > Math.min(...lengths) / 2
  return isSame && !isDeepStrictEqual(framingOf(shot), framingOf(before))
}

/** The whole picture suits every shape, and a part of it only its own. */
const isWhole = ({ layout }: VideoClip): boolean => layout?.presetId === LAYOUTS.wholePicture

/** Whether somebody has chosen a part of the picture, which another shape can't show */
export const isReframed = (versions: OwnClip): boolean =>
  shotsIn(versions.own).some((shot) => !isWhole(shot) && isFramedByHand(shot, versions))

const inside = (middle: number, length: number, whole: number): number =>
  length < whole ? Math.min(Math.max(middle, length / 2), whole - length / 2) : whole / 2

function scaleOf({ width, height }: Size, from: Size, to: Size): number {
  const [across, down] = [to.width / width, to.height / height]
  const edges = Number(width >= from.width) + Number(height >= from.height)
  if (edges === 2) return Math.max(across, down)
  return Math.min(edges === 1 ? Infinity : 1, across, down)
}

/** What went from edge to edge does so in another display, too, and all else lies inside. */
function inDisplay(item: TimelineItem, from: Display, to: Display): TimelineItem {
  if (item.kind === 'audio' || item.kind === 'effect') return item
  const x = (item.transform.x * to.width) / from.width
  const y = (item.transform.y * to.height) / from.height
  if (item.kind === 'group') return { ...item, transform: { ...item.transform, x, y } }
  const { width, height } = item.transform
  const scale =
    item.kind === 'text' ? Math.min(1, to.width / from.width) : scaleOf(item.transform, from, to)
  const size = { width: width * scale, height: height * scale }
  const place = { x: inside(x, size.width, to.width), y: inside(y, size.height, to.height) }
  return mergeFields(item, {
    transform: { ...item.transform, ...size, ...place },
    animation: undefined,
  })
}

/** How large they are there is a matter of their style. */
function captionPlaceIn({ project }: EditorDocument) {
  const { placement } = project.captions ?? {}
  return placement && { x: placement.x, y: placement.y }
}

/** Somebody's own clip in the shape of a new one that shows the same: whatever they have changed or added by hand is in it. */
export function ownClipAs(next: EditorDocument, versions: OwnClip): EditorDocument {
  const { made, own } = versions
  const itemsIn = ({ project }: EditorDocument) =>
    new Map(allLayers(project).flatMap(({ clips }) => clips.map((item) => [item.id, item])))
  const [before, wanted] = [itemsIn(made), itemsIn(next)]
  const main = mainLayerOf(own.project)
  const { display } = next.project

  const placed = (item: TimelineItem): TimelineItem => {
    const untouched = isDeepStrictEqual(item, before.get(item.id)) && wanted.get(item.id)
    return untouched || inDisplay(item, own.project.display, display)
  }
  const framed = (item: TimelineItem): TimelineItem => {
    const shot = item.kind === 'video' && sameShotIn(next, item)
    if (!shot || (isWhole(item) && isFramedByHand(item, versions))) return placed(item)
    const { transform, crop, layout, backdrop } = shot
    const framing = { transform, crop, layout, backdrop, zoom: undefined, animation: undefined }
    return mergeFields(item, framing)
  }

  const project = mapLayers(own.project, (layer) => ({
    ...layer,
    clips: layer.clips.map(layer.id === main?.id ? framed : placed),
  }))
  const { backgroundColor } = own.project.display
  const isMoved = !isDeepStrictEqual(captionPlaceIn(own), captionPlaceIn(made))
  const letters = project.captions && {
    ...project.captions,
    placement: { ...project.captions.placement, ...(!isMoved && captionPlaceIn(next)) },
  }
  return readEditorDocument({
    ...own,
    project: mergeFields(project, {
      display: { ...display, backgroundColor },
      captions: letters,
      // What was cut out is framed for the old shape.
      timeline: mergeFields(project.timeline, { cutMaterial: undefined }),
    }),
  })
}

/** What somebody's own clip shows of the films that it was made of, to be framed anew */
export function partsShownIn({ own }: OwnClip, parts: Parts): Parts {
  const [first, ...others] = shotsIn(own).flatMap((shot) => {
    const part = parts.find(({ source }) => source.mediaId === shot.video.assetId)
    const [startMs, endMs] = [shot.contentInTicks / TICKS_PER_MS, endOf(shot) / TICKS_PER_MS]
    const isFilmed = part && startMs < (part.source.durationMs ?? Infinity)
    return isFilmed ? { source: part.source, startMs, endMs } : []
  })
  return first ? [first, ...others] : parts
}
