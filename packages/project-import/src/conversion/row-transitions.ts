/*
 * Puts the saved transitions of each row onto the converted items, as `transitionOut` of the item
 * before the cut. A row's items are first brought into playing order, then each transition is
 * matched to two neighbours, converted, widened by the gap between them and measured against the
 * room they have. Overlays and sounds are looked up in the conversion state by transition id, so
 * they must be there beforehand. A transition that cannot be placed is reported and left out, and
 * the others go on.
 */
import {
  isVisualClip,
  type Layer,
  type Tick,
  ticksToSeconds,
  type TimelineItem,
  type Transition,
  transitionHandleLimits,
} from '@kavrix/editor-document'

import { convertTransitionShader } from '../effects/index.ts'
import { errorMessageOf, type ImportIssueCode } from '../issues/index.ts'
import { expectSavedNumber, type SavedRecord, toTicks } from '../saved-values.ts'
import type { ConversionState } from './conversion-state.ts'
import { transitionInstanceOf } from './overlays/transition-companions.ts'
import { rowPathOf, type SavedRow } from './saved-rows.ts'

/**
 * One saved transition with its row; `note` reports under its path and adds the ids of the
 * transition and both clips.
 */
type Cut = {
  saved: SavedRecord
  row: SavedRow
  path: string
  note: (code: ImportIssueCode, message: string, details?: SavedRecord) => void
}

export function convertRowTransitions(state: ConversionState, layers: readonly Layer[]): void {
  for (const row of state.rows) {
    if (row.transitions.length === 0) continue
    // Relies on `layers` keeping the index of the saved rows.
    const layer = layers[row.index]!
    layer.clips = inPlayingOrder(layer.clips)
    // Built after the sorting, because the positions must match the new order. Placing a
    // transition does not move items, so they stay valid for the whole row.
    const positions = new Map<unknown, number>(layer.clips.map(({ id }, index) => [id, index]))
    for (const [index, saved] of row.transitions.entries()) {
      const path = `${rowPathOf(row.index)}.transitions[${index}]`
      const ids = { transitionId: saved.id, from: saved.startClipId, to: saved.endClipId }
      const note: Cut['note'] = (code, message, details) =>
        state.report({ code, path, message, details: { ...ids, ...details } })
      try {
        // NaN finds no item at all. With -1 the following position would be 0 and the first item
        // of the row would pass for the second clip.
        const position = positions.get(saved.startClipId) ?? NaN
        placeTransition(state, { saved, row, path, note }, layer.clips, position)
      } catch (error) {
        note('invalid-transition', `${errorMessageOf(error)}; transition omitted`)
      }
    }
  }
}

/** Where items overlap, their order is the order of drawing and must stay. */
function inPlayingOrder(items: TimelineItem[]): TimelineItem[] {
  // One item that is not visual is enough to leave the whole row as it was.
  if (!items.every(isVisualClip)) return items
  const sorted = items.toSorted((one, other) => one.startTicks - other.startTicks)
  // In start order, comparing neighbours is enough: if an item reaches into a later one, it also
  // reaches into the one right after it. Items that merely touch, such as 0 to 2 s and 2 to 4 s,
  // do not overlap.
  const overlaps = sorted.some((item, index) => {
    const previous = sorted[index - 1]
    return previous && item.startTicks < previous.startTicks + previous.durationTicks
  })
  return overlaps ? items : sorted
}

function placeTransition(
  state: ConversionState,
  cut: Cut,
  items: readonly TimelineItem[],
  position: number,
): void {
  const refuse = (message: string) => cut.note('transition-not-representable', message)
  const [first, second] = [items[position], items[position + 1]]
  const room = first && transitionHandleLimits(first, second, items[position - 1])
  if (!room || !isVisualClip(first) || second?.id !== cut.saved.endClipId) {
    return refuse('Transition adjacency is not representable')
  }
  // A `none` transition draws nothing by itself, but with an overlay it still has a picture and
  // must go on.
  if (cut.saved.transitionId === 'none' && !state.transitionOverlays.has(cut.saved.id)) {
    return checkPlainCut(cut, room.gapTicks)
  }
  const transition = convertTransition(state, cut)
  // Nothing to add here, as the shader conversion was given the reporter and tells the reason
  // itself.
  if (!transition) return
  // The window after the cut is counted from the first item's end, so it has to span the gap: 0.2
  // s and a gap of 0.4 s give 0.6 s. A negative gap shortens it, and one larger than the window
  // leads to the refusal below.
  transition.afterTicks += room.gapTicks
  if (transition.afterTicks < 0) return refuse('Transition window ends before its owning cut')
  addSound(state, cut, transition)
  const { beforeTicks, afterTicks } = transition
  // The room after the cut depends on how much is used before it, so the second limit is a
  // function.
  if (beforeTicks > room.maxBeforeTicks || afterTicks > room.maxAfterTicks(beforeTicks)) {
    return refuse('Transition windows exceed adjacent media handles')
  }
  first.transitionOut = transition
}

/** The older editor cut in the middle of such a window, wherever the clips met. */
function checkPlainCut({ saved, note }: Cut, gapTicks: Tick): void {
  const before = toTicks(expectSavedNumber(saved.inDuration, 'transition in duration'))
  const after = toTicks(expectSavedNumber(saved.outDuration, 'transition out duration'))
  if (before === after && gapTicks === 0) return
  // The middle of the window, counted from the first clip's end. With 0.2 s before, 0.2 s after
  // and a gap of 0.4 s it lies at (0.2 + 0.4 - 0.2) / 2 = 0.2 s.
  const cutSeconds = ticksToSeconds((after + gapTicks - before) / 2)
  const window = `window ${ticksToSeconds(before)} s before, ${ticksToSeconds(after)} s after, gap ${ticksToSeconds(gapTicks)} s`
  note(
    'transition-cut-off-centre',
    `A none transition without an overlay cuts ${cutSeconds.toFixed(3)} s after the first clip's end (${window}); native keeps the clips' own cut`,
    { cutSeconds },
  )
}

function convertTransition(
  state: ConversionState,
  { saved, row, path }: Cut,
): Transition | undefined {
  const overlay = state.transitionOverlays.get(saved.id)
  // Compared by identity, so `state.resolvedMainRow` must be the very object from `state.rows`.
  const placement = row === state.resolvedMainRow ? 'top' : 'layer'
  const transition = convertTransitionShader(
    saved,
    path,
    state.report,
    overlay && { ...overlay, placement },
  )
  const presetId = transitionInstanceOf(state, saved.id)?.presetId
  return transition && typeof presetId === 'string' ? { ...transition, presetId } : transition
}

function addSound(state: ConversionState, { saved, row, note }: Cut, transition: Transition): void {
  const sound = state.transitionSounds.get(saved.id)
  if (!sound) return
  transition.sound = sound
  // Reported only when the mute changes what is heard; a sound that was muted already stays silent
  // either way.
  if (row.muted && !sound.muted) {
    note(
      'transition-sound-row-mute',
      'The transition row is muted but the overlay companion row was not; native mutes the owned sound with the transition row',
    )
  }
}
