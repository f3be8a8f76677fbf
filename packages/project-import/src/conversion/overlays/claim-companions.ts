/*
 * Goes through the saved clips that were made to draw an overlay and lets the transition or effect
 * that owns each one take it over. A claim returns a refusal text when clip and owner disagree;
 * the text is reported and the clip stays ordinary. Effect claims collect their spans in
 * `windows`, which is checked for coverage at the end.
 */
import { errorMessageOf, type ImportIssueCode } from '../../issues/index.ts'
import { customDataValue, type SavedRecord } from '../../saved-values.ts'
import type { ConversionState } from '../conversion-state.ts'
import { hasFlag } from '../saved-rows.ts'
import {
  checkWindowCoverage,
  claimEffectCompanion,
  type EffectOverlayWindows,
} from './effect-companions.ts'
import { findRebuildOwners, rebuildOverlays } from './rebuild-overlays.ts'
import { checkTransitionMetadata, claimTransitionCompanion } from './transition-companions.ts'

/**
 * The older editor drew the overlay of a transition or an effect with clips of their own. Those
 * that agree with their owner are taken over by it; the others stay ordinary clips.
 */
export function claimOverlayCompanions(state: ConversionState): void {
  const transitions = new Map(
    state.rows.flatMap((row) => row.transitions).map((saved) => [saved.id, saved]),
  )
  checkTransitionMetadata(state, transitions)
  // Needed before the loop, which skips the effect companions of these owners and leaves them to
  // `rebuildOverlays`.
  const rebuildOwners = findRebuildOwners(state)
  const windows: EffectOverlayWindows = new Map()

  for (const placed of state.allClips) {
    const { id, clip } = placed
    const note = (code: ImportIssueCode, message: string | undefined, details?: SavedRecord) => {
      // A claim that succeeds returns no message, so nothing is reported.
      if (message)
        state.report({ code, path: `clip:${id}`, message, details: { clipId: id, ...details } })
    }
    // Caught per clip, so one that throws does not keep the rest from being claimed.
    try {
      if (hasFlag(clip, 'isTransitionOverlayClip')) {
        const refusal = claimTransitionCompanion(state, placed, transitions)
        const transitionId = customDataValue(clip, 'transitionInstanceId')
        note('transition-overlay-ownership-invalid', refusal, { transitionId })
      } else if (hasFlag(clip, 'isEffectOverlayClip')) {
        const ownerId = customDataValue(clip, 'effectOverlayOwnerClipId')
        const owner = state.clipsById.get(ownerId)
        if (owner && rebuildOwners.has(owner)) continue
        note('effect-overlay-ownership-invalid', claimEffectCompanion(state, placed, windows), {
          ownerId,
        })
      }
    } catch (error) {
      note(
        'importer-failure',
        `${errorMessageOf(error)}; overlay companion retained as an ordinary clip`,
      )
    }
  }
  rebuildOverlays(state, rebuildOwners)
  // Comes last because a window has all its spans only after the loop.
  checkWindowCoverage(state, windows)
}
