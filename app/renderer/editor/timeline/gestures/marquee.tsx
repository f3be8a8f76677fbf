/*
 * Draws a selection rectangle from a press on empty rows and selects the clips under it on
 * release. The grid's pointer handlers start it through the ref. Each move rebuilds the rectangle
 * from the press point, corrected for scrolling since then. Only the drawing is cut to the visible
 * area; the search uses the full rectangle, so clips that have scrolled out of view still count.
 */
import { secondsToTicks } from '@kavrix/editor-document'
import { type PointerEvent, type Ref, useImperativeHandle, useState } from 'react'

import { timelineRows } from '../rows/index.ts'
import {
  contentXOf,
  overlapsSpan,
  type PointerPlace,
  type TimelineContext,
  useLatestTimeline,
  usePointerGesture,
} from '../state/index.ts'
import { extendsSelection } from './clip-gestures.tsx'
import { rowElementsIn } from './row-hit.ts'

const ACTIVE_FROM_PX = 4

/** On the screen. */
type Edges = { left: number; top: number; right: number; bottom: number }

/** Asks the document, since most clips are not mounted. */
function clipsWithin(timeline: TimelineContext, edges: Edges): string[] {
  const { host, pixelsPerSecond, scroller, rowsArea } = timeline
  // At 50 pixels per second, a content position of 300 is 6 s, which is then turned into ticks.
  const ticksAt = (x: number) => secondsToTicks(contentXOf(scroller.current!, x) / pixelsPerSecond)
  const span = { fromTicks: ticksAt(edges.left), toTicks: ticksAt(edges.right) }
  const elements = rowElementsIn(rowsArea.current!)
  return timelineRows(host.project).flatMap(({ layer }, index) => {
    // Rows are paired with their elements by index, so both lists must be in the same order. A row
    // without an element is passed over.
    const row = elements[index]?.getBoundingClientRect()
    // Locked layers give nothing, and a row that merely touches the rectangle's edge is not hit.
    if (!row || layer.locked || row.top >= edges.bottom || row.bottom <= edges.top) return []
    return layer.clips.filter((clip) => overlapsSpan(clip, span)).map(({ id }) => id)
  })
}

function clippedTo(edges: Edges, scroller: HTMLElement, rowsArea: HTMLElement): Edges {
  const across = scroller.getBoundingClientRect()
  const down = rowsArea.getBoundingClientRect()
  return {
    left: Math.max(edges.left, across.left),
    right: Math.min(edges.right, across.right),
    top: Math.max(edges.top, down.top),
    bottom: Math.min(edges.bottom, down.bottom),
  }
}

export type MarqueeHandle = {
  /** `onSelect` is called when the press became a selection and not a click. */
  start: (press: PointerEvent, onSelect: () => void) => void
}

export function Marquee({ ref }: { ref: Ref<MarqueeHandle> }) {
  const timeline = useLatestTimeline()
  const startGesture = usePointerGesture()
  const [shown, setShown] = useState<Edges>()

  function start(press: PointerEvent, onSelect: () => void): void {
    const scroller = timeline.current.scroller.current!
    const rowsArea = timeline.current.rowsArea.current!
    const isAdding = extendsSelection(press)
    // Includes the scroll, so the corner stays on the content: a press at 400 with scroll 100 is
    // kept as 500, and once the scroll is 250 the corner is drawn from 250.
    const origin = { x: press.clientX + scroller.scrollLeft, y: press.clientY + rowsArea.scrollTop }
    let edges: Edges | undefined
    function onMove({ clientX, clientY }: PointerPlace): void {
      const x = origin.x - scroller.scrollLeft
      const y = origin.y - rowsArea.scrollTop
      // Below 4 px the press is still a click. Once `edges` is set the test no longer applies, so
      // moving back to the start does not undo the marquee.
      if (!edges && Math.hypot(clientX - x, clientY - y) < ACTIVE_FROM_PX) return
      edges = {
        left: Math.min(x, clientX),
        right: Math.max(x, clientX),
        top: Math.min(y, clientY),
        bottom: Math.max(y, clientY),
      }
      setShown(clippedTo(edges, scroller, rowsArea))
    }
    function onRelease(): void {
      // No rectangle was begun, so the selection is left to the click.
      if (!edges) return
      const { selection, select } = timeline.current.host
      // Whether to add is judged at the press, but what to add to is read at release. The set
      // drops repeats: a and b joined with b and c give a, b, c. Without a modifier, a rectangle
      // over no clip empties the selection.
      const earlier = isAdding && selection.kind === 'items' ? selection.ids : []
      const ids = new Set([...earlier, ...clipsWithin(timeline.current, edges)])
      select({ kind: 'items', ids: [...ids] })
      onSelect()
    }
    startGesture(press, { cursor: 'default', onMove, onRelease, onEnd: () => setShown(undefined) })
  }
  useImperativeHandle(ref, () => ({ start }))

  if (!shown) return null
  const { left, top, right, bottom } = shown
  return (
    <div
      className="pointer-events-none fixed z-30 rounded-[3px] border border-main bg-main/15"
      style={{ left, top, width: right - left, height: bottom - top }}
    />
  )
}
