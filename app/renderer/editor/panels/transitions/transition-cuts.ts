/*
 * Finds the places where a transition can sit between two neighbouring clips, picks the one that
 * the panel should work on, and plays a transition back. The list is derived from the project at
 * each call, so a cut describes that project and goes stale after an edit. A cut is known by the
 * id of the clip before it, which is also what a transition selection holds.
 */
import {
  allLayers,
  type Composition,
  isVisualClip,
  itemDurationTicks,
  mainLayerOf,
  type Tick,
  ticksToSeconds,
  type Transition,
  transitionHandleLimits,
} from '@kavrix/editor-document'

import { observedTicksOf } from '../../canvas/interaction/index.ts'
import { playStretch } from '../../commands/index.ts'
import { type EditorHost, newestProjectOf } from '../../host/index.ts'

const LONGEST_TRANSITION_SECONDS = 5

export type TransitionCut = {
  isOnMainRow: boolean
  /** The clips before and after the cut. */
  clipId: string
  nextId: string
  cutTicks: Tick
  shorterClipSeconds: number
  transition: Transition | undefined
}

export function transitionCuts(project: Composition): TransitionCut[] {
  const mainRowId = mainLayerOf(project)?.id
  return allLayers(project).flatMap(({ id, clips }) =>
    clips.flatMap((clip, index): TransitionCut | [] => {
      const next = clips[index + 1]
      // The last clip of a row has no neighbour; the empty array makes `flatMap` drop the pair.
      if (!next || !isVisualClip(clip) || !transitionHandleLimits(clip, next)) return []
      return {
        isOnMainRow: id === mainRowId,
        clipId: clip.id,
        nextId: next.id,
        cutTicks: next.startTicks,
        shorterClipSeconds: ticksToSeconds(Math.min(clip.durationTicks, itemDurationTicks(next))),
        transition: clip.transitionOut,
      }
    }),
  )
}

/**
 * Given a list of one cut, this also answers whether that cut is the selected one.
 */
export function selectedCutOf({ selection }: EditorHost, cuts: readonly TransitionCut[]) {
  return selection.kind === 'transition'
    ? cuts.find(({ clipId }) => clipId === selection.clipId)
    : undefined
}

/** The selected cut, else the one nearest the playhead: at a selected clip, or on the main row. */
export function cutForSelection(
  host: EditorHost,
  cuts: readonly TransitionCut[],
): TransitionCut | undefined {
  const playhead = observedTicksOf(host.editor)
  const distanceOf = ({ cutTicks }: TransitionCut) => Math.abs(cutTicks - playhead)
  // Sorting a copy leaves the caller's order alone. With the playhead at 5 seconds, a cut at 4
  // comes before one at 8, so a selected clip that touches both yields the first.
  const nearest = cuts.toSorted((a, b) => distanceOf(a) - distanceOf(b))
  const ids = new Set(host.selection.kind === 'items' ? host.selection.ids : [])
  return (
    selectedCutOf(host, cuts) ??
    nearest.find(({ clipId, nextId }) => ids.has(clipId) || ids.has(nextId)) ??
    nearest.find(({ isOnMainRow }) => isOnMainRow)
  )
}

export function maxTransitionSeconds({ shorterClipSeconds }: TransitionCut): number {
  // Clips of 3 and 1.5 seconds allow 2 × 1.5 = 3 seconds; clips of 4 and 6 would allow 8, which is
  // capped at 5.
  return Math.min(LONGEST_TRANSITION_SECONDS, 2 * shorterClipSeconds)
}

export async function previewTransition(host: EditorHost, clipId: string): Promise<void> {
  const { editor } = host
  // Looks in the newest project, because a transition applied just before may not be in
  // `host.project` yet.
  const cut = transitionCuts(newestProjectOf(host)).find((cut) => cut.clipId === clipId)
  if (!editor || !cut?.transition) return
  const { beforeTicks, afterTicks } = cut.transition
  // A cut at 4 seconds with half a second on either side plays from 3.5 for 1 second.
  const start = ticksToSeconds(cut.cutTicks - beforeTicks)
  await playStretch(editor, start, ticksToSeconds(beforeTicks + afterTicks))
}
