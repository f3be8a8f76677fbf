/*
 * Puts a transition on the cut after a top-level clip, or takes one off again. Both edits return a
 * new composition and throw when they cannot be carried out. Setting one needs the clip's place in
 * its row, because the room for it depends on the neighbours; removing one changes the clip alone.
 */
import { transitionHandleLimits } from '../composition/index.ts'
import type { Transition } from '../effects/index.ts'
import { type Composition, isVisualClip } from '../items/index.ts'
import { findItemForEdit } from './find-item.ts'
import { replaceLayerItems, updateClip } from './map-items.ts'
import { fitTransitionAt, withoutTransition } from './reconcile-transitions.ts'

/** Sets how a clip gives way to the next one, as far as the two have room for it. */
export function setTransition(
  project: Composition,
  clipId: string,
  transition: Transition,
): Composition {
  const { layer, root, item } = findItemForEdit(project, clipId)
  if (item !== root || !isVisualClip(item)) {
    throw new Error('A transition sits on a top-level visual clip')
  }
  const index = layer.clips.indexOf(item)
  if (!transitionHandleLimits(item, layer.clips[index + 1])) {
    throw new Error(`Clip ${clipId} meets no visual clip to transition into`)
  }
  // What is stored may be shorter than what was asked for: with 10 ticks wanted after the cut and
  // room for 6, it keeps 6.
  const fitted = fitTransitionAt(layer.clips, index, transition)
  if (!fitted) throw new Error(`The clips at ${clipId}'s cut leave no room for a transition`)
  const clips = layer.clips.with(index, { ...item, transitionOut: fitted })
  return replaceLayerItems(project, layer.id, clips)
}

export function removeClipTransition(project: Composition, clipId: string): Composition {
  return updateClip(project, clipId, (clip) => {
    if (!isVisualClip(clip) || !clip.transitionOut) {
      throw new Error(`Clip ${clipId} has no transition`)
    }
    return withoutTransition(clip)
  })
}
