import type { CropRegion } from './layout-templates.ts'

export const WHOLE_FRAME: CropRegion = { x: 0, y: 0, width: 1, height: 1 }

/** The upper limit wins where the two cross. */
export function clamp(value: number, low: number, high: number): number {
  return Math.min(Math.max(value, low), high)
}

export function boxCentre({ x, y, width, height }: CropRegion): { x: number; y: number } {
  return { x: x + width / 2, y: y + height / 2 }
}

export function areaOf({ width, height }: CropRegion): number {
  return width * height
}

export function overlapArea(a: CropRegion, b: CropRegion): number {
  const across = Math.min(a.x + a.width, b.x + b.width) - Math.max(a.x, b.x)
  const down = Math.min(a.y + a.height, b.y + b.height) - Math.max(a.y, b.y)
  return across > 0 && down > 0 ? across * down : 0
}

/** Twice as wide and as high, about the same centre. */
export function doubledBox({ x, y, width, height }: CropRegion): CropRegion {
  return { x: x - width / 2, y: y - height / 2, width: 2 * width, height: 2 * height }
}

/** So many of the largest boxes, from left to right. */
export function largestBoxes<Box extends CropRegion>(boxes: readonly Box[], count: number): Box[] {
  return boxes
    .toSorted((a, b) => areaOf(b) - areaOf(a))
    .slice(0, count)
    .sort((a, b) => a.x - b.x)
}

/** The first of the cheapest. */
export function cheapestOf<Item>(
  items: readonly Item[],
  costOf: (item: Item) => number,
): Item | undefined {
  let best: { item: Item; cost: number } | undefined
  for (const item of items) {
    const cost = costOf(item)
    if (!best || cost < best.cost) best = { item, cost }
  }
  return best?.item
}
