/*
 * Checks the byte limits and the merged cache usage that the device module reports for a simulated
 * machine. That module keeps what it has learnt in module-level variables and caches its result,
 * so a fresh copy is imported before each test. A test then sets facts on navigator or sends
 * reports, and reads the budgets back.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import type * as Device from './index.ts'

const MIB = 1_048_576

/**
 * The properties are defined on navigator itself, which hides the browser's own read-only ones.
 * Without `configurable`, a second call for the same name with another value would throw.
 */
const machine = (facts: Record<string, unknown>): void => {
  for (const [name, value] of Object.entries(facts)) {
    Object.defineProperty(navigator, name, { value, configurable: true })
  }
}

/**
 * Names each fact the budgets read, so that nothing from the host or an earlier test leaks in.
 */
const DESKTOP = {
  deviceMemory: undefined,
  userAgent: 'X11; Linux',
  userAgentData: undefined,
  maxTouchPoints: 0,
}

let device: typeof Device

beforeEach(async () => {
  // Must come before the import, which would otherwise return the copy that still holds the last
  // test's reports.
  vi.resetModules()
  machine(DESKTOP)
  device = await import('./index.ts')
})

test.each([
  ['unknown memory', {}, 'laptop'],
  ['2 GiB', { deviceMemory: 2 }, 'mobile'],
  ['4 GiB', { deviceMemory: 4 }, 'small'],
  ['8 GiB', { deviceMemory: 8 }, 'laptop'],
  ['a memory of 0', { deviceMemory: 0 }, 'laptop'],
  ['a tablet posing as a desktop', { userAgent: 'Macintosh', maxTouchPoints: 5 }, 'mobile'],
  [
    'user-agent data that denies it',
    { userAgent: 'Mobile', userAgentData: { mobile: false } },
    'laptop',
  ],
])('%s makes the device class', (_, facts, expected) => {
  // Set before the first read, since the budgets are computed then and kept.
  machine(facts)
  expect(device.getDeviceBudgets().device.class).toBe(expected)
})

test('only a smaller texture size corrects the GPU budgets, and nothing else', () => {
  // This read fills the cache, so the later expectations also show that a report drops it.
  expect(device.getDeviceBudgets().gpu.videoFrames).toBe(256 * MIB)
  device.reportMaxTextureSize({ maxTextureSize: 16_384 })
  device.reportMaxTextureSize({ maxTextureSize: 4096, renderer: 'a chip' })
  // Larger than the 4096 already known, so it must change nothing.
  device.reportMaxTextureSize({ maxTextureSize: 16_384 })
  const budgets = device.getDeviceBudgets()
  expect(budgets.device).toMatchObject({ class: 'laptop', gpuClass: 'small', maxTextureSize: 4096 })
  expect([budgets.gpu.videoFrames, budgets.cpu.memoryBlocks]).toEqual([128 * MIB, 64 * MIB])
  expect(device.describeDevice().gpuRenderer).toBe('a chip')
})

test('a quarter of the storage quota limits the block cache', () => {
  // A quarter is 250,000,000.25, which is rounded down to whole bytes.
  device.reportStorageQuota(1_000_000_001)
  expect(device.getDeviceBudgets().disk.blockCache).toBe(250_000_000)
  // A quarter of 100 GiB is far above the table's 2048 MiB, so the table's limit holds.
  device.reportStorageQuota(100 * 1024 * MIB)
  expect(device.getDeviceBudgets().disk.blockCache).toBe(2048 * MIB)
})

test('usage of several instances is merged by name', () => {
  device.registerCacheUsage('frames', 'gpu', () => ({ bytes: 5, budget: 10, entries: 1 }))
  const reader = (sizes: string) => () => ({ bytes: 1, budget: 2, sizes })
  const remove = device.trackCacheUsage('reads', 'cpu', reader('2x2'))
  device.trackCacheUsage('reads', 'cpu', reader('4x4'))
  expect(device.collectCacheUsage()).toEqual([
    { cache: 'frames', resource: 'gpu', bytes: 5, budget: 10, entries: 1 },
    { cache: 'reads', resource: 'cpu', bytes: 2, budget: 4, sizes: '2x2 4x4' },
  ])
  remove()
  expect(device.collectCacheUsage()[1]).toMatchObject({ bytes: 1, sizes: '4x4' })
})
