/*
 * Plans the items of a row: clips, groups of clips and effects that cover the whole display.
 * planVisualItem and planGroupItem call each other, so groups may be nested to any depth, each
 * passing its time, scale and palette down to its children.
 */
import {
  type GroupChild,
  type GroupItem,
  itemDurationTicks,
  type RowEffect,
  type Tick,
  ticksToSeconds,
} from '@kavrix/editor-document'

import { activeEffectOf } from './active-effects.ts'
import type { PlannedAdjustment, PlannedClip, PlannedGroup } from './frame-plan.ts'
import { keyframedGroup } from './keyframed-items.ts'
import { planClipItem } from './plan-clip.ts'
import { planOverlay } from './plan-overlay.ts'
import {
  addEffectShader,
  type ItemScope,
  type PlanningContext,
  sourceKey,
} from './planning-context.ts'
import { displayBoxOf } from './scales.ts'

function planGroupItem(
  context: PlanningContext,
  stored: GroupItem,
  startTicks: Tick,
  { factor, palette, layerId }: ItemScope,
): PlannedGroup | undefined {
  // Timeline time of the group's time zero. A group at 5 s with a contentIn of 1 s has its origin
  // at 4 s, so at 6.5 s its own time is 2.5 s.
  const origin = startTicks - stored.contentInTicks
  const groupTicks = context.timeTicks - origin
  const group = keyframedGroup(stored, groupTicks)
  // Scales multiply through nested groups, so sources are requested as large as they are finally
  // drawn; a negative scale counts as 0.
  const inner = {
    factor: factor * Math.max(0, group.transform.scale ?? 1),
    palette: group.palette?.slots ?? palette,
  }
  const children = group.children.flatMap((child) => {
    const { startTicks: from } = child
    if (groupTicks < from || groupTicks >= from + itemDurationTicks(child)) return []
    return planVisualItem(context, child, origin + from, inner) ?? []
  })
  // A group with no child to show is dropped altogether, so it is not drawn empty.
  return children.length > 0 ? { kind: 'group', layerId, group, children } : undefined
}

/** Nothing for what has no picture: sound, hidden items, groups with nothing to show. */
export function planVisualItem(
  context: PlanningContext,
  item: GroupChild,
  startTicks: Tick,
  scope: ItemScope,
): PlannedClip | PlannedGroup | undefined {
  // A hidden group takes its children with it, as they are not visited.
  if (item.kind === 'audio' || item.hidden) return undefined
  return item.kind === 'group'
    ? planGroupItem(context, item, startTicks, scope)
    : planClipItem(context, item, startTicks, scope)
}

export function planRowEffect(
  context: PlanningContext,
  { id, effect, startTicks, durationTicks, contentInTicks }: RowEffect,
  layerId: string,
  factor: number,
): PlannedAdjustment {
  // Keyframes follow the trimmed content time, while the overlay below starts afresh with the item
  // itself.
  const contentTicks = contentInTicks + context.timeTicks - startTicks
  const active = activeEffectOf(effect, contentTicks)
  addEffectShader(context, effect.shader)
  const use = effect.overlay && {
    ...effect.overlay,
    key: sourceKey(id, 'overlay'),
    id,
    kind: 'video' as const,
    mode: effect.overlay.fit,
    startTicks,
    durationTicks,
  }
  // Padding is rounded up to whole units so that the effect does not get less room than it asks
  // for.
  return {
    kind: 'adjustment',
    layerId,
    effect: { ...active, padding: Math.ceil(active.padding) },
    effectSeconds: ticksToSeconds(contentTicks),
    overlay: use && planOverlay(context, use, displayBoxOf(context.project.display), factor),
  }
}
