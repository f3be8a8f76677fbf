/**
 * Works out tile sizes for justified rows. Items are taken in order, and a row closes as soon as
 * the height that fills the width is down to the target.
 */
export type LayoutItem = { id: string; aspectRatio: number }

export type TileSize = { width: number; height: number }

export type JustifiedCell<Item> = TileSize & { item: Item }

/** Packs items into rows that end exactly at the width; only the last row may stay short. */
export function justifiedRowsLayout<Item extends LayoutItem>(
  items: readonly Item[],
  width: number,
  gap: number,
  targetHeight: number,
): JustifiedCell<Item>[][] {
  const cellsOf = (row: Item[], height: number) =>
    row.map((item) => ({
      item,
      width: Math.round(height * item.aspectRatio),
      height: Math.round(height),
    }))
  const rows: JustifiedCell<Item>[][] = []
  let open: Item[] = []
  for (const item of items) {
    open.push(item)
    const room = width - (open.length - 1) * gap
    const height = room / open.reduce((sum, { aspectRatio }) => sum + aspectRatio, 0)
    if (height > targetHeight) continue
    const cells = cellsOf(open, height)
    // Rounding can miss the room by some pixels, which the last cell takes up. Three squares in
    // 300 with gaps of 8 have 284: 95 + 95 + 95 is 285, so the last gets 94.
    cells.at(-1)!.width += room - cells.reduce((sum, cell) => sum + cell.width, 0)
    rows.push(cells)
    open = []
  }
  return open.length > 0 ? [...rows, cellsOf(open, targetHeight)] : rows
}
