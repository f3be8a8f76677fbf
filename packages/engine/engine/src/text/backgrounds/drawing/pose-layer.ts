/*
 * Applies the current pose of a layer to its drawn group: transparency, place, size, angle, sketch
 * progress and the visible window. Without a pose the layer rests. It can be called again for each
 * new pose, because every value is set afresh rather than added to the last.
 */
import { type Container, Graphics } from '../../../scene-graph/index.ts'
import {
  type BackgroundLayer,
  type BackgroundPose,
  type LayerBox,
  type Pair,
  RESTING_BACKGROUND_POSE,
} from '../background-layer.ts'
import { clampRange } from '../clamp-range.ts'
import { intersectRect, type Rect } from '../geometry/rectangles.ts'

/** A drawn group that can move. */
export type TrackedBackgroundLayer = {
  group: Container
  layer: BackgroundLayer
  box: Rect
  fontSizePx: number
  fragmentKey?: string
  /** How far the glyphs of its fragment have moved, in pixels. */
  offset: Pair
  redraw?: (progress: number) => void
  /**
   * The progress of the latest redraw, kept so that an unchanged sketch is not drawn again.
   */
  drawnAt: number
  mask?: Graphics
}

export function poseLayer(tracked: TrackedBackgroundLayer): void {
  const { group, layer, box, offset, fontSizePx } = tracked
  const pose = layer.animation?.state ?? RESTING_BACKGROUND_POSE
  group.alpha = pose.alpha
  // The group's content is drawn in the coordinates of the text. Pivot and position are therefore
  // the same point at rest, and scaling and turning happen around the pose's origin.
  group.pivot.set(box.x + box.width * pose.origin[0], box.y + box.height * pose.origin[1])
  group.position.set(
    group.pivot.x + offset[0] + pose.offsetEm[0] * fontSizePx,
    group.pivot.y + offset[1] + pose.offsetEm[1] * fontSizePx,
  )
  group.scale.set(pose.scaleX, pose.scaleY)
  group.angle = (layer.box?.rotation ?? 0) + pose.rotation
  if (tracked.redraw && pose.progress !== tracked.drawnAt) {
    tracked.redraw(pose.progress)
    tracked.drawnAt = pose.progress
  }
  showOnly(tracked, visibleWindowOf(box, layer.box?.crop, pose.reveal))
}

function visibleWindowOf(
  box: Rect,
  crop: LayerBox['crop'],
  reveal: BackgroundPose['reveal'],
): Rect | undefined {
  const cropped = crop && windowOf(box, crop)
  if (!reveal) return cropped
  // The share is cut to 0 to 1, so an overshooting ease cannot open the window beyond the box. For
  // rtl, a share of 0.25 shows the box from 0.75 to 1.
  const share = clampRange(reveal.fraction, 0, 1)
  const spans = {
    ltr: { x: [0, share] },
    rtl: { x: [1 - share, 1] },
    center: { x: [(1 - share) / 2, (1 + share) / 2] },
    ttb: { y: [0, share] },
    btt: { y: [1 - share, 1] },
  } as const
  const revealed = windowOf(box, spans[reveal.direction])
  return cropped ? intersectRect(revealed, cropped) : revealed
}

function windowOf(box: Rect, { x = [0, 1], y = [0, 1] }: { x?: Pair; y?: Pair }): Rect {
  return {
    x: box.x + box.width * x[0],
    y: box.y + box.height * y[0],
    width: box.width * (x[1] - x[0]),
    height: box.height * (y[1] - y[0]),
  }
}

function showOnly(tracked: TrackedBackgroundLayer, window: Rect | undefined): void {
  if (!window) {
    // The group lets go of the mask before the mask is destroyed.
    tracked.group.mask = null
    tracked.mask?.destroy()
    tracked.mask = undefined
    return
  }
  // As a child of the group, the mask moves, scales and turns with the layer, so the window can
  // stay in the coordinates of the box.
  tracked.mask ??= tracked.group.addChild(new Graphics())
  tracked.group.mask = tracked.mask
  tracked.mask
    .clear()
    .beginFill(0xffffff)
    .drawRect(window.x, window.y, window.width, window.height)
    .endFill()
}
