/*
 * Places items in justified rows at absolute positions. An observer measures the container, the
 * layout function turns that width into sizes, and a running top and left turn the sizes into
 * positions.
 */
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'

import { justifiedRowsLayout, type LayoutItem, type TileSize } from './justified-rows-layout.ts'

type JustifiedRowsProps<Item> = {
  items: readonly Item[]
  renderItem: (item: Item, size: TileSize) => ReactNode
  gap?: number
  targetRowHeight?: number
}

export function JustifiedRows<Item extends LayoutItem>({
  items,
  renderItem,
  gap = 16,
  targetRowHeight = 220,
}: JustifiedRowsProps<Item>) {
  const container = useRef<HTMLDivElement>(null)
  // Until the first measurement the width is 0 and no cell is drawn.
  const [width, setWidth] = useState(0)

  useLayoutEffect(() => {
    const element = container.current!
    // Rounded down, so that whole-pixel rows do not stick out of a container with a fractional
    // width.
    const observer = new ResizeObserver(([entry]) => setWidth(Math.floor(entry!.contentRect.width)))
    observer.observe(element)
    return () => observer.disconnect()
  }, [])

  // The cells share one parent, so a tile that changes rows keeps its picture.
  const cells: ReactNode[] = []
  let top = 0
  for (const row of width > 0 ? justifiedRowsLayout(items, width, gap, targetRowHeight) : []) {
    let left = 0
    for (const { item, ...size } of row) {
      cells.push(
        <div key={item.id} className="absolute" style={{ left, top, ...size }}>
          {renderItem(item, size)}
        </div>,
      )
      left += size.width + gap
    }
    top += row[0]!.height + gap
  }

  // Absolute cells give their parent no height, so it is set here, less the gap after the last
  // row. Without rows that would be negative.
  return (
    <div ref={container} className="relative w-full" style={{ height: Math.max(0, top - gap) }}>
      {cells}
    </div>
  )
}
