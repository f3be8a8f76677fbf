import type { Composition } from '@kavrix/editor-document'
import { useRef } from 'react'

import { reachableTimeOf } from '../../commands/index.ts'
import {
  contentXOf,
  type PointerPlace,
  type TimelineContext,
  useLatestTimeline,
  usePointerGesture,
} from '../state/index.ts'
import { clipEdgeTimes, seekTargetOf } from '../time/index.ts'

const edgesByProject = new WeakMap<Composition, number[]>()

function edgesOf(project: Composition): number[] {
  const edges = edgesByProject.get(project) ?? clipEdgeTimes(project)
  edgesByProject.set(project, edges)
  return edges
}

/** The time under the pointer; Alt or Meta keeps it from snapping to clips. */
export function pointedTimeOf(timeline: TimelineContext, pointer: PointerPlace) {
  const { host, scroller, pixelsPerSecond, duration } = timeline
  const time = contentXOf(scroller.current!, pointer.clientX) / pixelsPerSecond
  const edges = pointer.altKey || pointer.metaKey ? [] : edgesOf(host.project)
  return seekTargetOf(time, edges, { pixelsPerSecond, duration, fps: host.project.timeline.fps })
}

export function useSeeking() {
  const timeline = useLatestTimeline()
  const startGesture = usePointerGesture()
  const lastPlace = useRef<PointerPlace>(undefined)

  function seekTo(pointer: PointerPlace): number | null {
    lastPlace.current = pointer
    const { host } = timeline.current
    const { time, snappedX } = pointedTimeOf(timeline.current, pointer)
    host.run(() => host.editor?.seek(reachableTimeOf(host.project, time)))
    return snappedX
  }

  /** A click tells whole pixels only, and those may lie in the frame before the pressed one. */
  function pauseThere(click: PointerPlace): void {
    const { host } = timeline.current
    const { time } = pointedTimeOf(timeline.current, lastPlace.current ?? click)
    host.run(async () => {
      await host.editor?.pause()
      await host.editor?.seek(reachableTimeOf(host.project, time))
    })
  }

  function dragPlayhead(press: PointerPlace): void {
    const { store } = timeline.current
    startGesture(press, {
      cursor: 'grabbing',
      onMove: (pointer) => store.setSnapGuideline(seekTo(pointer)),
      onEnd: () => store.setSnapGuideline(null),
    })
  }

  return { seekTo, pauseThere, dragPlayhead }
}
