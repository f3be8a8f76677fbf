/*
 * Chains edits into one and then tries to put back transitions lost on the way. Each edit receives
 * the project left by the one before, while the dropped transitions pile up in a list. Afterwards
 * the entries marked as separated are compared between the original and the final project, and
 * whatever is not restored is reported as dropped.
 */
import { type Composition, isVisualClip } from '../items/index.ts'
import { findClipOnLayers } from './find-item.ts'
import { replaceLayerItems } from './map-items.ts'
import type { DroppedTransition, ProjectEdit } from './project-edit.ts'
import { fitTransitionAt, isSameMeeting, meetingAfter } from './reconcile-transitions.ts'

/**
 * One edit that runs several in order. Clips that move one after another part for a moment; the
 * transitions lost by that come back when the clips meet again as before.
 */
export function composeEdits(edits: readonly ProjectEdit[]): ProjectEdit {
  return (original) => {
    let project = original
    const allDropped: DroppedTransition[] = []
    for (const edit of edits) {
      const result = edit(project)
      project = result.project
      allDropped.push(...result.dropped)
    }
    // This waits for the last edit, since a later one may mend what an earlier one parted. If a
    // clip was dropped twice, the first entry that fits wins; the next finds a transition in place
    // and stays dropped.
    const dropped: DroppedTransition[] = []
    for (const entry of allDropped) {
      const restored = restoreTransition(original, project, entry)
      if (restored) project = restored
      else dropped.push(entry)
    }
    return { project, dropped }
  }
}

function restoreTransition(
  original: Composition,
  project: Composition,
  { clipId, transition, reason }: DroppedTransition,
): Composition | undefined {
  if (reason !== 'separated') return undefined
  const earlier = meetingOf(original, clipId)
  const current = meetingOf(project, clipId)
  if (!earlier || !current || current.clip.transitionOut) return undefined
  // The gap must match to the tick: clips that touched before and end up 1 tick apart stay without
  // their transition.
  if (!isSameMeeting(earlier.meeting, current.meeting)) return undefined
  const { layer, clip, index } = current
  const fitted = fitTransitionAt(layer.clips, index, transition)
  if (!fitted) return undefined
  return replaceLayerItems(
    project,
    layer.id,
    layer.clips.with(index, { ...clip, transitionOut: fitted }),
  )
}

/**
 * Only items directly on a row have a meeting, so a clip inside a group gives undefined, as does
 * the last one of a row.
 */
function meetingOf(project: Composition, clipId: string) {
  const found = findClipOnLayers(project, clipId)
  if (!found || !isVisualClip(found.item)) return undefined
  const { layer, item: clip } = found
  const index = layer.clips.indexOf(clip)
  const meeting = meetingAfter(layer.clips, index)
  return meeting && { layer, clip, index, meeting }
}
