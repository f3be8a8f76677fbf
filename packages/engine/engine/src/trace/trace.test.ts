/*
 * Tests the trace through its public exports, mostly by decoding the chunks it produces and
 * comparing the records. readChunk repeats the byte layout independently of the encoder, so a
 * change of format must be made in both. Every test starts with newly loaded modules, because the
 * buffer, queue, mode, listeners, lanes and anchors all live in module variables.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import type * as Device from '../device/index.ts'
import type * as Trace from './index.ts'

/**
 * The part of a decoded record that the tests compare, with indexes already replaced by names and
 * texts.
 */
type ReadRecord = { event: string; time: number; data: Record<string, unknown> }
/**
 * Only the leading members of an event entry are typed, since the reader needs just the lane index
 * and the name.
 */
type Dictionary = {
  lanes: string[]
  events: [number, string][]
  layouts: [number, [string, string][]][]
  strings: string[]
}

/** Reads a chunk as its consumers do, from nothing but its own dictionary. */
const readChunk = (chunk: Uint8Array): ReadRecord[] => {
  // The view keeps the chunk's own offset and length, so a chunk that is part of a larger buffer
  // is read correctly too.
  const view = new DataView(chunk.buffer, chunk.byteOffset, chunk.byteLength)
  const length = view.getUint32(4, true)
  const dictionary: Dictionary = JSON.parse(
    new TextDecoder().decode(chunk.subarray(12, 12 + length)),
  )
  const start = Math.ceil((12 + length) / 8) * 8
  const values = Array.from({ length: view.getUint32(8, true) }, (_, index) =>
    view.getFloat64(start + index * 8, true),
  )
  // Checks the version and that the chunk ends exactly after its last value.
  expect([view.getUint32(0, true), chunk.length]).toEqual([1, start + values.length * 8])
  const records: ReadRecord[] = []
  // Each pass takes one record off the front: layout id, time, then as many values as the layout
  // has fields. A wrong field count would shift all later records.
  while (values.length > 0) {
    const [eventIndex, fields] = dictionary.layouts[values.shift()!]!
    const [lane, name] = dictionary.events[eventIndex]!
    const time = values.shift()!
    const data = fields.map(([field, type]) => {
      const value = values.shift()!
      if (type === 'string') return [field, dictionary.strings[value]]
      // Booleans were stored as 1 and 0.
      return [field, type === 'boolean' ? value === 1 : value]
    })
    records.push({
      event: `${dictionary.lanes[lane]}.${name}`,
      time,
      data: Object.fromEntries(data),
    })
  }
  return records
}

let trace: typeof Trace
let device: typeof Device

/**
 * Flushes first, so events still in the buffer are included; calling it again returns only what
 * came since.
 */
const readAll = (): ReadRecord[] => trace.flushTraceChunks().chunks.flatMap(readChunk)

beforeEach(async () => {
  // Must come before the imports below, which would otherwise return the modules of the previous
  // test with their state. Device is imported after it too, so the test and the trace share one
  // instance.
  vi.resetModules()
  // Keeps expected warnings out of the output and lets a test count them.
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  device = await import('../device/index.ts')
  trace = await import('./index.ts')
})
afterEach(() => {
  vi.restoreAllMocks()
})

// The four shapes need three layouts: the third fits the first one's again, and the fourth has
// text where that has a number. The object member is left out of the record. The exact comparison
// also relies on no cache being registered, since its usage would open the chunk as another
// record.
test('records keep their shape through changing layouts and chunks', () => {
  const { READ } = trace.declareTraceEvents('storage', { READ: trace.traceEvent() })
  const shapes = [
    { source: 'a.mp4', bytes: 12 },
    { source: 'a.mp4', bytes: 13, isLast: true, ignored: { deep: 1 } },
    { source: 'b.mp4', bytes: 14 },
    { source: 'b.mp4', bytes: 'many' },
  ]
  for (const shape of shapes) READ(shape)
  expect(readAll().map(({ data }) => data)).toEqual([
    shapes[0],
    { source: 'a.mp4', bytes: 13, isLast: true },
    shapes[2],
    shapes[3],
  ])
  // The layout is known from the flushed chunk but needs a new id in this one, as the dictionary
  // starts empty.
  READ(shapes[0]!)
  expect(readAll()).toMatchObject([{ event: 'storage.READ', data: shapes[0] }])
  expect(trace.flushTraceChunks()).toEqual({ chunks: [], dropped: 0 })
})

test('a full buffer makes a chunk, and every chunk begins with the memory in use', () => {
  device.registerCacheUsage('frames', 'gpu', () => ({ bytes: 7, budget: 9 }))
  const { TICK } = trace.declareTraceEvents('transport', { TICK: trace.traceEvent() })
  const chunks: Uint8Array[] = []
  trace.setTraceConsumer((chunk) => chunks.push(chunk))
  // Each tick takes three slots, so 3000 ticks need 9000, more than one chunk's 8192 and less than
  // two.
  for (let index = 0; index < 3000; index += 1) TICK({ index })
  trace.flushTraceChunks()
  const records = chunks.map(readChunk)
  expect(records.length).toBe(2)
  for (const [first] of records) {
    expect(first).toMatchObject({ event: 'memory.USE', data: { cache: 'frames', bytes: 7 } })
  }
  const ticks = records.flat().filter(({ event }) => event === 'transport.TICK')
  // The full sequence shows that no tick is lost or doubled where the chunks meet.
  expect(ticks.map(({ data }) => data.index)).toEqual(Array.from({ length: 3000 }, (_, i) => i))
})

