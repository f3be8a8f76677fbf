import {
  type Composition,
  secondsToTicks,
  type Tick,
  TICKS_PER_SECOND,
  ticksToSeconds,
  walkItems,
} from '@kavrix/editor-document'

import {
  customDataEntries,
  customDataValue,
  isFilledText,
  isRecord,
  listOf,
  numberOr,
  recordOrEmpty,
  type SavedRecord,
} from '../saved-values.ts'
import { type ConversionState, measuredClipDuration } from './conversion-state.ts'
import { clipPathOf, hasFlag, savedSpanOf } from './saved-rows.ts'

/** A caption that starts this little before a cut belongs to the video after it. */
const LEAD_TICKS = TICKS_PER_SECOND / 100

export type CaptionOwners = {
  /** The stored document with every caption pointed at its video and moved with it. */
  document: SavedRecord
  /** Captions that another video than their saved owner draws, or none can. */
  reroutes: Map<string, string | undefined>
  /** By the id of every caption that a converted video draws: how much earlier it now starts. */
  drawnShifts: Map<string, Tick>
}

type VideoSpan = { id: string; fromTicks: Tick; toTicks: Tick }

type Routing = Omit<CaptionOwners, 'document'> & {
  state: ConversionState
  videos: ReadonlyMap<string, VideoSpan>
  /** The first that covers a time draws the caption there. */
  ownerRowSpans: VideoSpan[]
}

export function assignCaptionOwners(state: ConversionState, project: Composition): CaptionOwners {
  const videos = savedVideoSpansOf(state, project)
  const routing: Routing = {
    state,
    videos,
    ownerRowSpans: ownerRowSpansOf(state, videos),
    reroutes: new Map(),
    drawnShifts: new Map(),
  }
  const timeline = recordOrEmpty(state.document.timeline)
  const layers = listOf(timeline.layers).map((row, rowIndex) => {
    if (!isRecord(row) || !Array.isArray(row.clips)) return row
    const clips = row.clips.map((clip: unknown, position) =>
      isRecord(clip) && clip.type === 'CaptionClip'
        ? rerouteCaptionOwner(routing, clip, row, clipPathOf(rowIndex, position))
        : clip,
    )
    return { ...row, clips }
  })
  const { reroutes, drawnShifts } = routing
  return {
    document: { ...state.document, timeline: { ...timeline, layers } },
    reroutes,
    drawnShifts,
  }
}

/** Where the videos were before the main track's gaps closed, which is what captions refer to. */
function savedVideoSpansOf(state: ConversionState, project: Composition): Map<string, VideoSpan> {
  const spans = new Map<string, VideoSpan>()
  for (const layer of project.timeline.layers) {
    for (const { item, startTicks } of walkItems(layer.clips)) {
      if (item.kind !== 'video') continue
      const fromTicks = startTicks + (state.mainTrackShifts.get(item.id) ?? 0)
      spans.set(item.id, { id: item.id, fromTicks, toTicks: fromTicks + item.durationTicks })
    }
  }
  return spans
}

/**
 * Captions were cut where the videos were saved, and snapping a video to whole frames can move it
 * further than the lead. Where it was not saved but now reaches, after a filled gap, comes second.
 */
function ownerRowSpansOf(
  state: ConversionState,
  videos: ReadonlyMap<string, VideoSpan>,
): VideoSpan[] {
  const placed = state.captionOwnerRow?.clips.filter(({ id }) => videos.has(id)) ?? []
  const saved = placed.map(({ id, clip }) => {
    const { from, to } = savedSpanOf(clip, measuredClipDuration(state, clip))
    return { id, fromTicks: secondsToTicks(from), toTicks: secondsToTicks(to) }
  })
  return [...saved, ...placed.flatMap(({ id }) => videos.get(id) ?? [])]
}

function rerouteCaptionOwner(
  routing: Routing,
  caption: SavedRecord,
  row: SavedRecord,
  path: string,
): SavedRecord {
  const savedOwnerId = customDataValue(caption, 'videoClipId')
  const rerouted = { ...caption }
  let ownerId: string | undefined
  if (isFilledText(savedOwnerId)) {
    ownerId = drawingOwnerOf(routing, caption, savedOwnerId, path)
  } else if (hasFlag(row, 'captionLayer')) {
    ownerId = videoUnder(routing, caption)
    if (ownerId !== undefined) {
      const others = customDataEntries(caption.customData).filter(([key]) => key !== 'videoClipId')
      rerouted.customData = [...others, ['videoClipId', ownerId]]
    }
  }
  if (ownerId === undefined) return rerouted
  const shift = routing.state.mainTrackShifts.get(ownerId) ?? 0
  if (shift > 0) rerouted.startTime = numberOr(caption.startTime, 0) - ticksToSeconds(shift)
  if (routing.videos.has(ownerId)) routing.drawnShifts.set(String(caption.id), shift)
  return rerouted
}

function drawingOwnerOf(
  routing: Routing,
  caption: SavedRecord,
  savedOwnerId: string,
  path: string,
): string | undefined {
  const { report, clipsById, ownerOfLayoutCopy } = routing.state
  const clipId = String(caption.id)
  const isVoiceOver = clipsById.get(savedOwnerId)?.clip.type === 'audio'
  if (!isVoiceOver && !ownerOfLayoutCopy.has(savedOwnerId)) return savedOwnerId

  const videoClipId = isVoiceOver
    ? videoUnder(routing, caption)
    : ownerOfLayoutCopy.get(savedOwnerId)
  routing.reroutes.set(clipId, videoClipId)
  if (videoClipId === undefined) {
    const message = `Caption owned by voice-over audio ${savedOwnerId} starts where no main-row video plays and a caption needs a video to draw it; caption omitted (main draws it)`
    report({
      code: 'voice-over-caption-uncovered',
      path,
      message,
      details: { clipId, savedOwnerId },
    })
  } else {
    const message = isVoiceOver
      ? `Caption owned by voice-over audio ${savedOwnerId}; the main-row video ${videoClipId} under its start draws its words, where main draws them`
      : `Caption owned by layout copy ${savedOwnerId}, which is drawn as a cell of ${videoClipId}; that video draws the caption`
    const details = { clipId, savedOwnerId, videoClipId }
    report({ code: 'caption-owner-rerouted', path, message, details })
  }
  return videoClipId
}

function videoUnder({ ownerRowSpans }: Routing, caption: SavedRecord): string | undefined {
  const ticks = secondsToTicks(savedSpanOf(caption).from) + LEAD_TICKS
  return ownerRowSpans.find(({ fromTicks, toTicks }) => fromTicks <= ticks && ticks < toTicks)?.id
}
