import { type Display, mergeFields, type TimelineItem } from '@kavrix/editor-document'

type Size = { width: number; height: number }

const inside = (middle: number, length: number, whole: number): number =>
  length < whole ? Math.min(Math.max(middle, length / 2), whole - length / 2) : whole / 2

function scaleOf({ width, height }: Size, from: Size, to: Size): number {
  const [across, down] = [to.width / width, to.height / height]
  const edges = Number(width >= from.width) + Number(height >= from.height)
  if (edges === 2) return Math.max(across, down)
  return Math.min(edges === 1 ? Infinity : 1, across, down)
}

/** An item in a display of another shape: what went from edge to edge does so there, too, and all else lies inside. */
export function inShape(item: TimelineItem, from: Display, to: Display): TimelineItem {
  if (item.kind === 'audio' || item.kind === 'effect') return item
  const x = (item.transform.x * to.width) / from.width
  const y = (item.transform.y * to.height) / from.height
  if (item.kind === 'group') return { ...item, transform: { ...item.transform, x, y } }
  const { width, height } = item.transform
  const scale =
    item.kind === 'text' ? Math.min(1, to.width / from.width) : scaleOf(item.transform, from, to)
  const size = { width: width * scale, height: height * scale }
  const place = { x: inside(x, size.width, to.width), y: inside(y, size.height, to.height) }
  return mergeFields(item, {
    transform: { ...item.transform, ...size, ...place },
    animation: undefined,
  })
}
