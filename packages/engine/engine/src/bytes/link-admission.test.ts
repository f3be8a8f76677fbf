/*
 * Drives the admission of reads with a clock that the tests set by hand, so latency and throughput
 * come out exact. `ask` requests a read and records its outcome, `transfer` plays an admitted one
 * to its end, and `settled` waits for the pass that follows.
 */
import { beforeEach, expect, test } from 'vitest'

import { createLinkAdmission } from './link-admission.ts'
import type { AdmittedRead, LinkAdmission } from './link-admission.ts'

let time: number
let links: LinkAdmission

beforeEach(() => {
  time = 0
  links = createLinkAdmission(() => time)
})

/**
 * Passes run as microtasks, which are done before a timer of 0 ms fires.
 */
const settled = (): Promise<void> => new Promise((resolve) => setTimeout(resolve, 0))

const ask = (dueAt: number, offset = 0, signal?: AbortSignal) => {
  const state: { read?: AdmittedRead; failure?: unknown } = {}
  const request = { link: 'storage', offset, length: 1000, dueIn: () => dueAt - time, signal }
  links.request(request).then(
    (read) => (state.read = read),
    (failure: unknown) => (state.failure = failure),
  )
  return state
}

/** One read that takes 100 ms to its first byte and 100 ms for 1,000 bytes. */
const transfer = async (state: { read?: AdmittedRead }): Promise<void> => {
  time += 100
  state.read!.firstByte()
  time += 100
  state.read!.end(1000)
  await settled()
}

test('a read that is not due waits on an unmeasured link until it is', async () => {
  const read = ask(500)
  await settled()
  // A link without measurements counts as infinitely fast and without latency, so a read due in
  // 500 ms can wait. Moving the clock starts nothing by itself; `reconsider` asks for the next
  // pass.
  expect(read.read).toBeUndefined()
  time = 500
  links.reconsider()
  await settled()
  expect(read.read).toBeDefined()
})

test('a read without a due time waits for an idle link', async () => {
  const first = ask(Infinity)
  const second = ask(Infinity, 1000)
  await settled()
  expect([first.read, second.read].map(Boolean)).toEqual([true, false])
  await transfer(first)
  expect(second.read).toBeDefined()
})

test('overdue reads go together; a later one only when more at a time has proved faster', async () => {
  await settled()
  const running = ask(0)
  await settled()
  await transfer(running)
  const [overdue, also, later] = [ask(time), ask(time - 5, 1000), ask(time + 150, 2000)]
  // The first two are due by now and start within `request`. The third, due in 150 ms, waits,
  // since nothing has been measured yet with two reads at a time.
  await settled()
  expect([overdue.read, also.read, later.read].map(Boolean)).toEqual([true, true, false])
  await transfer(overdue)
  await transfer(also)
  expect(later.read).toBeDefined()
})

test('a withdrawn read leaves the queue with its reason', async () => {
  const running = ask(Infinity)
  const controller = new AbortController()
  const withdrawn = ask(Infinity, 0, controller.signal)
  const next = ask(Infinity, 1000)
  controller.abort('not needed')
  await settled()
  expect(withdrawn.failure).toBe('not needed')
  // If the withdrawn read were still queued, its lower offset would put it before `next`.
  await transfer(running)
  expect(next.read).toBeDefined()
})
