import {
  type GroupItem,
  type Tick,
  ticksToSeconds,
  type TimelineBackdrop,
  type TransitionOverlay,
  type TransitionSound,
  type FramedClip,
} from '@kavrix/editor-document'

import type { AssetRequest } from '../asset-request.ts'
import type { ImportIssue, ReportIssue } from '../issues/index.ts'
import { type PaletteScope, paletteScopes } from '../palette/index.ts'
import { numberOr, ownValue, recordsOf, type SavedRecord } from '../saved-values.ts'
import type { CheckedProject } from './entry-checks.ts'
import type { FrameSizes } from './frames/measure-frame-media.ts'
import type { LayoutAudit } from './layouts/audit-links.ts'
import { isCompanionClip, type PlacedClip, type SavedRow } from './saved-rows.ts'

/** Until a group is finished, its children hold absolute times and positions. */
export type GroupEntry = { group: GroupItem; layerIndexes: number[]; placementLayerIndex: number }

type WithoutPlacement<Overlay> = Overlay extends unknown ? Omit<Overlay, 'placement'> : never

/** What only the asynchronous import can know. */
export type Measurements = { frameSizes?: FrameSizes; mediaSeconds?: ReadonlyMap<string, number> }

/** The working state of one conversion; each pass reads what the earlier ones left. */
export type ConversionState = CheckedProject &
  Measurements & {
    report: ReportIssue
    allClips: PlacedClip[]
    clipsById: ReadonlyMap<unknown, PlacedClip>
    /** The clips of the saved document that lie under a palette, with every scope that claims them. */
    scopesByClipId: ReadonlyMap<string, PaletteScope[]>

    usedMediaIds: Set<string>
    assetRequests: AssetRequest[]
    additionalAssets: Map<string, AssetRequest>

    /** The row treated as the main track, whether or not it keeps that role. */
    resolvedMainRow?: SavedRow
    /** The row whose videos draw the captions that name no video. */
    captionOwnerRow?: SavedRow
    /** By item id: how much earlier closing the main track's gaps moved it. */
    mainTrackShifts: Map<unknown, Tick>

    backdrops: Map<string, TimelineBackdrop>
    /** Clips that a backdrop owns; they yield neither an item nor an issue. */
    suppressedClipIds: Set<string>
    /** Overlay clips that a transition or an effect has taken over. */
    claimedCompanionIds: Set<string>
    convertedClipIds: Set<string>

    savedGroups: Map<string, PlacedClip>
    groupOfMember: Map<string, string>
    groupEntries: Map<string, GroupEntry>

    transitionOverlays: Map<unknown, WithoutPlacement<TransitionOverlay>>
    /** By the id of a transition's video companion: where the transition's window starts. */
    transitionOverlayStarts: Map<string, Tick>
    transitionSounds: Map<unknown, TransitionSound>
    effectOverlayMedia: Map<string, string>

    layoutAudit: Pick<LayoutAudit, 'layouts' | 'cells'>
    layoutOwners: Map<string, FramedClip>
    /** Issues of layout copies, held back until it is known whether the copy stays a clip. */
    cellIssues: Map<string, ImportIssue[]>
    /** From a clip that is drawn as a cell or blurred fill to the owner that draws it. */
    ownerOfLayoutCopy: Map<unknown, string>
  }

export function createConversionState(
  project: CheckedProject,
  measurements: Measurements,
  report: ReportIssue,
): ConversionState {
  const allClips = project.rows.flatMap((row) => row.clips)
  return {
    ...project,
    ...measurements,
    report,
    allClips,
    // Reversed, so that the first of two clips with one id is the one found.
    clipsById: new Map(allClips.toReversed().map((placed) => [placed.id, placed])),
    scopesByClipId: indexScopes(paletteScopes(project.document)),
    usedMediaIds: new Set(),
    assetRequests: [],
    additionalAssets: new Map(),
    mainTrackShifts: new Map(),
    backdrops: new Map(),
    suppressedClipIds: new Set(),
    claimedCompanionIds: new Set(),
    convertedClipIds: new Set(),
    savedGroups: new Map(),
    groupOfMember: new Map(),
    groupEntries: new Map(),
    transitionOverlays: new Map(),
    transitionOverlayStarts: new Map(),
    transitionSounds: new Map(),
    effectOverlayMedia: new Map(),
    layoutAudit: { layouts: new Map(), cells: new Set() },
    layoutOwners: new Map(),
    cellIssues: new Map(),
    ownerOfLayoutCopy: new Map(),
  }
}

function indexScopes(scopes: readonly PaletteScope[]): Map<string, PaletteScope[]> {
  const index = new Map<string, PaletteScope[]>()
  for (const scope of scopes) {
    if (!scope.palette) continue
    for (const clipId of new Set(scope.clipIds)) {
      index.set(clipId, [...(index.get(clipId) ?? []), scope])
    }
  }
  return index
}

export function libraryEntriesOf({ document }: ConversionState, list: string): SavedRecord[] {
  return recordsOf(ownValue(document.library, list))
}

/** The older editor measured its media on load, so a saved duration may be stale. */
export function measuredClipDuration(
  { mediaSeconds, fps, frameTicks }: ConversionState,
  clip: SavedRecord,
): unknown {
  const { type, mediaDataId, duration } = clip
  if ((type !== 'video' && type !== 'audio') || typeof mediaDataId !== 'string') return duration
  const seconds = mediaSeconds?.get(mediaDataId)
  const speed = numberOr(clip.playbackSpeed ?? 1, 0)
  if (seconds === undefined || speed <= 0 || isCompanionClip(clip)) return duration
  const played = seconds / speed
  const isCurrent = typeof duration === 'number' && Math.abs(duration - played) < 1 / fps
  return isCurrent ? duration : ticksToSeconds(Math.round(played * fps) * frameTicks)
}