test('without a consumer the oldest chunks give way to the budget', () => {
  const budget = device.getDeviceBudgets().cpu.traceBuffer
  const { TICK } = trace.declareTraceEvents('transport', { TICK: trace.traceEvent() })
  // In production no performance entries are made, which keeps this long loop to the recording
  // alone.
  trace.configureTrace({ mode: 'prod' })
  // A tick takes three values of eight bytes, 24 in all, so this writes about a tenth more than
  // the budget holds.
  for (let index = 0; index < (budget / 24) * 1.1; index += 1) TICK({ index })
  const { chunks, dropped } = trace.flushTraceChunks()
  const bytes = chunks.reduce((sum, chunk) => sum + chunk.length, 0)
  expect(dropped).toBeGreaterThan(0)
  expect(bytes).toBeLessThanOrEqual(budget)
  // Whole chunks are dropped, so the queue ends somewhat below the budget; the lower bound shows
  // that no more than needed was dropped.
  expect(bytes).toBeGreaterThan(budget * 0.95)
})

test('breaches reach listeners and warn once a second in production, and fail tests that ask', () => {
  const { SKIP, MISMATCH } = trace.declareTraceEvents('draw', {
    SKIP: trace.traceBreach('performance', 'args'),
    MISMATCH: trace.traceBreach('correctness'),
  })
  const heard: Trace.TraceBreach[] = []
  trace.onTraceBreach((breach) => heard.push(breach))
  trace.setTraceContext(() => ({ device: 'laptop' }))
  trace.configureTrace({ mode: 'prod' })
  // All three fall within one second under one code, so the listener hears three breaches while
  // the console gets one warning.
  for (const holdCause of ['decode', 'read', 'read']) SKIP({ holdCause, sourceKind: 'video' })
  expect(heard.map(({ cause }) => cause)).toEqual(['decode', 'read', 'read'])
  expect(heard[0]).toMatchObject({ code: 'draw.SKIP', context: { device: 'laptop' } })
  expect(console.warn).toHaveBeenCalledOnce()
  // The declaration itself is accepted; the error comes when the event is emitted, even in
  // production.
  expect(() => MISMATCH({})).toThrow('Correctness breach draw.MISMATCH declares no attribution')
  trace.configureTrace({ mode: 'test', fails: ['performance'] })
  // The message takes its ending from the data's cause field, not from holdCause, which feeds the
  // blame.
  expect(() => SKIP({ cause: 'late' })).toThrow('[trace] BREACH draw.SKIP: late')
})

test('a slice becomes a measure only when its beginning was seen', () => {
  const { BEGIN, END } = trace.declareTraceEvents('transport', {
    BEGIN: trace.traceEvent({ phase: 'begin', slice: 'hold' }),
    END: trace.traceEvent({ phase: 'end', slice: 'hold' }),
  })
  // The performance object is global and outlives the module reset, so marks of earlier tests
  // would match the filter below.
  performance.clearMarks()
  // This end has no start and becomes a mark; the last one closes the slice and becomes the
  // measure.
  END({})
  BEGIN({})
  END({})
  const entries = performance.getEntries().filter(({ name }) => /hold|transport/.test(name))
  expect(entries.map(({ name, entryType }) => `${entryType} ${name}`).toSorted()).toEqual([
    'mark transport.BEGIN',
    'mark transport.END',
    'measure hold',
  ])
  const withoutSlice = { END: trace.traceEvent({ phase: 'end' }) }
  expect(() => trace.declareTraceEvents('x', withoutSlice)).toThrow('requires a slice')
})

test('records of the audio thread are placed by the clock anchors', () => {
  trace.declareExternalTraceLane(
    'worklet',
    { clock: 'audio-frames' },
    {
      SILENCE: {
        args: ['voice', 'cause'],
        enums: { cause: ['late', 'starved'] },
        breach: 'performance',
      },
    },
  )
  // Each row holds the event index, a sequence number, the frame, voice and cause, and three
  // unused values. Index 9 is not declared, so the second row must disappear.
  const records = [
    [0, 1, 96_000, 3, 1, 0, 0, 0],
    [9, 2, 96_000, 3, 1, 0, 0, 0],
    [0, 3, 48_000, 4, 5, 0, 0, 0],
  ]
  const batch = new Float64Array(records.flat())
  trace.ingestExternalTrace('worklet', batch, 48_000)
  // Without an anchor the whole batch is dropped, not kept for later.
  expect(readAll()).toEqual([])
  // One anchor gives no slope, so the sample rate does: 96,000 is 48,000 frames later, which at
  // 48,000 per second is 1000 ms, hence 2000.
  trace.addTraceClockAnchor({ contextFrame: 48_000, perfNowMs: 1000 })
  trace.ingestExternalTrace('worklet', batch, 48_000)
  expect(readAll()).toEqual([
    { event: 'worklet.SILENCE', time: 2000, data: { voice: 3, cause: 'starved' } },
    { event: 'worklet.SILENCE', time: 1000, data: { voice: 4, cause: 5 } },
  ])
  // With two anchors the line runs through both, so frame 96,000 now falls at 2010 and no longer
  // at the 2000 of the nominal rate.
  trace.addTraceClockAnchor({ contextFrame: 96_000, perfNowMs: 2010 })
  trace.ingestExternalTrace('worklet', batch.subarray(0, 8), 48_000)
  expect(readAll()[0]!.time).toBeCloseTo(2010)
  // Twelve values are one and a half records.
  expect(() => trace.ingestExternalTrace('worklet', batch.subarray(0, 12), 48_000)).toThrow(
    'complete records',
  )
  expect(() => trace.reportExternalBreach('worklet', 'OTHER', {})).toThrow('Not a breach')
})
