/*
 * Checks the range runtime through its public calls: demand passes, eviction, withdrawal, back-off
 * and patient reads. Each test gets a fresh runtime, whose disposal afterwards cancels whatever
 * still runs. The sources are plain functions, and reads settle asynchronously, so several tests
 * wait for pendingRequests to reach zero before they look at the outcome.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { RangeReadError } from './byte-source.ts'
import type { ByteRange, ByteSource } from './byte-source.ts'
import type { RangeRuntime } from './range-entry.ts'
import {
  beginRangeDemandPass,
  createRangeRuntime,
  demandRange,
  disposeRangeRuntime,
  endRangeDemandPass,
  readRange,
} from './range-runtime.ts'

/**
 * Four quarters of this must fit into the runtime's maxBytes and five must not, or the first test
 * fails.
 */
const BUDGET = 16 * 1_048_576

let runtime: RangeRuntime
let changes: number

beforeEach(() => {
  changes = 0
  runtime = createRangeRuntime({ onChange: () => (changes += 1) })
})
afterEach(() => disposeRangeRuntime(runtime))

const sourceOf = (id: string, read: (range: ByteRange) => Promise<Uint8Array>): ByteSource => ({
  id,
  size: 100 * 1_048_576,
  read,
})
const zeroes = sourceOf('zeroes', async ({ length }) => new Uint8Array(length))
const inPass = (...ranges: ByteRange[]): void => {
  beginRangeDemandPass(runtime)
  for (const range of ranges) demandRange(runtime, zeroes, range, performance.now())
  endRangeDemandPass(runtime)
}
const isIdle = (): boolean => runtime.pendingRequests === 0

test('a range arrives, stays within the budget, and the oldest go first', async () => {
  const quarter = BUDGET / 4
  const ranges = [0, 1, 2, 3, 4].map((part) => ({ offset: part * quarter, length: quarter }))
  for (const range of ranges) {
    inPass(range)
    await vi.waitUntil(isIdle, 15_000)
  }
  // The fifth range arrived after its own pass had ended, so five quarters are held until this
  // empty pass drops the oldest and stops at the budget.
  inPass()
  expect(runtime.bytes).toBe(BUDGET)
  expect(changes).toBeGreaterThan(0)
  beginRangeDemandPass(runtime)
  // The evicted range starts a new read here, so its bytes are still undefined when the status
  // returns.
  const status = ranges.map((range) => demandRange(runtime, zeroes, range, performance.now()))
  endRangeDemandPass(runtime)
  expect(status.map(({ bytes }) => bytes !== undefined)).toEqual([false, true, true, true, true])
})

test('a read that nobody demands any more is withdrawn', async () => {
  let reason: unknown
  let hasStarted = false
  const slow: ByteSource = {
    id: 'slow',
    read: (_, { signal } = {}) =>
      new Promise((__, reject) => {
        hasStarted = true
        signal!.addEventListener('abort', () => {
          reason = signal!.reason
          reject(signal!.reason)
        })
      }),
  }
  beginRangeDemandPass(runtime)
  demandRange(runtime, slow, { offset: 0, length: 1 }, performance.now())
  endRangeDemandPass(runtime)
  // The source must have been called before the demand ends; otherwise it has no signal listener
  // and reason stays undefined.
  await vi.waitUntil(() => hasStarted, 15_000)
  // An entry without bytes that the pass does not demand is dropped whatever the budget, and
  // dropping it aborts the read.
  inPass()
  await vi.waitUntil(isIdle, 15_000)
  expect(reason).toMatchObject({ message: 'Range demand withdrawn' })
})

test('failures that may pass back off before each new read', async () => {
  let reads = 0
  const failing = sourceOf('failing', async () => {
    reads += 1
    throw new RangeReadError('busy', { retryable: true })
  })
  const range = { offset: 0, length: 1 }
  const delays: number[] = []
  // A clock moved by hand: demandRange compares only the time it is given, so the test need not
  // sit out the delays.
  let now = 0
  for (let attempt = 0; attempt < 7; attempt += 1) {
    demandRange(runtime, failing, range, now)
    await vi.waitUntil(isIdle, 15_000)
    const entry = [...runtime.entries.values()][0]!
    delays.push(entry.retryDelay!)
    // This demand turns the delay into a time and clears it, which is why the delay is noted
    // first. In the first round retryAt becomes 0 + 250, in the second 250 + 500.
    expect(demandRange(runtime, failing, range, now).loading).toBe(false)
    now = entry.retryAt
  }
  expect(delays).toEqual([250, 500, 1000, 2000, 4000, 5000, 5000])
  expect(reads).toBe(7)
})

test('bytes that a damaged file names beyond its end are an error of that range alone', async () => {
  const beyond = { offset: zeroes.size!, length: 10 }
  beginRangeDemandPass(runtime)
  // The first two are refused before an entry is made, so their errors come back at once and no
  // read starts.
  const [bad, empty, good] = [beyond, { offset: 0, length: 0 }, { offset: 0, length: 10 }].map(
    (range) => demandRange(runtime, zeroes, range, performance.now()),
  )
  endRangeDemandPass(runtime)
  expect([bad!.error?.retryable, empty!.error?.retryable, good!.loading]).toEqual([
    false,
    false,
    true,
  ])
  await expect(readRange(runtime, zeroes, beyond)).rejects.toThrow('exceeds source size')
})

test('reading waits out passing failures and gives up on others', async () => {
  let reads = 0
  // The TypeError counts as retryable, so readRange waits out the first back-off and reads again.
  const flaky = sourceOf('flaky', async ({ length }) => {
    reads += 1
    if (reads === 1) throw new TypeError('fetch failed')
    return new Uint8Array(length)
  })
  expect((await readRange(runtime, flaky, { offset: 0, length: 8 })).length).toBe(8)
  const short = sourceOf('short', async () => new Uint8Array(3))
  await expect(readRange(runtime, short, { offset: 0, length: 8 })).rejects.toThrow(
    'Source short returned 3 bytes for a 8-byte range',
  )
})
