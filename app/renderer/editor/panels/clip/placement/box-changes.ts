/*
 * Turns new sizes, angles and positions of the selected canvas boxes into project edits. The boxes
 * are measured when an edit is built, and the project is changed when it runs.
 */
import { type ProjectEdit, setItemTransform } from '@kavrix/editor-document'

import {
  type CanvasBox,
  layoutCellTransform,
  moveCanvasBoxes,
  type Point,
  scaleCanvasBoxes,
  setTextBox,
  turned,
} from '../../../canvas/geometry/index.ts'
import { editOf } from '../../../host/index.ts'
import { placePart } from './clip-part.ts'
import type { SelectedBoxes } from './selected-boxes.ts'

export const degreesOf = (radians: number): number => (radians * 180) / Math.PI
export const radiansOf = (degrees: number): number => (degrees * Math.PI) / 180

const targetOf = ({ item, cell }: CanvasBox) => ({ itemId: item.id, cell })

/** Scales and turns the boxes as one body about a point. */
export function scaleAndTurn(
  { boxes, media, ticks }: SelectedBoxes,
  about: Point,
  factor: number,
  turn: number,
): ProjectEdit {
  const changes = boxes.map((entry) => {
    const { x, y } = entry.box
    // About a centre of 960, 540 with factor 2, a box at 860, 540 has its offset of -100 doubled
    // to -200; a quarter turn makes that 0, -200, so it lands at 960, 340.
    const offset = turned({ x: (x - about.x) * factor, y: (y - about.y) * factor }, turn)
    const at = { x: about.x + offset.x, y: about.y + offset.y }
    return { ...targetOf(entry), factor, turn, anchor: { u: 0, v: 0, at } }
  })
  return editOf((project) => scaleCanvasBoxes(project, media, ticks, changes))
}

export function moveBoxes(boxes: readonly CanvasBox[], dx: number, dy: number): ProjectEdit {
  return editOf((project) => moveCanvasBoxes(project, boxes.map(targetOf), dx, dy))
}

/** Gives one side of the only box a new length. Letters are never stretched. */
export function stretchBox(
  selected: SelectedBoxes,
  side: 'width' | 'height',
  length: number,
): ProjectEdit {
  const { item, cell, box } = selected.boxes[0]!
  const factor = length / box[side]
  // Wrapped text gets a wider or narrower text box instead of larger letters.
  if (item.kind === 'text' && side === 'width' && item.text.style.wrap) {
    const anchor = { u: 0, v: 0, at: box }
    return editOf((project) =>
      setTextBox(project, selected.media, selected.ticks, item.id, length, anchor),
    )
  }
  if (cell !== undefined) {
    const stretched = { [side]: layoutCellTransform(item, cell)[side] * factor }
    return editOf((project) => placePart(project, { id: item.id, cell }, stretched))
  }
  if (item.kind === 'text' || item.kind === 'group' || !('transform' in item)) {
    // These have no side that can be stretched alone, so both grow by the same factor: doubling
    // the height doubles the width.
    return scaleAndTurn(selected, box, factor, 0)
  }
  // The factor comes from the box but applies to the stored side: from 200 to 300 on the canvas
  // turns a stored 400 into 600.
  const stretched = { [side]: item.transform[side] * factor }
  return editOf((project) => setItemTransform(project, item.id, stretched))
}
