/*
 * Puts opened media on the timeline as new clips, and swaps the media of clips that are already
 * there. The insert commands differ in how they choose a row and trim the clip, and hand both
 * choices as callbacks to one shared step, which looks up the medium, reads the playhead and
 * applies a single edit. Media has to be open in the editor session before a clip can be made from
 * it, so the frame placeholder is imported and awaited first. Commands that select the new clip do
 * so after the edit, by the id it was given.
 */
import {
  allLayers,
  type Clip,
  type Composition,
  createMediaClip,
  defaultStillSeconds,
  findClip,
  frameDurationTicks,
  type ImageClip,
  isFramedClip,
  itemDurationTicks,
  type ItemPlacement,
  itemsAtTick,
  mainLayerOf,
  type MediaAsset,
  mediaFromUrl,
  type MediaReference,
  placeItem,
  secondsToTicks,
  setClipMedia,
  type Tick,
  type TimelineItem,
} from '@kavrix/editor-document'
import { isPlaceholderImage, placeholderImageUrl } from '@kavrix/engine/catalogue'
import { convertFrameClip } from '@kavrix/project-import'

import type { EditorHost } from '../host/index.ts'
import { describeMediaAsset } from '../media-resolution/index.ts'
import { newRowAboveTop, onRow } from './placements.ts'
import { playheadTicks, snapTicksToFrame } from './playhead.ts'

/** Nearer to their end, music is meant to go on after the pictures. */
const SHORTEST_ACCOMPANIMENT = secondsToTicks(1)

/**
 * Throws when there is no editor session or the medium is not open in it, so callers fail before
 * they have edited anything.
 */
function openedMedia({ editor }: EditorHost, assetId: string): MediaAsset {
  const opened = editor?.getMedia().get(assetId)
  if (!opened) throw new Error(`Media ${assetId} is not open`)
  return describeMediaAsset(opened)
}

export function insertMediaAtPlayhead(host: EditorHost, assetId: string): void {
  const id = insertMedia(host, assetId, (project, { kind }, start) => {
    const mainRow = mainLayerOf(project)
    // Only a video may join the main row, and only where no item stands at the start tick.
    // Pictures and sounds get a row of their own.
    const isFree = kind === 'video' && itemsAtTick(project, start).length === 0
    return mainRow && isFree ? onRow(mainRow) : newRowAboveTop(project)
  })
  host.select({ kind: 'items', ids: [id] })
}

/** Music ends with the pictures that it plays under, or the video would go on in black. */
export function insertMusicAtPlayhead(host: EditorHost, assetId: string): void {
  // The row needs no choice here, so `newRowAboveTop` itself serves as the callback. The second
  // callback shortens the clip before it is placed.
  const id = insertMedia(host, assetId, newRowAboveTop, (project, music) => {
    const frame = frameDurationTicks(project.timeline.fps)
    // Rounded down to whole frames, so the music never outlasts the pictures. With pictures that
    // end at 90.5 frames and music from frame 30, 60.5 frames are left and 60 are used.
    const left = Math.floor((picturesEndTicks(project) - music.startTicks) / frame) * frame
    // Music that starts after the last picture gives a negative number, which also ends here and
    // keeps its full length.
    if (left < SHORTEST_ACCOMPANIMENT) return music
    // The minimum only shortens: music that ends before the pictures do keeps its own duration.
    return { ...music, durationTicks: Math.min(music.durationTicks, left) }
  })
  host.select({ kind: 'items', ids: [id] })
}

function picturesEndTicks(project: Composition): Tick {
  const pictures = allLayers(project)
    .filter(({ hidden }) => !hidden)
    .flatMap(({ clips }) => clips)
    .filter(({ kind }) => kind !== 'audio' && kind !== 'effect')
  // The leading 0 covers a project without pictures, where `Math.max` of nothing would be
  // -Infinity.
  return Math.max(0, ...pictures.map((item) => item.startTicks + itemDurationTicks(item)))
}

