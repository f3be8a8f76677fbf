/*
 * Lets a dragged box catch on the edges and centres of the display and of other boxes.
 * canvasGuideLines gathers the lines up front, and snapToGuides compares a proposed centre with
 * them, handling the two axes apart so that one can snap while the other moves freely.
 */
import { type Point, type RotatedBox, unionBounds } from './rotated-box.ts'

export type GuideLines = { vertical: number[]; horizontal: number[] }

/** The centre that a box takes, and the guides that hold it there. */
export type Snap = { centre: Point; vertical?: number; horizontal?: number }

const edgesOf = (centre: number, size: number) => [centre - size / 2, centre, centre + size / 2]

export function canvasGuideLines(
  { width, height }: { width: number; height: number },
  boxes: readonly RotatedBox[],
): GuideLines {
  const display = { x: width / 2, y: height / 2, width, height }
  // A turned box offers the edges of its upright bounds. The sets below drop lines that several
  // boxes share.
  const bounds = [display, ...boxes.map((box) => unionBounds([box]))]
  return {
    vertical: [...new Set(bounds.flatMap(({ x, width }) => edgesOf(x, width)))],
    horizontal: [...new Set(bounds.flatMap(({ y, height }) => edgesOf(y, height)))],
  }
}

export function snapToGuides(
  box: RotatedBox,
  proposed: Point,
  guides: GuideLines,
  distance: number,
): Snap {
  const { width, height } = unionBounds([box])
  const across = snapAxis(proposed.x, width, guides.vertical, distance)
  const down = snapAxis(proposed.y, height, guides.horizontal, distance)
  return {
    centre: { x: across.centre, y: down.centre },
    vertical: across.line,
    horizontal: down.line,
  }
}

function snapAxis(proposed: number, size: number, lines: readonly number[], distance: number) {
  // The allowed distance is the first gap to beat, and the test is strict, so a line exactly that
  // far away does not catch and the earlier of two equal lines wins. With size 100, proposed
  // centre 253 and distance 8, a line at 200 is 3 from the left edge, so the centre becomes 250.
  let best: { centre: number; gap: number; line?: number } = { centre: proposed, gap: distance }
  for (const line of lines) {
    for (const offset of edgesOf(0, size)) {
      const gap = Math.abs(line - (proposed + offset))
      if (gap < best.gap) best = { centre: line - offset, gap, line }
    }
  }
  return best
}
