import type { Crop, GroupItem, TimelineItem, Zoom } from '../items/index.ts'

/** Given by its smallest corner. */
export type CornerBox = { x: number; y: number; width: number; height: number }

/** Given by its centre, turned by radians. */
export type CentreBox = CornerBox & { rotation?: number }

/** The part of its source that a clip shows, in fractions of the source. */
export function visibleSourceRect(crop?: Crop, zoom?: Zoom): CornerBox | undefined {
  if (!crop && !zoom) return undefined
  const { left, top, right, bottom } = crop ?? { left: 0, top: 0, right: 0, bottom: 0 }
  const { factor, centerX = 0.5, centerY = 0.5 } = zoom ?? { factor: 1 }
  const horizontal = shownSpan(left, 1 - left - right, Math.max(1, factor), centerX)
  const vertical = shownSpan(top, 1 - top - bottom, Math.max(1, factor), centerY)
  return {
    x: horizontal.start,
    y: vertical.start,
    width: horizontal.length,
    height: vertical.length,
  }
}

function shownSpan(croppedStart: number, croppedLength: number, factor: number, centre: number) {
  const length = croppedLength / factor
  const start = croppedStart + croppedLength * centre - length / 2
  return { start: Math.min(1 - length, Math.max(0, start)), length }
}

export function rotatedBoxesBounds(boxes: readonly CentreBox[]): CornerBox {
  if (boxes.length === 0) return { x: 0, y: 0, width: 0, height: 0 }
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity]
  for (const { x, y, width, height, rotation = 0 } of boxes) {
    const cosine = Math.abs(Math.cos(rotation))
    const sine = Math.abs(Math.sin(rotation))
    const halfWidth = (width * cosine + height * sine) / 2
    const halfHeight = (width * sine + height * cosine) / 2
    left = Math.min(left, x - halfWidth)
    right = Math.max(right, x + halfWidth)
    top = Math.min(top, y - halfHeight)
    bottom = Math.max(bottom, y + halfHeight)
  }
  return { x: left, y: top, width: right - left, height: bottom - top }
}

/** What the children of a group cover, in the group's own coordinates. */
export function groupLocalBounds(group: Pick<GroupItem, 'children'>): CornerBox {
  return rotatedBoxesBounds(group.children.flatMap(childBoxes))
}

function childBoxes(child: TimelineItem): CentreBox[] {
  if (child.kind === 'audio' || child.kind === 'effect') return []
  if (child.kind !== 'group') return [child.transform]
  const { x, y, rotation = 0, scale = 1 } = child.transform
  const inner = groupLocalBounds(child)
  const centreX = (inner.x + inner.width / 2) * scale
  const centreY = (inner.y + inner.height / 2) * scale
  const [cosine, sine] = [Math.cos(rotation), Math.sin(rotation)]
  return [
    {
      x: x + centreX * cosine - centreY * sine,
      y: y + centreX * sine + centreY * cosine,
      width: inner.width * scale,
      height: inner.height * scale,
      rotation,
    },
  ]
}