export function insertMediaOnMainRow(host: EditorHost, assetId: string): void {
  insertMedia(host, assetId, (project, { kind }) => {
    const mainRow = mainLayerOf(project)
    // Without a main row the comparison is `undefined === 0`, so the clip goes on a new row. The
    // same happens as soon as the main row holds a clip.
    const isFree = kind !== 'audio' && mainRow?.clips.length === 0
    return mainRow && isFree ? onRow(mainRow) : newRowAboveTop(project)
  })
}

/** An import often comes first, so the row is chosen in the project as it is by then. */
function insertMedia(
  host: EditorHost,
  assetId: string,
  placementOf: (project: Composition, media: MediaAsset, start: Tick) => ItemPlacement,
  fit: (project: Composition, clip: Clip) => Clip = (_, clip) => clip,
): string {
  const media = openedMedia(host, assetId)
  const start = playheadTicks(host)
  // Made outside the edit, so that the id returned to the caller is the id of the placed clip.
  const id = crypto.randomUUID()
  host.apply((project) =>
    placeItem(
      project,
      placementOf(project, media, start),
      fit(project, createMediaClip(project, media, id, start)),
    ),
  )
  return id
}

export async function insertFramePlaceholder(host: EditorHost, shapeType: string): Promise<void> {
  const assetId = await host.media.import(mediaFromUrl(placeholderImageUrl(), 'image', 'Frame'))
  const media = openedMedia(host, assetId)
  if (media.kind !== 'image') throw new Error(`The frame placeholder opened as ${media.kind}`)
  const { display } = host.project
  // The frame is a square of half the shorter side, in the middle of the picture. On a display of
  // 1920 by 1080 it measures 540 and is centred at 960, 540.
  const side = Math.min(display.width, display.height) / 2
  const frame = { shapeType, frameWidth: side, frameHeight: side }
  // The placeholder's own size goes in too, since the crop depends on how the picture fills the
  // square.
  const { width, height, crop, mask, cornerRadius } = convertFrameClip(
    frame,
    media.width,
    media.height,
  )
  const clip: ImageClip = {
    kind: 'image',
    id: crypto.randomUUID(),
    startTicks: playheadTicks(host),
    durationTicks: snapTicksToFrame(host.project, defaultStillSeconds),
    contentInTicks: 0,
    transform: { x: display.width / 2, y: display.height / 2, width, height },
    crop,
    ...(mask && { mask }),
    ...(cornerRadius && { cornerRadius }),
    image: { assetId },
  }
  host.apply((project) => placeItem(project, newRowAboveTop(project), clip))
  host.select({ kind: 'items', ids: [clip.id] })
}

export function canReplaceMedia(
  host: EditorHost,
  clipId: string,
  kind: string | undefined,
): boolean {
  // An id that is not found gives an undefined kind, which fails both tests, so the answer is
  // false. Video and audio take only their own kind, while stills and gifs may replace each other.
  const clipKind = findClip(host.project, clipId)?.kind
  if (clipKind === 'video' || clipKind === 'audio') return kind === clipKind
  return isPicture(clipKind) && isPicture(kind)
}

export function replaceClipMedia(host: EditorHost, clipId: string, assetId: string): void {
  const media = openedMedia(host, assetId)
  host.apply((project) => setClipMedia(project, clipId, media))
}

/** Whether a medium dropped on the canvas may take the place of this item's picture. */
export function isMaskedPicture(item: TimelineItem, catalogue: readonly MediaReference[]): boolean {
  if (!isFramedClip(item)) return false
  if (item.mask) return true
  if (item.kind !== 'image') return false
  // An image without a mask counts only while it still shows the placeholder, which is recognised
  // by the URL it was imported from.
  const source = catalogue.find(({ id }) => id === item.image.assetId)?.source
  return source?.type === 'url' && isPlaceholderImage(source.url)
}

function isPicture(kind: string | undefined): boolean {
  return kind === 'image' || kind === 'gif'
}
