import { useVirtualizer } from '@tanstack/react-virtual'
import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'

import type { CollectionResult } from '../../features/collection-results/index.ts'

/** A card and the gap under it. */
const ROW_PX = 82

const ScrollerContext = createContext<HTMLElement | null>(null)

/** The scrolling part of a list of results. */
export function ResultsScroller({ children }: { children: ReactNode }) {
  const [scroller, setScroller] = useState<HTMLElement | null>(null)
  return (
    <div
      ref={setScroller}
      className="relative flex min-h-0 flex-1 flex-col gap-3 overflow-y-auto overscroll-contain px-3 pt-1 pb-4 *:shrink-0"
    >
      <ScrollerContext value={scroller}>{children}</ScrollerContext>
    </div>
  )
}

type ResultRowsProps = {
  results: readonly CollectionResult[]
  selectedId: string | undefined
  renderCard: (result: CollectionResult) => ReactNode
}

/** Mounts the cards that are in view in the scroller around it, and brings the selected one there. */
export function ResultRows({ results, selectedId, renderCard }: ResultRowsProps) {
  const scroller = useContext(ScrollerContext)
  const list = useRef<HTMLUListElement>(null)
  const [top, setTop] = useState(0)
  // oxlint-disable-next-line react/exhaustive-deps -- whatever lies above the list may have changed
  useLayoutEffect(() => setTop(list.current!.offsetTop))

  // oxlint-disable-next-line react/incompatible-library -- nothing of it is handed to memoised children
  const rows = useVirtualizer({
    count: results.length,
    getScrollElement: () => scroller,
    initialOffset: () => scroller?.scrollTop ?? 0,
    estimateSize: () => ROW_PX,
    scrollMargin: top,
    overscan: 2,
  })
  const selectedIndex = results.findIndex(({ id }) => id === selectedId)
  useEffect(() => {
    if (!scroller || selectedIndex < 0) return
    const start = list.current!.offsetTop + selectedIndex * ROW_PX
    const least = start + ROW_PX - scroller.clientHeight
    scroller.scrollTo({ top: Math.min(Math.max(scroller.scrollTop, least), start) })
    // oxlint-disable-next-line react/exhaustive-deps -- rows that merely shift leave the list where it is
  }, [scroller, selectedId])

  return (
    <ul ref={list} className="relative" style={{ height: results.length * ROW_PX }}>
      {rows.getVirtualItems().map(({ index }) => (
        <li
          key={results[index]!.id}
          aria-posinset={index + 1}
          aria-setsize={results.length}
          className="absolute inset-x-0"
          style={{ top: index * ROW_PX }}
        >
          {renderCard(results[index]!)}
        </li>
      ))}
    </ul>
  )
}
