/*
 * Finds the effect that the current selection offers for editing, and builds the edits that
 * replace or remove it. A target is a snapshot: the edits use its kind and item id to reach the
 * item in the project they are given, and take the new effect separately.
 */
import {
  type Composition,
  type Effect,
  findClipOnLayers,
  isVisualClip,
  type ProjectEdit,
  removeItems,
  setClipEffects,
  setEffectItemEffect,
} from '@kavrix/editor-document'

import { editOf, type EditorHost, emptySelection, singleSelectedItem } from '../../host/index.ts'

/** A row effect, or a clip's first effect window. */
export type EffectTarget = { kind: 'row' | 'clip'; itemId: string; effect: Effect }

export function effectTargetOf(host: EditorHost): EffectTarget | undefined {
  const item = singleSelectedItem(host)?.item
  if (item?.kind === 'effect') return { kind: 'row', itemId: item.id, effect: item.effect }
  const effect = item && isVisualClip(item) ? item.effects?.[0]?.effect : undefined
  return item && effect && { kind: 'clip', itemId: item.id, effect }
}

/**
 * Swaps the effect of the first window and keeps its ticks: A at 0–100 and B at 100–200, given C,
 * become C at 0–100 and B at 100–200. Throws when the clip has lost its effects since the target
 * was taken.
 */
function replaceFirstClipEffect(project: Composition, clipId: string, effect: Effect): Composition {
  const item = findClipOnLayers(project, clipId)?.item
  const [first, ...others] = (item && isVisualClip(item) && item.effects) || []
  if (!first) throw new Error(`Clip ${clipId} has no effect`)
  return setClipEffects(project, clipId, [{ ...first, effect }, ...others])
}

export function targetEffectEdit({ kind, itemId }: EffectTarget, effect: Effect): ProjectEdit {
  const set = kind === 'row' ? setEffectItemEffect : replaceFirstClipEffect
  return editOf((project) => set(project, itemId, effect))
}

export function removeTargetEffect(host: EditorHost, { kind, itemId }: EffectTarget): void {
  // Clears every window of the clip, not just the first, and leaves the clip selected. A row
  // effect is an item of its own, so its removal also has to empty the selection.
  if (kind === 'clip') return host.apply(editOf((project) => setClipEffects(project, itemId, [])))
  host.apply((project) => removeItems(project, [itemId]))
  host.select(emptySelection)
}
