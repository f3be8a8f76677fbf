/*
 * Draws the measured boxes of a caption into one `Graphics`: outlines for container, lines and
 * words, and dots for the pivot and the centres. Later shapes cover earlier ones, so the order of
 * the calls decides what stays visible.
 */
import { Graphics } from '../../scene-graph/index.ts'
import { centreOf, clampRange, type Point, type Rect, unionOfRects } from '../backgrounds/index.ts'
import type { ContainerSize } from './caption-words.ts'

type MeasuredCaption = { container?: ContainerSize; pivot: Point; lines: Rect[]; words: Rect[] }

const INNER = 0
const CROSS_LENGTH = 8

/** Shows developers the boxes by which a caption is laid out. */
export function debugOverlayOf({ container, pivot, lines, words }: MeasuredCaption): Graphics {
  const overlay = new Graphics()
  // Keeps marks within the container, if there is one: a dot of radius 4 at 399 in a width of 400
  // moves to 396 and stays whole.
  const inside = (value: number, side: keyof ContainerSize, margin = 0) =>
    container ? clampRange(value, margin, container[side] - margin) : value
  const outline = ({ x, y, width, height }: Rect, thickness: number, colour: number) => {
    // Both edges are clamped, not the width: x -10 with width 50 becomes 0 to 40.
    const [left, top] = [inside(x, 'width'), inside(y, 'height')]
    overlay.lineStyle(thickness, colour, 1, INNER)
    overlay.drawRect(
      left,
      top,
      inside(x + width, 'width') - left,
      inside(y + height, 'height') - top,
    )
  }
  const dot = ({ x, y }: Point, radius: number, colour: number) => {
    // Clears the line style of the last outline, which would otherwise ring the dot.
    overlay.lineStyle(0).beginFill(colour)
    overlay.drawCircle(inside(x, 'width', radius), inside(y, 'height', radius), radius).endFill()
  }

  overlay
    .lineStyle(1, 0xff00ff, 1, INNER)
    .moveTo(CROSS_LENGTH, 0)
    .lineTo(0, 0)
    .lineTo(0, CROSS_LENGTH)
  if (container) {
    outline({ x: 0, y: 0, ...container }, 2, 0x3399ff)
    dot(pivot, 4, 0xff0000)
  }
  for (const line of lines) outline(line, 2, 0x33cc33)
  for (const word of words) {
    outline(word, 1, 0xff8800)
    dot(centreOf(word), 3, 0x00cccc)
  }
  const all = unionOfRects(lines)
  if (all) dot(centreOf(all), 4, 0xffff00)
  return overlay
}
