/*
 * Carries pointer input on the canvas through to the host. A press is tested against the boxes of
 * the session's project: a hit updates the selection and starts a move of its unlocked boxes, and
 * a miss starts a marquee. Presses on frame handles enter through pressHandle, and both routes end
 * in follow, which drafts an edit as the pointer moves and commits the last one when the drag
 * ends. The feedback state is set along the way for the overlay to draw and is cleared at the end.
 */
import type { ProjectEdit } from '@kavrix/editor-document'
import { type PointerEvent, type RefObject, useState } from 'react'

import {
  commitDraft,
  editOf,
  type EditorHost,
  type EditorSelection,
  emptySelection,
  isInProject,
} from '../../host/index.ts'
import type { NativeEditorSession } from '../../session/index.ts'
import {
  boundsOf,
  type CanvasBox,
  canvasBoxesAt,
  canvasGuideLines,
  type ClientPoint,
  hitTestBoxes,
  itemsInCell,
  projectPointOf,
  type RotatedBox,
} from '../geometry/index.ts'
import { observedTicksOf, usePointerDrag } from '../interaction/index.ts'
import {
  type CanvasGesture,
  type GestureStep,
  type Grip,
  idsInMarquee,
  moveGesture,
  rotateGesture,
  scaleGesture,
  wrapGesture,
} from './gestures.ts'
import type { FrameHandle } from './selection-frames.tsx'

/** Both in screen pixels. */
const canvasDragThreshold = 5
const SNAP_DISTANCE = 8

/**
 * What is drawn while a gesture runs; an empty object means that there is nothing to show.
 */
export type GestureFeedback = Omit<GestureStep, 'change'> & { marquee?: RotatedBox }

type ItemSelection = Extract<EditorSelection, { kind: 'items' }>

/**
 * Any other kind of selection reads as no items, so callers can use ids without checking the kind.
 */
export function itemSelectionOf(selection: EditorSelection): ItemSelection {
  return selection.kind === 'items' ? selection : { kind: 'items', ids: [] }
}

function selectionAfterPress(
  { ids, cell }: ItemSelection,
  hit: CanvasBox,
  isToggling: boolean,
): ItemSelection {
  const { id } = hit.item
  const isSelected = ids.includes(id)
  // Toggling works on whole items: a selected cell is dropped from the result, even when the press
  // lands on a cell.
  if (isToggling) {
    return { kind: 'items', ids: isSelected ? ids.filter((other) => other !== id) : [...ids, id] }
  }
  if (hit.cell !== undefined) return { kind: 'items', ids: [id], cell: hit.cell }
  // Pressing one of several selected items keeps them all, so that they can be dragged together.
  // If a cell was selected, the press goes back to the item as a whole.
  return { kind: 'items', ids: isSelected && cell === undefined ? ids : [id] }
}

