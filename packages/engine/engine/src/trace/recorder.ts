/*
 * Packs events into one preallocated array of numbers and turns it into a chunk when it is full or
 * flushed. writeRecord looks for a layout that fits the data's field names and types, and
 * writeWithLayout makes room before it writes. Layout ids and string indexes hold only within the
 * current chunk, so flush renews both tables along with the array's fill level.
 */
import { collectCacheUsage } from '../device/index.ts'
import { deliverChunk, takeQueuedChunks } from './chunk-queue.ts'
import { eventTypeOf } from './event-types.ts'
import type { EventType, FieldType, Layout, TraceData } from './event-types.ts'
import { encodeTraceChunk } from './trace-chunk.ts'
import type { TraceChunk } from './trace-chunk.ts'

/** Values in one chunk. A record takes its layout's id, its time and one value per field. */
const CAPACITY = 8192
const HEAD_SLOTS = 2

const MEMORY_USE = eventTypeOf('memory', 'USE', { phase: 'counter' })

const values = new Float64Array(CAPACITY)
let used = 0
let chunkNumber = 0
let chunkLayouts: Layout[] = []
let strings: string[] = []
let stringIndexes = new Map<string, number>()
let isMemoryDue = true

const typeOfField = (value: unknown): FieldType | undefined => {
  // Null, undefined, objects and functions give undefined here, and their fields are left out of
  // the record.
  const type = typeof value
  return type === 'number' || type === 'string' || type === 'boolean' ? type : undefined
}

const indexOfString = (text: string): number => {
  let index = stringIndexes.get(text)
  if (index === undefined) {
    // push returns the new length, so the first text gets index 0.
    index = strings.push(text) - 1
    stringIndexes.set(text, index)
  }
  return index
}

const numberOf = (value: unknown): number =>
  typeof value === 'string' ? indexOfString(value) : Number(value)

const flush = (): void => {
  const chunk = encodeTraceChunk(chunkLayouts, strings, values.subarray(0, used))
  chunkNumber += 1
  used = 0
  chunkLayouts = []
  strings = []
  stringIndexes = new Map()
  isMemoryDue = true
  // Delivery comes after the reset, so events emitted by the consumer go into the new chunk. The
  // encoded chunk holds copies, so the array can be reused.
  deliverChunk(chunk)
}

/** Every chunk begins with the usage of every cache. */
const writeMemoryUse = (time: number): void => {
  // Lowered first, because the records written below come back through makeRoom and would start
  // this again without end.
  isMemoryDue = false
  const usage = collectCacheUsage()
  const needed = usage.reduce((sum, record) => sum + HEAD_SLOTS + Object.keys(record).length, 0)
  if (used > 0 && used + needed > CAPACITY) {
    flush()
    isMemoryDue = false
  }
  for (const record of usage) writeRecord(MEMORY_USE, time, record)
}

const makeRoom = (fieldCount: number, time: number): void => {
  if (isMemoryDue) writeMemoryUse(time)
  // A record with one field takes three slots: at 8189 used it just fits, at 8190 it needs a new
  // chunk.
  if (used + HEAD_SLOTS + fieldCount <= CAPACITY) return
  flush()
  writeMemoryUse(time)
}

/** Writes nothing that counts unless every member of the data fits the layout, in order. */
const writeWithLayout = (layout: Layout, time: number, data: TraceData): boolean => {
  // Room must be made before any text is indexed, since a flush empties the string table.
  makeRoom(layout.names.length, time)
  let field = 0
  for (const name in data) {
    const value = data[name]
    const type = typeOfField(value)
    if (type === undefined) continue
    // A surplus field also fails here, as the layout has no name at that place, so nothing is
    // written beyond the reserved room.
    if (layout.names[field] !== name || layout.types[field] !== type) return false
    values[used + HEAD_SLOTS + field] = numberOf(value)
    field += 1
  }
  if (field !== layout.names.length) return false
  // The id is the layout's place in this chunk's list, given at its first use in the chunk.
  if (layout.chunk !== chunkNumber) {
    layout.chunk = chunkNumber
    layout.id = chunkLayouts.push(layout) - 1
  }
  values[used] = layout.id
  values[used + 1] = time
  // Only this makes the record count; after a failed attempt the next one overwrites the same
  // slots.
  used += HEAD_SLOTS + field
  return true
}

const newLayout = (event: EventType, data: TraceData): Layout => {
  const fields = Object.entries(data).flatMap(([name, value]) => {
    const type = typeOfField(value)
    return type ? [{ name, type }] : []
  })
  const layout: Layout = {
    event,
    names: fields.map(({ name }) => name),
    types: fields.map(({ type }) => type),
    chunk: -1,
    id: -1,
  }
  event.layouts.push(layout)
  return layout
}

/** In the steady state this allocates nothing: the event's last layout fits again. */
export const writeRecord = (event: EventType, time: number, data: TraceData): void => {
  if (event.lastLayout && writeWithLayout(event.lastLayout, time, data)) return
  // The search itself writes the record, through the first layout that fits.
  event.lastLayout = event.layouts.find((layout) => writeWithLayout(layout, time, data))
  if (event.lastLayout) return
  event.lastLayout = newLayout(event, data)
  writeWithLayout(event.lastLayout, time, data)
}

export const flushTraceChunks = (): { chunks: TraceChunk[]; dropped: number } => {
  // An empty buffer makes no chunk. With a consumer set, the flushed chunk goes there and not into
  // the result.
  if (used > 0) flush()
  return takeQueuedChunks()
}
