/*
 * Turns one saved row into a layer by converting its clips in order. A clip first passes checks on
 * its id, its role and its span, then goes by saved type to the effect, text or media converter.
 * Items other than effects are handed on to group gathering, which decides what the layer
 * receives. A thrown error ends at the clip that caused it, while the shared state collects the
 * ids seen, held issues and asset requests.
 */
import {
  type Layer,
  type RowEffect,
  secondsToTicks,
  type TextClip,
  type TimelineItem,
} from '@kavrix/editor-document'

import { convertSceneEffect, readSceneClipEffects } from '../../effects/index.ts'
import { errorMessageOf, type ImportIssue, type ReportIssue } from '../../issues/index.ts'
import {
  customDataValue,
  ImportReadError,
  isFilledText,
  isFiniteNumber,
} from '../../saved-values.ts'
import { convertTextClip } from '../../text/index.ts'
import { type ConversionState, measuredClipDuration } from '../conversion-state.ts'
import { gatherGroupMember } from '../groups/gather-groups.ts'
import { hasFlag, type PlacedClip, type SavedRow } from '../saved-rows.ts'
import { type ClipSource, clipSourceOf, readBlend } from './clip-source.ts'
import { convertMediaClip } from './media-clip.ts'
import { adoptMediaItem, keepTransitionSound } from './media-ownership.ts'
import { readClipTiming } from './timing.ts'

const MEDIA_TYPES = ['video', 'image', 'gif', 'audio', 'lottie', 'CustomLottieClip', 'FrameClip']
/**
 * Types whose span is tested for emptiness before conversion.
 */
const TIMED_TYPES = new Set<unknown>([...MEDIA_TYPES, 'CustomTextClip', 'EffectClip'])
/**
 * Types that go to the media converter. An svg is among them but has no span test, as it is
 * missing from the timed set.
 */
const SOURCED_TYPES = new Set<unknown>([...MEDIA_TYPES, 'svg'])

export function convertStoredLayer(state: ConversionState, row: SavedRow): Layer {
  const clips = row.clips.flatMap((placed) => {
    // Chosen outside the try block, so that the catch reports through the same channel as the
    // conversion.
    const report = reporterOf(state, placed)
    try {
      const item = convertClip(state, placed, report)
      // Whatever comes back undefined turns into an empty list, which flatMap drops from the
      // layer.
      return (item && item.kind !== 'effect' ? gatherGroupMember(state, item, row) : item) ?? []
    } catch (error) {
      // A read error means that the saved data are bad; anything else thrown is put down to the
      // importer itself.
      report({
        code: error instanceof ImportReadError ? 'invalid-clip' : 'importer-failure',
        path: placed.path,
        message: `${errorMessageOf(error)}; clip omitted`,
        details: { clipId: placed.clip.id, type: placed.clip.type },
      })
      return []
    }
  })
  const { id, hidden, muted, gain } = row
  return { id, hidden, muted, gain, locked: row.saved.locked === true, clips }
}

function reporterOf(
  { report, layoutAudit, cellIssues }: ConversionState,
  { id }: PlacedClip,
): ReportIssue {
  // Issues of a clip that is a layout cell are held in the state under its id instead of being
  // reported at once.
  if (!layoutAudit.cells.has(id)) return report
  const held: ImportIssue[] = cellIssues.get(id) ?? []
  // The list is stored even while empty, and a second clip with the same id adds to the same list.
  cellIssues.set(id, held)
  return (issue) => void held.push(issue)
}

function convertClip(
  state: ConversionState,
  placed: PlacedClip,
  report: ReportIssue,
): Exclude<TimelineItem, { kind: 'group' }> | undefined {
  const { id, clip } = placed
  if (!isFilledText(clip.id) || state.convertedClipIds.has(id)) {
    throw new ImportReadError('Invalid or duplicate saved clip ID')
  }
  // The id is taken before the checks below, so a later clip with the same id is refused even if
  // this one yields nothing.
  state.convertedClipIds.add(id)
  if (state.suppressedClipIds.has(id)) return undefined
  // A claimed companion never becomes an item of its own; at most its sound is kept, and only for
  // an overlay video.
  if (state.claimedCompanionIds.has(id)) {
    if (clip.type === 'video' && hasFlag(clip, 'isTransitionOverlayClip')) {
      convertTransitionSound(state, placed, report)
    }
    return undefined
  }

  const source = clipSourceOf(state, placed, report)
  if (hasNoSpan(source)) return undefined
  if (clip.type === 'EffectClip') return convertRowEffect(source)
  if (clip.type === 'CustomTextClip') return convertText(source)
  if (!SOURCED_TYPES.has(clip.type)) return reportUnconverted(source)
  const converted = convertMediaClip(source)
  return converted && adoptMediaItem(source, converted)
}

