import { useState } from 'react'

import type { WordRange } from './sentence-edits.ts'

type Selecting = { anchor: number | null; range: WordRange | null; isFixing: boolean }

const NOTHING: Selecting = { anchor: null, range: null, isFixing: false }

const between = (a: number, b: number): WordRange => ({
  start: Math.min(a, b),
  end: Math.max(a, b),
})

export type WordRangeSelection = ReturnType<typeof useWordRangeSelection>

/** A range takes two clicks, even one of a single word. */
export function useWordRangeSelection() {
  const [state, setState] = useState(NOTHING)
  const { anchor, range, isFixing } = state
  const isPicking = anchor !== null
  function hoverOver(index: number | null): void {
    if (isPicking) setState({ ...state, range: between(anchor, index ?? anchor) })
  }
  return {
    isPicking,
    shown: range,
    selection: isPicking ? null : range,
    isFixing,
    setIsFixing: (next: boolean) => setState({ ...state, isFixing: next }),
    pick: (index: number) =>
      setState({
        anchor: isPicking ? null : index,
        range: between(anchor ?? index, index),
        isFixing: false,
      }),
    hoverOver,
    leave: () => hoverOver(null),
    clear: () => setState(NOTHING),
  }
}
