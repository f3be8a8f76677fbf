/*
 * Works out which boxes the canvas shows at one moment, in project pixels, and ties them back to
 * the timeline items they came from. The frame plan goes through planBoxes, which finds the
 * project's own layer and item for a planned part, and the placement functions then supply the
 * geometry, with groups calling back into them for their children. A box with a cell number is one
 * layout cell and a box without one is the item's own; groupBox and itemsInCell both depend on
 * that difference.
 */
import { allLayers, type Composition, type Tick, type TimelineItem } from '@kavrix/editor-document'
import type { OpenedMedia } from '@kavrix/engine'
import {
  type FramePlan,
  planFrame,
  type PlannedClip,
  type PlannedGroup,
} from '@kavrix/engine/planning'

import { type RotatedBox, turned, unionBounds } from './rotated-box.ts'

export type OpenedMediaMap = ReadonlyMap<string, OpenedMedia>

/** Where an item of a row, or one of its layout cells, is drawn. */
export type CanvasBox = {
  item: TimelineItem
  cell?: number
  layerId: string
  locked: boolean
  box: RotatedBox
}

type PlacementBox = Pick<CanvasBox, 'cell' | 'box'>

/** Taken from the engine's own plan, so that what is hit is what is drawn. Bottom first. */
export function canvasBoxesAt(
  project: Composition,
  media: OpenedMediaMap,
  ticks: Tick,
): CanvasBox[] {
  return planBoxes(project, planFrame(project, media, ticks))
}

function planBoxes(project: Composition, { items }: FramePlan): CanvasBox[] {
  const layers = new Map(allLayers(project).map((layer) => [layer.id, layer]))

  function boxesOf(planned: PlannedClip | PlannedGroup, layerId: string | undefined): CanvasBox[] {
    const layer = layerId === undefined ? undefined : layers.get(layerId)
    const id = planned.kind === 'group' ? planned.group.id : planned.id
    const item = layer?.clips.find((clip) => clip.id === id)
    // A planned part whose layer or item is not in the project yields no boxes, so a box that is
    // returned has an item behind it that can be edited.
    if (!layer || !item) return []
    const row = { item, layerId: layer.id, locked: layer.locked === true }
    return placementBoxesOf(planned).map((placement) => ({ ...row, ...placement }))
  }

  return items.flatMap((item) => {
    if (item.kind === 'clip' || item.kind === 'group') return boxesOf(item, item.layerId)
    if (item.kind !== 'transition') return []
    // During a transition both sides and the extra cells are looked up on the transition's own
    // layer, so one moment can give boxes for two neighbouring items.
    return [item.from, item.to, ...item.cells].flatMap((side) => boxesOf(side, item.layerId))
  })
}

function placementBoxesOf(planned: PlannedClip | PlannedGroup): PlacementBox[] {
  if (planned.kind === 'clip') return clipPlacementBoxes(planned)
  const box = groupBox(planned)
  return box ? [{ box }] : []
}

function clipPlacementBoxes({ clip, placements }: PlannedClip): PlacementBox[] {
  if (!clip || clip.hidden) return []
  // A placement without an owner is a layout cell, and its view counts from 1 while cells count
  // from 0: view 3 becomes cell 2. With an owner the key is left out. The absolute value keeps
  // sizes positive under a negative scale: width 200 at scaleX -0.5 gives 100.
  return placements.map(({ owner, view, transform, pose }) => ({
    ...(!owner && { cell: view - 1 }),
    box: {
      x: pose.x,
      y: pose.y,
      width: Math.abs(transform.width * pose.scaleX),
      height: Math.abs(transform.height * pose.scaleY),
      rotation: pose.rotation,
    },
  }))
}

function groupBox({ group, children }: PlannedGroup): RotatedBox | undefined {
  // Cells of the children are left out, so they do not stretch the group. A nested group counts,
  // because its box has no cell.
  const own = children.flatMap(placementBoxesOf).filter(({ cell }) => cell === undefined)
  if (own.length === 0) return undefined
  const bounds = unionBounds(own.map(({ box }) => box))
  const { x, y, rotation = 0, scale = 1 } = group.transform
  // The children's bounds are in the group's own space, so their centre is turned, then scaled,
  // then shifted. Centre (10, 0) with a quarter turn, scale 2 and position (100, 100) goes to (0,
  // 10) and ends at (100, 120).
  const centre = turned(bounds, rotation)
  return {
    x: x + scale * centre.x,
    y: y + scale * centre.y,
    width: bounds.width * scale,
    height: bounds.height * scale,
    rotation,
  }
}

/** The boxes of the selected cell where it is drawn, else the items' own. */
export function itemsInCell(
  boxes: readonly CanvasBox[],
  { ids, cell }: { ids: readonly string[]; cell?: number },
): CanvasBox[] {
  const selected = boxes.filter(({ item }) => ids.includes(item.id))
  const inCell = selected.filter((entry) => entry.cell === cell)
  return inCell.length > 0 ? inCell : selected.filter((entry) => entry.cell === undefined)
}
