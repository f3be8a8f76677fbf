import type { Tick } from '../time.ts'

type TimeSpan = { fromTicks: Tick; toTicks: Tick }

/** Finds what touches a stretch of time, both ends included, in the order it was given in. */
export type TimeIndex<Value> = (fromTicks: Tick, toTicks?: Tick) => Value[]

/** How many of the sorted times are no later than a time. */
export function countUpTo(sorted: readonly Tick[], ticks: Tick): number {
  let [low, high] = [0, sorted.length]
  while (low < high) {
    const middle = (low + high) >> 1
    if (sorted[middle]! <= ticks) low = middle + 1
    else high = middle
  }
  return low
}

/** Reads only what lies near the stretch, unless something long began far before it. */
export function timeIndexOf<Value>(
  values: readonly Value[],
  spanOf: (value: Value) => TimeSpan,
): TimeIndex<Value> {
  const entries = values
    .map((value, place) => ({ value, place, ...spanOf(value) }))
    .sort((a, b) => a.fromTicks - b.fromTicks)
  const starts = entries.map(({ fromTicks }) => fromTicks)
  let latest = -Infinity
  const latestEnds = entries.map(({ toTicks }) => (latest = Math.max(latest, toTicks)))
  return (fromTicks, toTicks = fromTicks) => {
    const found: typeof entries = []
    let at = countUpTo(starts, toTicks) - 1
    for (; at >= 0 && latestEnds[at]! >= fromTicks; at -= 1) {
      if (entries[at]!.toTicks >= fromTicks) found.push(entries[at]!)
    }
    return found.sort((a, b) => a.place - b.place).map(({ value }) => value)
  }
}
