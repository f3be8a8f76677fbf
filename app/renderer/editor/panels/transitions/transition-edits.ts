import {
  type ProjectEdit,
  removeClipTransition,
  setTransition,
  type Transition,
} from '@kavrix/editor-document'

import { editOf, type EditorHost } from '../../host/index.ts'
import type { TransitionPresetItem } from '../presets/index.ts'
import { previewTransition, selectedCutOf, type TransitionCut } from './transition-cuts.ts'
import { applyTransitionPresetAtCut } from './transition-presets.ts'

/** The cuts that a change at `cut` reaches: with "apply to all", the main row's transitions too. */
export function cutsReachedFrom(
  cut: TransitionCut,
  cuts: readonly TransitionCut[],
  isForAll: boolean,
): TransitionCut[] {
  if (!isForAll || !cut.isOnMainRow) return [cut]
  return cuts.filter((other) => other === cut || (other.isOnMainRow && other.transition))
}

/** Without a transition, the cuts lose theirs. */
export function transitionsEdit(
  cuts: readonly TransitionCut[],
  transition: Transition | undefined,
): ProjectEdit {
  return editOf((project) =>
    cuts.reduce((changed, cut) => {
      if (transition) return setTransition(changed, cut.clipId, transition)
      return cut.transition ? removeClipTransition(changed, cut.clipId) : changed
    }, project),
  )
}

export async function chooseTransitionPreset(
  host: EditorHost,
  preset: TransitionPresetItem,
  cut: TransitionCut,
  reached: readonly TransitionCut[],
  isForAll: boolean,
): Promise<void> {
  const { clipId } = cut
  const isThere = cut.transition?.presetId === preset.id
  if (isThere && selectedCutOf(host, [cut])) return host.apply(transitionsEdit(reached, undefined))
  if (isThere && !(isForAll && cut.isOnMainRow)) {
    host.select({ kind: 'transition', clipId })
    return previewTransition(host, clipId)
  }
  const clipIds = reached.map((other) => other.clipId)
  return applyTransitionPresetAtCut(host, preset, clipId, clipIds)
}

/** Makes every cut of the main row like the selected one, or like the first with a transition. */
export function spreadTransition(host: EditorHost, cuts: readonly TransitionCut[]): void {
  const mainCuts = cuts.filter(({ isOnMainRow }) => isOnMainRow)
  const first = mainCuts.find(({ transition }) => transition)
  const source = selectedCutOf(host, cuts) ?? first
  if (first && source?.isOnMainRow) host.apply(transitionsEdit(mainCuts, source.transition))
}
