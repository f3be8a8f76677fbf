/*
 * Draws the bands of the selected clip's stacked layout and a handle on each line between two of
 * them. A press fixes the limits, each move shows a draft of the edit through the host, and the
 * release commits it and hands over the new boundaries to be remembered. Nothing is drawn when the
 * row is locked, the clip is off screen or its bands no longer touch.
 */
import { moveLayoutBoundary } from '@kavrix/editor-document'
import { type PointerEvent, useRef, useState } from 'react'

import { projectPointOf } from '../canvas/geometry/index.ts'
import { usePointerDrag } from '../canvas/interaction/index.ts'
import { commitDraft, draftEdit, editOf, type EditorHost } from '../host/index.ts'
import {
  areStacked,
  bandsOf,
  isFramingLocked,
  layoutOfClip,
  useFramedClip,
  useIsOnScreen,
} from './edits/index.ts'
import { layoutPreferences } from './preferences/index.ts'

/** Of the display's height. */
const minimumCellShare = 0.08

/** The lines between the bands of a selected stacked layout, each of which can be dragged. */
export function LayoutBoundaries({ host, scale }: { host: EditorHost; scale: number }) {
  const container = useRef<HTMLDivElement>(null)
  const [dragged, setDragged] = useState<{ index: number; y: number }>()
  const startDrag = usePointerDrag()
  const clip = useFramedClip(host)
  const isOnScreen = useIsOnScreen(host, clip)
  const layout = clip && layoutOfClip(clip)
  const { selection, project } = host
  // The early returns stay below the hooks, which React needs to run in the same order on every
  // render.
  if (!clip || !isOnScreen || !layout?.stacked || isFramingLocked(project)) return null
  const bands = bandsOf(clip)
  if (selection.kind !== 'items' || !selection.ids.includes(clip.id) || !areStacked(bands))
    return null
  const boundaries = bands.slice(0, -1).map(({ bottom }) => bottom)

  const press = (event: PointerEvent, index: number) => {
    event.stopPropagation()
    if (event.button !== 0) return
    const cover = container.current!
    const upper = bands[index]!
    // Both neighbours are taken from the render in which the press began, so the limits do not
    // shift while drafts change the clip.
    const lower = bands[index + 1]!
    const least = minimumCellShare * project.display.height
    // The edit names placements, not band positions, because the clip's own box need not be the
    // top band.
    const moveTo = (y: number) =>
      editOf((now) => moveLayoutBoundary(now, clip.id, upper.placement, lower.placement, y))
    let y = upper.bottom
    startDrag(event, {
      onMove(move) {
        const pointed = projectPointOf(move.event, cover, scale).y
        // With two bands of 960 on a display 1920 high, y stays between 153.6 and 1766.4.
        y = Math.min(Math.max(pointed, upper.top + least), lower.bottom - least)
        setDragged({ index, y })
        draftEdit(host, moveTo(y))
      },
      onEnd(outcome) {
        setDragged(undefined)
        // Only the dragged boundary is replaced. In a display 1920 high, a release at 480 is kept
        // as 0.25, which holds for other display sizes too.
        const splits = boundaries
          .with(index, y)
          .map((boundary) => boundary / project.display.height)
        // A cancelled drag, or one that ends where it began, passes no edit. Remembering replaces
        // the layout's whole entry, so the remembered regions are applied to the template first;
        // otherwise a moved boundary would reset them.
        commitDraft(
          host,
          outcome === 'released' && y !== upper.bottom ? moveTo(y) : undefined,
          () => layoutPreferences.remember(layoutPreferences.appliedTo(layout), splits),
        )
      },
    })
  }

  return (
    <div ref={container} className="pointer-events-none absolute inset-0">
      {bands.map(({ placement, top, bottom }) => (
        <div
          key={placement}
          className="absolute inset-x-0 border border-dashed border-white/50"
          style={{ top: top * scale, height: (bottom - top) * scale }}
        />
      ))}
      {boundaries.map((y, index) => (
        <div
          key={index}
          role="separator"
          aria-orientation="horizontal"
          className="pointer-events-auto absolute inset-x-2 grid h-4 -translate-y-1/2 cursor-row-resize touch-none place-items-center"
          style={{ top: (dragged?.index === index ? dragged.y : y) * scale }}
          onPointerDown={(event) => press(event, index)}
          onClick={(event) => event.stopPropagation()}
        >
          <div className="pointer-events-none absolute -inset-x-2 h-0.5 bg-main-solid" />
          <div className="relative h-2 w-10 rounded-full border-[1.5px] border-main-solid bg-white shadow-small" />
        </div>
      ))}
    </div>
  )
}