/** Turns presses on the overlay into selections, and drags into one edit each. */
export function useCanvasGestures(
  host: EditorHost,
  editor: NativeEditorSession,
  scale: number,
  overlay: RefObject<HTMLElement | null>,
) {
  const [feedback, setFeedback] = useState<GestureFeedback>({})
  const startDrag = usePointerDrag()
  const pointOf = (pointer: ClientPoint) => projectPointOf(pointer, overlay.current!, scale)
  // Read afresh at each call from the session's document, media and time, so a handler does not
  // work with boxes from an earlier render.
  const boxesNow = () =>
    canvasBoxesAt(
      editor.store.getSnapshot().document.project,
      editor.getMedia(),
      observedTicksOf(editor),
    )

  function gripOf(entries: readonly CanvasBox[]): Grip {
    return { entries, media: editor.getMedia(), ticks: observedTicksOf(editor) }
  }

  function pause(): void {
    if (editor.getState().isPlayRequested) host.run(() => editor.pause())
  }

  function follow(
    press: PointerEvent,
    held: readonly CanvasBox[],
    gesture: CanvasGesture,
    threshold: number,
  ): void {
    const ids = held.map(({ item }) => item.id)
    let drafted: ProjectEdit | undefined
    startDrag(press, {
      threshold,
      onMove: ({ event }) =>
        host.run(() => {
          // The items may be removed during the drag. Such moves are skipped, and the last draft
          // is remembered until the end.
          if (!isInProject(host, ids)) return
          const { change, ...shown } = gesture(pointOf(event))
          const edit = editOf(change)
          host.draft(edit)
          // Set after the draft has gone through, so an edit that throws is not the one committed.
          drafted = edit
          setFeedback(shown)
        }),
      // A cancelled drag ends like a released one and commits its last draft. A press that did not
      // travel far enough has no draft and commits nothing; if the items are gone, undefined is
      // passed in place of the edit.
      onEnd() {
        setFeedback({})
        if (drafted) commitDraft(host, isInProject(host, ids) ? drafted : undefined)
      },
    })
  }

  function drawMarquee(press: PointerEvent): void {
    // With shift the marquee adds to the items already selected; otherwise the selection is
    // cleared at the press, before any travel.
    const kept = press.shiftKey ? itemSelectionOf(host.selection).ids : []
    if (!press.shiftKey) host.select(emptySelection)
    const from = pointOf(press)
    let marquee: RotatedBox | undefined
    startDrag(press, {
      threshold: canvasDragThreshold,
      onMove({ event }) {
        // The two points are opposite corners in any order, so the marquee can be drawn in any
        // direction.
        marquee = boundsOf([from, pointOf(event)])
        setFeedback({ marquee })
      },
      onEnd() {
        setFeedback({})
        if (!marquee) return
        // The boxes are read at the release, so what counts is what is drawn then. The set merges
        // items that were both kept and touched.
        const ids = new Set([...kept, ...idsInMarquee(boxesNow(), marquee)])
        host.select({ kind: 'items', ids: [...ids] })
      },
    })
  }

  function pressCanvas(press: PointerEvent): void {
    const boxes = boxesNow()
    const from = pointOf(press)
    const hit = hitTestBoxes(boxes, from)
    if (!hit) return drawMarquee(press)
    pause()
    const isToggling = press.shiftKey || press.ctrlKey || press.metaKey
    const selection = selectionAfterPress(itemSelectionOf(host.selection), hit, isToggling)
    host.select(selection)
    const selected = itemsInCell(boxes, selection)
    const active = selected.filter(({ locked }) => !locked)
    // The selection has already changed by now; locked items can be selected but not dragged.
    if (active.length === 0) return
    // The held boxes give no guides, or they would stick to the place they started from. Comparing
    // by identity works because itemsInCell returns entries of this same array.
    const others = boxes.filter((entry) => !selected.includes(entry)).map(({ box }) => box)
    // The guides are fixed for the whole drag. Dividing the snap distance by the scale keeps it
    // the same on screen: at scale 0.5, 8 screen pixels are 16 project pixels.
    const guides = canvasGuideLines(host.project.display, others)
    follow(
      press,
      active,
      moveGesture(gripOf(active), from, guides, SNAP_DISTANCE / scale),
      canvasDragThreshold,
    )
  }

  function pressHandle(
    press: PointerEvent,
    handle: FrameHandle,
    active: readonly CanvasBox[],
  ): void {
    pause()
    const grip = gripOf(active)
    // With a threshold of 0, scaling and wrapping begin at the first real travel, while a rotation
    // waits for 5 screen pixels.
    if (handle.kind === 'scale') follow(press, active, scaleGesture(grip, handle), 0)
    else if (handle.kind === 'wrap') follow(press, active, wrapGesture(grip, handle.side), 0)
    else follow(press, active, rotateGesture(grip, pointOf(press)), canvasDragThreshold)
  }

  return {
    feedback,
    pressCanvas,
    pressHandle,
    hitAt: (pointer: ClientPoint) => hitTestBoxes(boxesNow(), pointOf(pointer)),
  }
}
