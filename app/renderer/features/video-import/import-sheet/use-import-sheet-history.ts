/*
 * Keeps the sheet's pages as a stack whose last entry is the one shown and which is never empty.
 * Each movement goes through change, which also counts it.
 */
import { useRef, useState } from 'react'

import type { ImportStep } from '../server-import/index.ts'

export function useImportSheetHistory(startStep: ImportStep = { page: 'sources' }) {
  // State without a setter holds on to the first startStep, so reset returns there even if a later
  // render passes another.
  const [start] = useState(startStep)
  const [steps, setSteps] = useState([start])
  // A ref rather than state, so a callback made in an earlier render still reads the current
  // count.
  const navigations = useRef(0)

  function change(stepsOf: (earlier: ImportStep[]) => ImportStep[]): void {
    navigations.current += 1
    setSteps(stepsOf)
  }

  return {
    step: steps.at(-1)!,
    isAtStart: steps.length === 1,
    /** Grows with every change, so that a late answer can tell that the person has moved on. */
    navigationCount: () => navigations.current,
    go: (step: ImportStep) => change((earlier) => [...earlier, step]),
    replace: (step: ImportStep) => change((earlier) => [...earlier.slice(0, -1), step]),
    // The start page cannot be popped. Going back from it leaves the stack as it is, but still
    // counts as a navigation.
    back: () => change((earlier) => earlier.slice(0, Math.max(1, earlier.length - 1))),
    reset: () => change(() => [start]),
  }
}
