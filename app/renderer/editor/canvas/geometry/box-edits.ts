/*
 * Moves, scales, turns and widens boxes on the canvas, as pure functions from one project to the
 * next. Scaling and widening work in two passes: the size is changed first, then the result is
 * measured as it is drawn and shifted until the anchor is back at its point. Whatever the first
 * pass does to the position is thereby made good in the second. A target is a whole item or one
 * cell of its layout, and a target without a box throws.
 */
import {
  type Composition,
  findClipOnLayers,
  setItemTransform,
  setLayoutCell,
  setTextStyle,
  type TextClip,
  type Tick,
  type TimelineItem,
  type Transform,
} from '@kavrix/editor-document'

import { canvasBoxesAt, type OpenedMediaMap } from './canvas-boxes.ts'
import { boxCorner, type BoxPlace, type Point } from './rotated-box.ts'

/**
 * Without `cell`, the item's own transform is meant; cell 0 is the first one of its layout, not
 * the item.
 */
export type BoxTarget = { itemId: string; cell?: number }

/** A place in the drawn box, and the point of the canvas where it must land. */
export type BoxAnchor = BoxPlace & { at: Point }

/** `turn` is in radians. */
export type BoxChange = BoxTarget & { factor: number; turn: number; anchor: BoxAnchor }

/**
 * Not every kind of item has a `layout`, hence the `in` test. Throwing keeps an edit from quietly
 * landing on nothing.
 */
export function layoutCellTransform(item: TimelineItem, cell: number): Transform {
  const transform = 'layout' in item ? item.layout?.cells[cell]?.transform : undefined
  if (!transform) throw new Error(`Item ${item.id} has no layout cell ${cell}`)
  return transform
}

export function moveCanvasBoxes(
  project: Composition,
  targets: readonly BoxTarget[],
  dx: number,
  dy: number,
): Composition {
  const shifted = ({ x, y }: Point) => ({ x: x + dx, y: y + dy })
  // Each target is looked up in the project as changed so far, so that several cells of one item
  // can move in one call without undoing each other.
  return targets.reduce((changed, { itemId, cell }) => {
    const item = findClipOnLayers(changed, itemId)?.item
    if (!item || item.kind === 'audio' || item.kind === 'effect') {
      throw new Error(`Item ${itemId} has no box on the canvas`)
    }
    if (cell === undefined) return setItemTransform(changed, itemId, shifted(item.transform))
    const transform = layoutCellTransform(item, cell)
    return setLayoutCell(changed, itemId, cell, {
      transform: { ...transform, ...shifted(transform) },
    })
  }, project)
}

export function scaleCanvasBoxes(
  project: Composition,
  media: OpenedMediaMap,
  ticks: Tick,
  changes: readonly BoxChange[],
): Composition {
  // The order matters: the boxes can be measured only after all changes of size and turn are in.
  return anchorCanvasBoxes(changes.reduce(scaleBox, project), media, ticks, changes)
}

/**
 * Changes size and turn but leaves x and y alone, so the box grows about its own position until it
 * is anchored.
 */
function scaleBox(project: Composition, { itemId, cell, factor, turn }: BoxChange): Composition {
  const item = findClipOnLayers(project, itemId)?.item
  if (!item) throw new Error(`Missing item ${itemId}`)
  const rotated = ({ rotation = 0 }: { rotation?: number }) => ({ rotation: rotation + turn })
  const scaled = (transform: Transform) => ({
    ...transform,
    ...rotated(transform),
    width: transform.width * factor,
    height: transform.height * factor,
  })
  if (cell !== undefined) {
    return setLayoutCell(project, itemId, cell, {
      transform: scaled(layoutCellTransform(item, cell)),
    })
  }
  switch (item.kind) {
    case 'audio':
    case 'effect':
      throw new Error(`A ${item.kind} item has no box on the canvas`)
    case 'group': {
      // A group is sized by a single scale, not by a width and height: 1.5 times a factor of 2
      // gives 3.
      const scale = (item.transform.scale ?? 1) * factor
      return setItemTransform(project, itemId, { ...rotated(item.transform), scale })
    }
    case 'text': {
      // Only a text with a fixed box has a size to scale here. In the other modes the size follows
      // from the letters, which `scaleGlyphs` enlarges in either case.
      const fields =
        item.sizing.mode === 'bounds' ? scaled(item.transform) : rotated(item.transform)
      return setItemTransform(scaleGlyphs(project, item, factor), itemId, fields)
    }
    default:
      return setItemTransform(project, itemId, scaled(item.transform))
  }
}

function scaleGlyphs(project: Composition, { id, text }: TextClip, factor: number): Composition {
  // A pure turn has a factor of 1 and must not write a render scale into the style.
  if (factor === 1) return project
  return setTextStyle(project, id, {
    style: { renderScale: (text.style.renderScale ?? 1) * factor },
  })
}

/** Measures the boxes as the engine draws them, animation included, and shifts them into place. */
function anchorCanvasBoxes(
  project: Composition,
  media: OpenedMediaMap,
  ticks: Tick,
  targets: readonly (BoxTarget & { anchor: BoxAnchor })[],
): Composition {
  const boxes = canvasBoxesAt(project, media, ticks)
  return targets.reduce((changed, target) => {
    const { itemId, cell, anchor } = target
    // For a whole item both cells are undefined, so a box that belongs to a cell is not taken for
    // it.
    const drawn = boxes.find((entry) => entry.item.id === itemId && entry.cell === cell)
    if (!drawn) throw new Error(`Item ${itemId} is not drawn at this time`)
    const { x, y } = boxCorner(drawn.box, anchor.u, anchor.v)
    // Take a box centred on (1000, 400), turned by a quarter and doubled from 400 by 200. The
    // corner held at (1100, 200) is now drawn at (1200, 0), so the item shifts by (-100, 200) to
    // (900, 600).
    return moveCanvasBoxes(changed, [target], anchor.at.x - x, anchor.at.y - y)
  }, project)
}

/** Sets the width, in project pixels, at which a text wraps. */
export function setTextBox(
  project: Composition,
  media: OpenedMediaMap,
  ticks: Tick,
  itemId: string,
  width: number,
  anchor: BoxAnchor,
): Composition {
  const item = findClipOnLayers(project, itemId)?.item
  if (item?.kind !== 'text') throw new Error(`Item ${itemId} is not a text`)
  // Dragging a side past the opposite one gives a width of zero or less; the box stops at one
  // pixel.
  const boxWidth = Math.max(1, width)
  // The wrap width is stored before this scaling, so it is divided out: 600 pixels at a transform
  // width of 1 and a render scale of 2 are stored as 300.
  const glyphScale = item.transform.width * (item.text.style.renderScale ?? 1)
  const changed =
    item.sizing.mode === 'intrinsic'
      ? setTextStyle(project, itemId, { style: { wrap: { width: boxWidth / glyphScale } } })
      : setItemTransform(project, itemId, { width: boxWidth })
  // A new width can break the lines differently and change the height, so the held point is
  // restored from the box as measured afterwards.
  return anchorCanvasBoxes(changed, media, ticks, [{ itemId, anchor }])
}
