/*
 * Mirrors trace events into the performance timeline unless the mode is prod. markSliceEvent pairs
 * the two ends of a slice through a map of start times that its caller owns, and leaves all
 * unpaired events to markEvent. Both remember the names they use, and one timer clears the entries
 * under those names.
 */
import { getTraceMode } from './breaches.ts'
import { codeOf } from './event-types.ts'
import type { EventType, TraceData } from './event-types.ts'

/** Entries for the performance panel of the developer tools; none are made in production. */

const CLEARING_INTERVAL_MS = 10_000

const names = new Set<string>()
let clearing: ReturnType<typeof setInterval> | undefined

const clearEntries = (): void => {
  for (const name of names) {
    performance.clearMarks(name)
    performance.clearMeasures(name)
  }
}

const remember = (name: string): void => {
  names.add(name)
  // Only the first name starts the timer. The timeline keeps marks and measures until they are
  // cleared, so they would pile up without it.
  clearing ??= setInterval(clearEntries, CLEARING_INTERVAL_MS)
}

const detailOf = (event: EventType, data: TraceData): TraceData => ({
  devtools: {
    dataType: 'track-entry',
    track: event.lane,
    color: event.breach ? 'error' : 'primary',
  },
  ...data,
  ...(event.breach && { breach: true, breachKind: event.breach }),
})

export const markEvent = (event: EventType, time: number, data: TraceData): void => {
  if (getTraceMode() === 'prod') return
  const code = codeOf(event)
  remember(code)
  performance.mark(code, { startTime: time, detail: detailOf(event, data) })
}

/** A slice whose beginning was seen becomes a measure; any other event a mark. */
export const markSliceEvent = (
  event: EventType,
  time: number,
  data: TraceData,
  openSlices: Map<string, number>,
): void => {
  if (getTraceMode() === 'prod') return
  const { slice, phase } = event
  // A begin at 100 and an end at 250 give a measure of 150 ms; another end finds no start and
  // becomes a mark. A repeated begin replaces the start.
  const start = slice !== undefined && phase === 'end' ? openSlices.get(slice) : undefined
  if (slice !== undefined && phase === 'begin') openSlices.set(slice, time)
  if (slice === undefined || start === undefined) {
    markEvent(event, time, data)
    return
  }
  openSlices.delete(slice)
  remember(slice)
  // The measure bears the slice's name, so the detail carries the code of the event that ended it.
  const detail = { ...detailOf(event, data), traceEvent: codeOf(event) }
  performance.measure(slice, { start, end: time, detail })
}
