/*
 * Encodes layouts, strings and numbers into one byte array that can be read without further
 * knowledge of the events. The dictionary is JSON whose parts refer to each other by position:
 * values to layouts and strings, layouts to events, events to lanes. The order of the layouts and
 * strings passed in must therefore be kept.
 */
import type { EventType, Layout } from './event-types.ts'

/** A finished, self-describing piece of the trace. */
export type TraceChunk = Uint8Array<ArrayBuffer>

const CHUNK_VERSION = 1
/**
 * Three unsigned 32-bit numbers of four bytes each.
 */
const HEADER_BYTES = 12
const VALUE_BYTES = Float64Array.BYTES_PER_ELEMENT

const attributionOf = ({ attribution }: EventType): unknown => {
  if (attribution === undefined) return null
  return attribution === 'args' ? 'args' : [attribution.cause, attribution.sourceKind]
}

const dictionaryOf = (layouts: readonly Layout[], strings: readonly string[]): string => {
  // Events are told apart by identity, so several layouts of one event share one entry.
  const events = [...new Set(layouts.map(({ event }) => event))]
  const lanes = [...new Set(events.map(({ lane }) => lane))]
  return JSON.stringify({
    lanes,
    events: events.map((event) => [
      lanes.indexOf(event.lane),
      event.name,
      event.phase,
      event.slice ?? null,
      event.breach ? 1 : 0,
      event.breach ?? null,
      attributionOf(event),
    ]),
    layouts: layouts.map(({ event, names, types }) => [
      events.indexOf(event),
      names.map((name, index) => [name, types[index]]),
    ]),
    strings,
  })
}

/** Little-endian: version, dictionary length, value count, the dictionary, padding, the values. */
export const encodeTraceChunk = (
  layouts: readonly Layout[],
  strings: readonly string[],
  values: Float64Array,
): TraceChunk => {
  const dictionary = new TextEncoder().encode(dictionaryOf(layouts, strings))
  // Rounds up to a multiple of eight, the alignment a Float64Array needs: 12 + 101 = 113 bytes put
  // the values at 120. The header keeps the unpadded length, so readers must round likewise.
  const valuesOffset = Math.ceil((HEADER_BYTES + dictionary.length) / VALUE_BYTES) * VALUE_BYTES
  const chunk = new Uint8Array(valuesOffset + values.length * VALUE_BYTES)
  const view = new DataView(chunk.buffer)
  view.setUint32(0, CHUNK_VERSION, true)
  view.setUint32(4, dictionary.length, true)
  view.setUint32(8, values.length, true)
  chunk.set(dictionary, HEADER_BYTES)
  values.forEach((value, index) => view.setFloat64(valuesOffset + index * VALUE_BYTES, value, true))
  return chunk
}
