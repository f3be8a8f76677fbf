/*
 * Compares the extent of the saved timeline with the converted one and reports differences without
 * changing either. Both checks measure the saved side as the latest clip end, in seconds, among
 * rows that are not hidden. The first looks within the saved document for groups that run past
 * that end. The second takes the shifts made by the conversion off the saved ends and compares the
 * result with the composition in ticks.
 */
import {
  type Composition,
  compositionDurationTicks,
  secondsToTicks,
  type Tick,
  ticksToSeconds,
} from '@kavrix/editor-document'

import { customDataValue, numberOr, type SavedRecord } from '../saved-values.ts'
import { type ConversionState, measuredClipDuration } from './conversion-state.ts'
import { hasFlag, type PlacedClip, savedSpanOf } from './saved-rows.ts'

function shownClipsOf({ allClips }: ConversionState): PlacedClip[] {
  return allClips.filter(({ row }) => !row.hidden)
}

function measuredEndOf(state: ConversionState, clip: SavedRecord): number {
  return savedSpanOf(clip, measuredClipDuration(state, clip) ?? 0).to
}

/**
 * One NaN would turn the whole maximum into NaN, so ends that are not finite drop out: 4, NaN and
 * 7.5 give 7.5. An empty list gives 0.
 */
function latestOf(ends: readonly number[]): number {
  return ends.filter(Number.isFinite).reduce((latest, end) => Math.max(latest, end), 0)
}

/** The older editor forgot a group's trims on load, and so played on past the content. */
export function checkGroupTrims(state: ConversionState): void {
  const shown = shownClipsOf(state)
  const contentEnd = latestOf(shown.map(({ clip }) => measuredEndOf(state, clip)))
  for (const { id, clip, path } of shown) {
    if (clip.type !== 'CustomGroupClip') continue
    // This end ignores the trims on purpose: a group that starts at 2 and lasts 10 ends at 12, and
    // with content that ends at 9 it is reported with 3.000 s extra.
    const end = numberOr(clip.startTime, 0) + numberOr(clip.duration, 0)
    if (!Number.isFinite(end) || secondsToTicks(end) <= secondsToTicks(contentEnd)) continue
    const extraSeconds = end - contentEnd
    state.report({
      code: 'group-trim-dropped-by-main',
      path,
      message: `Main drops this group's saved trims on load and plays ${extraSeconds.toFixed(3)} s of empty time after the content (main bug); native ends with the content`,
      details: { clipId: id, extraSeconds },
    })
  }
}

/** The converted project must end where the saved clips that it draws ended. */
export function checkDuration(
  state: ConversionState,
  project: Composition,
  captionShifts: ReadonlyMap<string, Tick>,
): void {
  const transitions = state.rows.flatMap((row) => row.transitions)
  // Leads from a transition to the clip that it starts from, so that an overlay of the transition
  // can take that clip's shift.
  const transitionOwners = new Map(transitions.map(({ id, startClipId }) => [id, startClipId]))
  const shiftOf = ({ id, clip }: PlacedClip): Tick | undefined => {
    // A caption without an entry gives undefined and is then left out of the measure, while
    // another kind of clip without a shift counts with 0.
    if (clip.type === 'CaptionClip') return captionShifts.get(id)
    return state.mainTrackShifts.get(movingOwnerOf(clip, transitionOwners) ?? id) ?? 0
  }
  const measuredEnd = latestOf(
    shownClipsOf(state).flatMap((placed) => {
      const shift = countsForDuration(state, placed) ? shiftOf(placed) : undefined
      // Shifts are amounts by which clips moved earlier: a saved end of 12 s with a shift of 2 s
      // counts as 10 s.
      return shift === undefined ? [] : measuredEndOf(state, placed.clip) - ticksToSeconds(shift)
    }),
  )
  const importedTicks = compositionDurationTicks(project)
  const measuredTicks = secondsToTicks(measuredEnd)
  // There is no tolerance, so a difference of a single tick is reported.
  if (importedTicks === measuredTicks) return
  state.report({
    code: 'duration-mismatch',
    path: 'timeline.fitDuration',
    message: `Imported visible extent ${ticksToSeconds(importedTicks)} differs from measured source extent ${measuredEnd}`,
    details: { importedTicks, measuredTicks },
  })
}

function countsForDuration(state: ConversionState, { id, clip }: PlacedClip): boolean {
  if (clip.type === 'FaceClip' || clip.type === 'GroupClip') return false
  if (state.ownerOfLayoutCopy.has(id)) return false
  // A claimed companion drops out only if it also has the overlay flag; a claimed clip without the
  // flag still counts.
  return !(state.claimedCompanionIds.has(id) && hasFlag(clip, 'isEffectOverlayClip'))
}

/**
 * The first owner id that is present wins, in the order written. With none, the caller looks up
 * the shift under the clip's own id.
 */
function movingOwnerOf(
  clip: SavedRecord,
  transitionOwners: ReadonlyMap<unknown, unknown>,
): unknown {
  return (
    customDataValue(clip, 'effectOverlayOwnerClipId') ??
    customDataValue(clip, 'sceneBackgroundOwnerId') ??
    customDataValue(clip, 'motionBackgroundOwnerId') ??
    (hasFlag(clip, 'isTransitionOverlayClip')
      ? transitionOwners.get(customDataValue(clip, 'transitionInstanceId'))
      : undefined)
  )
}
