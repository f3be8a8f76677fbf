import { reportError } from '../error-reporting/index.ts'

const SLICE_MS = 8

export type SlicedQueue<Item> = { push: (item: Item) => void; clear: () => void }

/** Handles items in their order and lets the page draw whenever a burst of them takes long. */
export function createSlicedQueue<Item>(handle: (item: Item) => void): SlicedQueue<Item> {
  const waiting: Item[] = []
  let next: ReturnType<typeof setTimeout> | undefined

  function handleSlice(): void {
    next = undefined
    const end = performance.now() + SLICE_MS
    while (waiting.length > 0 && performance.now() < end) handleNext()
    if (waiting.length > 0) schedule()
  }

  /** One item that cannot be handled must not hold up those behind it. */
  function handleNext(): void {
    try {
      handle(waiting.shift()!)
    } catch (error) {
      reportError({ error })
    }
  }

  function schedule(): void {
    next ??= setTimeout(handleSlice)
  }

  return {
    push: (item) => {
      waiting.push(item)
      schedule()
    },
    clear: () => {
      waiting.length = 0
      clearTimeout(next)
      next = undefined
    },
  }
}
