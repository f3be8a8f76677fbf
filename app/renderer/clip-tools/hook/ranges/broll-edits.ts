import {
  type EditorDocument,
  type ImageClip,
  itemDurationTicks,
  type MediaReference,
  secondsToTicks,
  type Tick,
  type TimelineItem,
  type VideoClip,
} from '@kavrix/editor-document'

import {
  BROLL_ID_PREFIX,
  type BrollClip,
  removeClipFromDocument,
} from '../../../editor/media/b-roll-clips.ts'
import { insertIntoBrollRow } from './parked-brolls.ts'
import {
  floorToFrame,
  frameTicksOf,
  mapRows,
  snapToFrame,
  withFittingTransitions,
  withTimeline,
} from './rows.ts'

/** A shorter rest of a cut-away would only flicker. */
const MIN_PIECE_SECS = 0.3

type OutputSpan = { startSecs: number; endSecs: number }
type Size = { width: number; height: number }

export type BrollPlacement = OutputSpan &
  Size & { name: string; url: string; video?: { durationSecs: number; contentInSecs: number } }

const newBrollId = () => `${BROLL_ID_PREFIX}${crypto.randomUUID()}`

export function mediaFromCollectionClip({
  name,
  url,
  video,
}: Pick<BrollPlacement, 'name' | 'url' | 'video'>): MediaReference {
  const kind = video ? 'video' : 'image'
  return { id: crypto.randomUUID(), kind, name, source: { type: 'url', url } }
}

function fitSizeToDisplay({ project: { display } }: EditorDocument, size: Size): Size {
  const scale = Math.min(display.width / size.width, display.height / size.height)
  return { width: size.width * scale, height: size.height * scale }
}

function brollClipFor(
  document: EditorDocument,
  placement: BrollPlacement,
  assetId: string,
): VideoClip | ImageClip {
  const { startSecs, endSecs, width, height, video } = placement
  const { display } = document.project
  const frame = frameTicksOf(document)
  const snap = (seconds: number) => snapToFrame(secondsToTicks(seconds), frame)
  const fileEndSecs = video ? startSecs + video.durationSecs - video.contentInSecs : Infinity
  const startTicks = floorToFrame(secondsToTicks(startSecs), frame)
  const size = width > 0 && height > 0 ? fitSizeToDisplay(document, placement) : display
  const clip = {
    id: newBrollId(),
    startTicks,
    durationTicks: Math.max(snap(Math.min(endSecs, fileEndSecs)) - startTicks, frame),
    contentInTicks: video ? snap(video.contentInSecs) : 0,
    transform: {
      x: display.width / 2,
      y: display.height / 2,
      width: size.width,
      height: size.height,
    },
  }
  return video
    ? { ...clip, kind: 'video', video: { assetId }, wrap: 'clamp' }
    : { ...clip, kind: 'image', image: { assetId } }
}

export function insertCollectionMedia(
  document: EditorDocument,
  placement: BrollPlacement,
  reference: MediaReference = mediaFromCollectionClip(placement),
): EditorDocument {
  const isKnown = document.media.some(({ id }) => id === reference.id)
  const clip = brollClipFor(document, placement, reference.id)
  const layers = insertIntoBrollRow(document.project.timeline.layers, [clip])
  const media = isKnown ? document.media : [...document.media, reference]
  return withFittingTransitions(withTimeline({ ...document, media }, { layers }))
}

function cutRangeOutOfClip(clip: TimelineItem, from: Tick, to: Tick, minimum: Tick) {
  const end = clip.startTicks + itemDurationTicks(clip)
  const pieces: TimelineItem[] = []
  if (from - clip.startTicks >= minimum) {
    pieces.push({ ...clip, durationTicks: from - clip.startTicks })
  }
  if (end - to >= minimum) {
    const skipped = clip.kind === 'video' ? (to - clip.startTicks) * (clip.speed ?? 1) : 0
    pieces.push({
      ...clip,
      id: pieces.length > 0 ? newBrollId() : clip.id,
      startTicks: to,
      durationTicks: end - to,
      contentInTicks: clip.contentInTicks + Math.round(skipped),
    })
  }
  return pieces
}

/** Without a range the whole clip goes. */
export function cutBrollRange(
  document: EditorDocument,
  entry: Pick<BrollClip, 'layerId' | 'clipId' | 'startSecs' | 'endSecs'>,
  range: OutputSpan | null,
): EditorDocument {
  const isWhole =
    !range ||
    (range.startSecs <= entry.startSecs + MIN_PIECE_SECS &&
      range.endSecs >= entry.endSecs - MIN_PIECE_SECS)
  if (isWhole) return withFittingTransitions(removeClipFromDocument(document, entry))

  const frame = frameTicksOf(document)
  const cut = (clip: TimelineItem) => {
    if (clip.id !== entry.clipId) return [clip]
    const end = clip.startTicks + itemDurationTicks(clip)
    const inClip = (seconds: number) =>
      Math.min(end, Math.max(clip.startTicks, snapToFrame(secondsToTicks(seconds), frame)))
    const minimum = secondsToTicks(MIN_PIECE_SECS)
    return cutRangeOutOfClip(clip, inClip(range.startSecs), inClip(range.endSecs), minimum)
  }
  return withFittingTransitions(
    mapRows(document, (row) =>
      row.id === entry.layerId ? { ...row, clips: row.clips.flatMap(cut) } : row,
    ),
  )
}
