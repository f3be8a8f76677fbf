/*
 * Drags clips over the timeline and edits the project only on release. Pointer moves and scrolling
 * both lead to `follow`, which turns the latest pointer place into a `MoveStep` and shows it
 * through the store as held clip, merge target and preview. The step kept in the closure is what
 * `onRelease` applies, while `onEnd` takes down the listeners and the drag state.
 */
import { applyRowEffectToClip, deepEqual, type Tick, ticksToSeconds } from '@kavrix/editor-document'
import type { RefObject } from 'react'

import { isInProject } from '../../host/index.ts'
import {
  contentXOf,
  playheadSecondsOf,
  type PointerGesture,
  type PointerPlace,
  type TimelineContext,
  type TimelineDragPreview,
} from '../state/index.ts'
import { startAutoScroll } from './auto-scroll.ts'
import {
  effectDropTarget,
  leavesInPlace,
  movedStartOf,
  type MoveGround,
  moveGroundOf,
  type MovePlan,
  movePreviewOf,
  planClipMove,
  planTimelineMove,
} from './plan-move.ts'
import { rowAtClientY } from './row-hit.ts'

type MoveStep = {
  ground: MoveGround
  plan: MovePlan
  preview?: TimelineDragPreview
  startTicks: Tick
  /** The clip that would take the moved row effect. */
  mergeInto?: string
}

export function createMoveGesture(
  timeline: RefObject<TimelineContext>,
  press: PointerPlace,
  clipId: string,
  ids: readonly string[],
): PointerGesture {
  const { host, store } = timeline.current
  const scroller = timeline.current.scroller.current!
  const rowsArea = timeline.current.rowsArea.current!
  const secondsAt = (clientX: number) =>
    contentXOf(scroller, clientX) / timeline.current.pixelsPerSecond
  const fromSeconds = secondsAt(press.clientX)
  const fromY = press.clientY + rowsArea.scrollTop
  let pointer: PointerPlace | undefined
  let step: MoveStep | undefined

  function follow(): void {
    if (!pointer) return
    const { pixelsPerSecond } = timeline.current
    // Compared by identity: when the project is replaced during the drag, ground, plan and preview
    // are worked out afresh.
    const isCurrent = step?.ground.project === host.project
    const ground = isCurrent ? step!.ground : moveGroundOf(host.project, clipId, ids)
    if (!ground) return
    const seconds = secondsAt(pointer.clientX)
    // A clip that starts at 2 s and is pulled 3 s to the left gets a travel of -2, so it stops at
    // zero.
    const travel = Math.max(seconds - fromSeconds, -ticksToSeconds(ground.item.startTicks))
    const snapping = { playhead: playheadSecondsOf(host), pixelsPerSecond }
    const startTicks = movedStartOf(ground, travel, pointer.altKey ? undefined : snapping)
    const hit = rowAtClientY(rowsArea, pointer.clientY)
    const plan = planClipMove(ground, startTicks, hit)
    const isSamePlan = isCurrent && deepEqual(plan, step!.plan)
    // A preview runs the whole edit, so the last one is kept until the plan differs.
    const preview = isSamePlan ? step!.preview : movePreviewOf(ground, plan)
    const mergeInto =
      ground.item.kind === 'effect' ? effectDropTarget(ground.rows, hit, seconds) : undefined
    step = { ground, plan, preview, startTicks, mergeInto }

    // The held clip follows the pointer without snapping. Adding `scrollTop` makes rows that
    // scroll by under a resting pointer count as vertical travel.
    const offset = { x: travel * pixelsPerSecond, y: pointer.clientY + rowsArea.scrollTop - fromY }
    store.setHeldClip({ kind: 'move', clipId, offset })
    store.setEffectIntegrationTarget(mergeInto)
    store.setDragPreview(mergeInto ? undefined : preview)
  }

  const stopAutoScroll = startAutoScroll(scroller, rowsArea, () => pointer)
  // Scroll events do not bubble, so `capture` is needed to hear elements that scroll inside the
  // area.
  rowsArea.addEventListener('scroll', follow, { capture: true, passive: true })

  return {
    cursor: 'grabbing',
    onMove(next) {
      if (!pointer) {
        const travel = [next.clientX - press.clientX, next.clientY - press.clientY]
        // Up to one pixel on both axes still counts as a click: `pointer` stays unset, `follow`
        // returns early and a release changes nothing.
        if (travel.every((pixels) => Math.abs(pixels) <= 1)) return
        store.setDragging(ids)
      }
      pointer = next
      follow()
    },
    onEnd() {
      stopAutoScroll()
      rowsArea.removeEventListener('scroll', follow, { capture: true })
      store.endDrag()
    },
    onRelease() {
      if (!step || !isInProject(host, [clipId])) return
      const { ground, plan, preview, startTicks, mergeInto } = step
      host.run(() => {
        if (mergeInto) {
          host.apply((project) => applyRowEffectToClip(project, clipId, mergeInto, startTicks))
        } else if (preview && !leavesInPlace(ground, plan)) {
          // Planned again on the project that `apply` hands in; the previewed project is not
          // stored.
          host.apply((project) => planTimelineMove(project, clipId, ids, plan))
        }
      })
    },
  }
}
