/*
 * Moves an effect from a row of its own onto a visual clip. Both items are looked up and checked
 * first, then the effect's window is computed in the clip's content time, and only then is the row
 * effect removed and the window set as the clip's sole effect. Computing before removing keeps
 * atTicks and the clip's start on the same, unshifted timeline.
 */
import type { EffectWindow } from '../effects/index.ts'
import { contentTicksAt } from '../evaluation/index.ts'
import { type Composition, isVisualClip, type RowEffect, type VisualClip } from '../items/index.ts'
import { TICKS_PER_SECOND, type Tick } from '../time.ts'
import { setClipEffects } from './clip-fields.ts'
import { findItemForEdit } from './find-item.ts'
import type { EditResult } from './project-edit.ts'
import { retimeEffect } from './retime-tracks.ts'
import { removeItems } from './timing/remove-items.ts'

export const minEffectWindowTicks = TICKS_PER_SECOND / 10

/** Turns an effect that lay on a row into the one effect of a clip, from where it was dropped. */
export function applyRowEffectToClip(
  project: Composition,
  effectId: string,
  clipId: string,
  atTicks: Tick,
): EditResult {
  const rowEffect = findItemForEdit(project, effectId).item
  if (rowEffect.kind !== 'effect') throw new Error(`Item ${effectId} is not a row effect`)
  const clip = findItemForEdit(project, clipId).item
  if (!isVisualClip(clip)) throw new Error(`An effect goes on a visual clip, not ${clipId}`)
  const window = effectWindowOn(clip, rowEffect, atTicks)
  const { project: remaining, dropped } = removeItems(project, [effectId])
  return { project: setClipEffects(remaining, clipId, [window]), dropped }
}

function effectWindowOn(clip: VisualClip, rowEffect: RowEffect, atTicks: Tick): EffectWindow {
  const { startTicks, durationTicks } = clip
  const endTicks = startTicks + durationTicks
  // Clamps the window to the clip. On a clip from 10 s to 14 s, a 3 s effect dropped at 12 s
  // covers 12 to 14, and one dropped at 9 s covers 10 to 12.
  const from = Math.min(endTicks, Math.max(startTicks, atTicks))
  const to = Math.min(endTicks, Math.max(from, atTicks + rowEffect.durationTicks))
  // A sliver under a tenth of a second, or a drop outside the clip, widens to the whole clip.
  const isWhole = to - from < minEffectWindowTicks || to - from === durationTicks
  const toContent = (ticks: Tick) => Math.round(contentTicksAt(clip, ticks - startTicks))
  // Keyframes are placed from the unclamped atTicks, so cutting or widening the window does not
  // move them.
  return {
    effect: retimeEffect(rowEffect.effect, (ticks) =>
      toContent(atTicks + ticks - rowEffect.contentInTicks),
    ),
    fromTicks: toContent(isWhole ? startTicks : from),
    toTicks: toContent(isWhole ? endTicks : to),
  }
}
