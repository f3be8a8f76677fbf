import type { LayoutShot, LayoutTemplate } from './layout-templates.ts'

const SPLIT_TOLERANCE = 0.001

/** The template's shots, with the boundaries of its rows moved. Rows are declared from the top. */
export function stackedShots(
  { stacked, shots }: LayoutTemplate,
  splits?: readonly number[],
): readonly LayoutShot[] {
  if (!stacked || splits?.length !== shots.length - 1) return shots
  return shots.map((shot, row) => {
    const y = splits[row - 1] ?? 0
    return { ...shot, destination: { ...shot.destination, y, height: (splits[row] ?? 1) - y } }
  })
}

/** The boundaries between boxes in any one unit; nothing where they are the template's own. */
export function stackedSplitsOf(
  { stacked, shots }: LayoutTemplate,
  boxes: readonly { y: number; height: number }[],
): number[] | undefined {
  if (!stacked || boxes.length !== shots.length) return undefined
  const bottom = Math.max(...boxes.map(({ y, height }) => y + height))
  const splits = boxes
    .map(({ y }) => y / bottom)
    .sort((a, b) => a - b)
    .slice(1)
  const areRows = splits.every((split, index) => split > (splits[index - 1] ?? 0) && split < 1)
  const areMoved = splits.some(
    (split, index) => Math.abs(split - shots[index + 1]!.destination.y) > SPLIT_TOLERANCE,
  )
  return areRows && areMoved ? splits : undefined
}
