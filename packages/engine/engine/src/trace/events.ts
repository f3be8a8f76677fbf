/*
 * Turns a lane's declarations into one emitter function per event name. A call to an emitter takes
 * the time once and uses it for both the binary record and the developer mark, then reports a
 * breach if the event is declared as one. Nothing happens where there is no performance object.
 */
import { reportBreach } from './breaches.ts'
import { markSliceEvent } from './developer-marks.ts'
import { codeOf, eventTypeOf } from './event-types.ts'
import type { BreachAttribution, BreachKind, TraceData, TraceDeclaration } from './event-types.ts'
import { writeRecord } from './recorder.ts'

export type TraceEmitter = (data: TraceData) => void

type SliceOptions = Pick<TraceDeclaration, 'phase' | 'slice'>

export const traceEvent = (options: SliceOptions = {}): TraceDeclaration => ({ ...options })

export const traceBreach = (
  breach: BreachKind,
  attribution?: BreachAttribution,
  options: SliceOptions = {},
): TraceDeclaration => ({ ...options, breach, attribution })

const createEmitter = (
  lane: string,
  name: string,
  declaration: TraceDeclaration,
  openSlices: Map<string, number>,
): TraceEmitter => {
  const { phase, slice } = declaration
  // Checked at declaration, so a missing slice fails when the lane is set up and not at the first
  // event.
  if ((phase === 'begin' || phase === 'end') && !slice) {
    throw new Error(`Trace event ${name} requires a slice`)
  }
  const event = eventTypeOf(lane, name, declaration)
  return (data) => {
    if (typeof performance === 'undefined') return
    const time = performance.now()
    writeRecord(event, time, data)
    markSliceEvent(event, time, data, openSlices)
    // This comes last because reportBreach can throw; the record and the mark are then already
    // made.
    if (event.breach) reportBreach(codeOf(event), event.breach, data, event.attribution)
  }
}

export const declareTraceEvents = <Name extends string>(
  lane: string,
  declarations: Record<Name, TraceDeclaration>,
): Record<Name, TraceEmitter> => {
  // The emitters of one call share this map, so the begin and end of a slice must be declared
  // together to be paired.
  const openSlices = new Map<string, number>()
  const emitters = Object.entries<TraceDeclaration>(declarations).map(([name, declaration]) => [
    name,
    createEmitter(lane, name, declaration, openSlices),
  ])
  return Object.fromEntries(emitters) as Record<Name, TraceEmitter>
}
