/*
 * Draws a group by flattening its children into a texture and placing that as one picture. The
 * size of the texture is found first, by measuring every child with the pose and reach it will be
 * drawn with; nested groups are measured and drawn recursively. Lengths inside a group are in its
 * own units, and its scale turns them into those of its parent.
 */
import { type CentreBox, rotatedBoxesBounds } from '@kavrix/editor-document'

import { type CompositorTexture, drawClipGeometry, type Rectangle } from '../../compositor/index.ts'
import type { ClipPose, PlannedClip, PlannedGroup } from '../plans/index.ts'
import { drawPlanItem, sourceOfItem } from './draw-clip.ts'
import { placePicture, reachOf } from './placed-picture.ts'
import {
  affordableUnits,
  type FrameDrawing,
  offsetPoint,
  type Surface,
  withComposite,
} from './surface.ts'

/** The texture that holds a group's content, and where that stands among the group's siblings. */
type GroupComposite = { pixels: Rectangle; units: number; box: CentreBox }

/**
 * Finds the box that holds a clip after rotation and skew, around the same centre. Angles are in
 * radians: a 200 × 100 box turned by a quarter becomes 100 × 200.
 */
function posedBoxOf({ x, y, width, height }: CentreBox, pose: ClipPose): CentreBox {
  const { rotation, skewX, skewY } = pose
  const [across, down] = [rotation + skewY, rotation - skewX]
  return {
    x,
    y,
    width: Math.abs(width * Math.cos(across)) + Math.abs(height * Math.sin(down)),
    height: Math.abs(width * Math.sin(across)) + Math.abs(height * Math.cos(down)),
  }
}

function clipBoxesOf(drawing: FrameDrawing, item: PlannedClip): CentreBox[] {
  const source = sourceOfItem(drawing, item)
  if (!source) return []
  const boxes = item.placements.map((placement) => {
    const { pose } = placement
    const picture = placePicture(drawing, item, placement, source)
    const reach = reachOf(drawing.compositor, item, picture)
    const width = picture.box.width * pose.scaleX * reach.width
    const height = picture.box.height * pose.scaleY * reach.height
    return posedBoxOf({ ...picture.box, width, height }, pose)
  })
  // Overlays may reach beyond their clip, so they are measured as well, or the texture would cut
  // them off.
  return [...boxes, ...item.overlays.flatMap((overlay) => clipBoxesOf(drawing, overlay))]
}

function compositeOf(
  drawing: FrameDrawing,
  { group, children }: PlannedGroup,
  outerUnits: number,
): GroupComposite | undefined {
  const { rotation = 0, scale = 1 } = group.transform
  // A group scaled to nothing is not drawn, and the divisions below never see a zero scale.
  if (scale <= 0) return undefined
  const innerUnits = outerUnits * scale
  const bounds = rotatedBoxesBounds(
    children.flatMap((child) =>
      child.kind === 'clip'
        ? clipBoxesOf(drawing, child)
        : (compositeOf(drawing, child, innerUnits)?.box ?? []),
    ),
  )
  const length = Math.max(bounds.width, bounds.height)
  const units = affordableUnits(drawing.compositor, length, innerUnits)
  // Edges are rounded outwards to keep partly covered pixels. Bounds from -10.3 to 10.2 at 2 units
  // run from -21 to 21, which is 42 pixels.
  const [x, y] = [Math.floor(bounds.x * units), Math.floor(bounds.y * units)]
  const width = Math.ceil((bounds.x + bounds.width) * units) - x
  const height = Math.ceil((bounds.y + bounds.height) * units) - y
  if (width <= 0 || height <= 0) return undefined
  // The size of a texture pixel among the siblings: a scale of 0.5 at 2 units gives 0.25, so those
  // 42 pixels are 10.5 wide.
  const pixel = scale / units
  const [dx, dy] = [(x + width / 2) * pixel, (y + height / 2) * pixel]
  const box = {
    ...offsetPoint(group.transform, rotation, dx, dy),
    width: width * pixel,
    height: height * pixel,
    rotation,
  }
  return { pixels: { x, y, width, height }, units, box }
}

/** The children are flattened first, so they do not show through each other as the group fades. */
export function drawGroupItem(drawing: FrameDrawing, surface: Surface, item: PlannedGroup): void {
  const composite = compositeOf(drawing, item, surface.units)
  if (!composite) return
  const { compositor } = drawing
  const { pixels, units, box } = composite
  const drawChildren = (target: CompositorTexture): void => {
    // Moves the content's corner to the texture's corner: a left edge at pixel -21 with 2 units
    // shifts each child by 10.5.
    const [offsetX, offsetY] = [-pixels.x / units, -pixels.y / units]
    const inner = { target, units, offsetX, offsetY, isClear: true }
    for (const child of item.children) {
      if (child.kind === 'clip') drawPlanItem(drawing, inner, child)
      else drawGroupItem(drawing, inner, child)
    }
  }
  withComposite(compositor, pixels, drawChildren, (flattened) =>
    drawClipGeometry(
      compositor,
      flattened,
      {},
      {
        ...box,
        x: box.x + surface.offsetX,
        y: box.y + surface.offsetY,
        target: surface.target,
        units: surface.units,
        opacity: item.group.opacity,
        flipY: true,
      },
    ),
  )
}
