/*
 * Turns pointer events into selecting, moving and resizing a source on the canvas. A press is
 * mapped to canvas pixels, matched to a source and grip and kept as the drag; later moves send the
 * composer a rectangle worked out from it. The selected rectangle goes to the store, while the
 * drag itself stays in the closure.
 */
import type { PointerEvent } from 'react'

import {
  draggedRect,
  type Grip,
  gripAt,
  type PixelRect,
  type Point,
  type SourceName,
} from '../geometry/index.ts'
import type { Composer } from './composer.ts'
import type { RecorderStore } from './recorder-state.ts'

const CURSORS: Record<Grip, string> = {
  nw: 'nwse-resize',
  se: 'nwse-resize',
  ne: 'nesw-resize',
  sw: 'nesw-resize',
  body: 'grab',
}

type OverlayDrag = { name: SourceName; grip: Grip; rect: PixelRect; from: Point }

/** Selects, moves and resizes the two sources between segments. */
export function createStagePointer(composer: Composer, store: RecorderStore) {
  const { canvas } = composer
  let drag: OverlayDrag | undefined

  function clientToCanvasPoint({ clientX, clientY }: PointerEvent): Point {
    const { left, top, width, height } = canvas.getBoundingClientRect()
    return {
      x: ((clientX - left) / width) * canvas.width,
      y: ((clientY - top) / height) * canvas.height,
    }
  }

  const isSelectable = () => store.get().streamsReady && store.get().phase !== 'recording'

  function hitAt(from: Point): OverlayDrag | undefined {
    if (!isSelectable()) return undefined
    // The first source with a grip at the point wins, so the composer's order settles overlaps.
    for (const source of composer.movableSources()) {
      const grip = gripAt(source.rect, from)
      if (grip) return { ...source, grip, from }
    }
    return undefined
  }

  return {
    onPointerDown(event: PointerEvent): void {
      if (event.button !== 0) return
      drag = hitAt(clientToCanvasPoint(event))
      store.set({ selectedOverlayPx: drag?.rect })
      if (drag) event.currentTarget.setPointerCapture(event.pointerId)
    },
    onPointerMove(event: PointerEvent<HTMLElement>): void {
      const point = clientToCanvasPoint(event)
      if (drag && isSelectable()) {
        // Travel counts from the press, not from the last move, because the drag keeps its
        // starting rectangle: pressed at x 100 and now at 130, the source is 30 from where it
        // began.
        const travel = { x: point.x - drag.from.x, y: point.y - drag.from.y }
        return composer.moveSource(drag.name, draggedRect(drag.rect, drag.grip, travel, canvas))
      }
      const hit = hitAt(point)
      event.currentTarget.style.cursor = hit ? CURSORS[hit.grip] : 'default'
    },
    onPointerUp: () => void (drag = undefined),
    deselectOverlay: () => store.set({ selectedOverlayPx: undefined }),
  }
}