/** The transition draws the companion's picture; what is left of the clip is its sound. */
function convertTransitionSound(
  state: ConversionState,
  placed: PlacedClip,
  report: ReportIssue,
): void {
  // Retyped as audio, the copy needs no style, and with empty lists it brings no effects or
  // filters along. The saved clip stays as it was.
  const clip = { ...placed.clip, type: 'audio', style: undefined, effects: [], filters: [] }
  const source = clipSourceOf(state, { ...placed, clip }, report)
  const item = hasNoSpan(source) ? undefined : convertMediaClip(source)?.item
  if (item?.kind === 'audio') keepTransitionSound(source, item)
}

/**
 * True means that the clip is skipped. A span turned inside out throws instead, so the two cases
 * must stay apart.
 */
function hasNoSpan({ state, clip, row, note }: ClipSource): boolean {
  if (!TIMED_TYPES.has(clip.type)) return false
  // A missing start counts as 0 for text alone.
  const times = [
    clip.startTime ?? (clip.type === 'CustomTextClip' ? 0 : undefined),
    measuredClipDuration(state, clip),
    clip.leftTrim ?? 0,
    clip.rightTrim ?? 0,
  ]
  // Times that are not finite are not judged here, and the clip goes on to its converter.
  if (!times.every(isFiniteNumber)) return false
  const [start, duration, leftTrim, rightTrim] = times as [number, number, number, number]
  const from = secondsToTicks(start + leftTrim)
  const to = secondsToTicks(start + duration - rightTrim)
  // The timeline starts at 0, so a clip from -2 s to 0 is as empty as one without length.
  if (to > Math.max(0, from)) return false
  // Reached only when nothing is left to show. A clip from 0 to 2 s with trims of 1.5 and 1 runs
  // from 1.5 to 1 and is refused.
  if (duration < 0 || to < from) throw new ImportReadError('Invalid saved trimmed clip span')
  // An empty clip is normally dropped without a word, but here a transition still names it as one
  // of its ends.
  if (
    row.transitions.some(({ startClipId, endClipId }) => [startClipId, endClipId].includes(clip.id))
  ) {
    note(
      'zero-span-transition-clip',
      '',
      'Zero-span clip participates in a transition and cannot be represented as a positive-duration clip',
    )
  }
  return true
}

function convertRowEffect({ state, id, clip, path, report }: ClipSource): RowEffect | undefined {
  const metadata = {
    ...clip,
    overlayBlendMode: customDataValue(clip, 'effectOverlayBlendMode'),
    overlayFit: customDataValue(clip, 'effectOverlayPresetFit'),
  }
  const effect = convertSceneEffect({}, metadata, clip, 1, path, report, state.effectOverlayMedia)
  // The timing is read only once there is an effect, and without either the clip yields nothing.
  const timing = effect && readClipTiming(clip, clip.duration, 1, 'effect')
  return timing && { kind: 'effect', id, ...timing, effect }
}

function convertText(source: ClipSource): TextClip | undefined {
  const { state, clip, path, report } = source
  const item = convertTextClip(clip, report, path, (request) => state.assetRequests.push(request))
  if (!item) return undefined
  const { contentInTicks, durationTicks } = item
  const overlays = state.effectOverlayMedia
  // The effects are placed within the item's own content start and duration, so the text has to be
  // converted first.
  const effects = readSceneClipEffects(clip, contentInTicks, durationTicks, path, report, overlays)
  // A missing mode becomes normal, while an unknown one is noted and the text is kept without a
  // blend.
  const blend = readBlend(source, clip.blendMode ?? 'normal', 'Unsupported text blend')
  return { ...item, effects, ...(blend && { blend }) }
}

function reportUnconverted({ clip: { type }, note }: ClipSource): undefined {
  // Groups are built from their members, and captions belong to the video that draws them.
  if (type === 'CustomGroupClip' || type === 'CaptionClip') return
  if (type === 'FaceClip' || type === 'GroupClip') {
    const message = 'Face markers and template group clip types are template authoring'
    note('template-authoring-project', '', message, { type })
  } else if (type === 'shape' || type === 'subtitles') {
    note(`sdk-only-${type}`, '', `${type} is SDK-only authoring`)
  } else {
    note('unsupported-clip-type', '', `Clip type is not supported yet: ${String(type)}`, { type })
  }
}
