/*
 * Brings events from another thread, sent as fixed-size rows of numbers, into the same trace as
 * the page's own. A lane must be declared first, because a row names its event only by its index
 * in the declarations. ingestExternalTrace converts frames to page time through the clock anchors,
 * then records and marks each row. Breaches are reported separately, through reportExternalBreach.
 */
import { reportBreach } from './breaches.ts'
import { frameClock } from './clock-anchors.ts'
import { markEvent } from './developer-marks.ts'
import { eventTypeOf } from './event-types.ts'
import type { BreachKind, EventType, TraceData } from './event-types.ts'
import { writeRecord } from './recorder.ts'

export type ExternalTraceDeclaration = {
  args: readonly string[]
  /** Labels that an argument's numbers index. */
  enums?: Readonly<Record<string, readonly string[]>>
  breach?: BreachKind
}

type ExternalEvent = ExternalTraceDeclaration & { event: EventType }

/** Event index, sequence number, context frame, then the arguments. */
const RECORD_VALUES = 8
const FIRST_ARGUMENT = 3
/**
 * Eight values less three leading ones leave room for five arguments.
 */
const MOST_ARGUMENTS = RECORD_VALUES - FIRST_ARGUMENT

const lanes = new Map<string, ExternalEvent[]>()
const warnedLanes = new Set<string>()

const checkDeclaration = (name: string, { args, enums = {} }: ExternalTraceDeclaration): void => {
  if (args.length > MOST_ARGUMENTS) {
    throw new Error(`External trace event ${name} has more than ${MOST_ARGUMENTS} args`)
  }
  // An enum for a name outside args would never be looked up, so a misspelt one is refused here.
  const unknown = Object.keys(enums).find((argument) => !args.includes(argument))
  if (unknown !== undefined) {
    throw new Error(`External trace event ${name} enum references undeclared arg ${unknown}`)
  }
}

export const declareExternalTraceLane = (
  lane: string,
  _options: { clock: 'audio-frames' },
  declarations: Record<string, ExternalTraceDeclaration>,
): void => {
  const events = Object.entries(declarations).map(([name, declaration]) => {
    checkDeclaration(name, declaration)
    return { ...declaration, event: eventTypeOf(lane, name, { breach: declaration.breach }) }
  })
  lanes.set(lane, events)
}

const dataOf = ({ args, enums }: ExternalEvent, record: Float64Array): TraceData =>
  Object.fromEntries(
    args.map((name, index) => {
      const value = record[FIRST_ARGUMENT + index]!
      // With the labels late and starved, 1 becomes starved, while 5 has no label and stays a
      // number.
      return [name, enums?.[name]?.[value] ?? value]
    }),
  )

/** Places a batch of records made on the audio rendering thread on the page's timeline. */
export const ingestExternalTrace = (
  lane: string,
  values: Float64Array,
  sampleRate: number,
): void => {
  if (values.length % RECORD_VALUES !== 0) {
    throw new Error('Trace records must contain complete records')
  }
  const events = lanes.get(lane)
  if (!events) throw new Error(`Unknown external trace lane: ${lane}`)
  if (typeof performance === 'undefined') return
  const timeOf = frameClock(sampleRate)
  if (!timeOf) {
    // A lane warns once, however many batches are dropped before the first anchor.
    if (!warnedLanes.has(lane)) {
      console.warn(`[trace] Dropping ${lane} records because no clock anchor is registered`)
    }
    warnedLanes.add(lane)
    return
  }
  for (let start = 0; start < values.length; start += RECORD_VALUES) {
    // A view into the batch, not a copy; dataOf reads it at once and keeps only plain values.
    const record = values.subarray(start, start + RECORD_VALUES)
    const declared = events[record[0]!]
    const time = timeOf(record[2]!)
    // A row with an undeclared index or a frame that is not a number is skipped, and the rest of
    // the batch goes on.
    if (!declared || Number.isNaN(time)) continue
    const data = dataOf(declared, record)
    writeRecord(declared.event, time, data)
    // A frame from before the page's time origin gives a negative time, which performance.mark
    // rejects. The record above keeps the true value.
    markEvent(declared.event, Math.max(0, time), data)
  }
}

export const reportExternalBreach = (lane: string, name: string, data: TraceData): void => {
  const breach = lanes.get(lane)?.find(({ event }) => event.name === name)?.breach
  if (!breach) throw new Error(`Not a breach of external trace lane ${lane}: ${name}`)
  // No attribution is passed, so listeners see a null cause and sourceKind.
  reportBreach(`${lane}.${name}`, breach, data)
}
