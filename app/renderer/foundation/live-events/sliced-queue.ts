const SLICE_MS = 8

export type SlicedQueue<Item> = { push: (item: Item) => void; clear: () => void }

/** Handles items in their order and lets the page draw whenever a burst of them takes long. */
export function createSlicedQueue<Item>(handle: (item: Item) => void): SlicedQueue<Item> {
  const waiting: Item[] = []
  let next: ReturnType<typeof setTimeout> | undefined

  function handleSlice(): void {
    next = undefined
    const end = performance.now() + SLICE_MS
    let handled = 0
    while (handled < waiting.length && performance.now() < end) {
      handle(waiting[handled]!)
      handled += 1
    }
    waiting.splice(0, handled)
    if (waiting.length > 0) schedule()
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
    },
  }
}
