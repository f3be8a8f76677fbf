/*
 * Measures the heap that a long MP4 takes once opened and while 18,000 of its frames play through
 * a store of empty copies. The heap is read after forced collections, so it shows what is still
 * held and not what is merely uncollected. After each frame, every reported cache is also checked
 * against its budget. The page needs a browser that exposes gc and performance.memory.
 */
import { collectCacheUsage } from '../../packages/engine/engine/src/device/index.ts'
import { trimMediaCaches } from '../../packages/engine/engine/src/index.ts'
import {
  beginVideoDemandPass,
  disposeVideoFrameStore,
  endVideoDemandPass,
  registerVideoLookahead,
  requestVideoFrame,
} from '../../packages/engine/engine/src/video/index.ts'
import { createEmptyStore, createPlayhead, openVideo, requestOf } from './decoding.page.ts'
import type { Plan } from './plan.page.ts'

const MEBIBYTE = 1_048_576

export const heapBytes = async (): Promise<number> => {
  // What one collection sets free may be let go of only in a later task, so each is followed by a
  // pause of 50 ms and then repeated.
  for (let round = 0; round < 3; round += 1) {
    ;(globalThis as unknown as { gc: () => void }).gc()
    await new Promise((resolve) => {
      setTimeout(resolve, 50)
    })
  }
  return (performance as unknown as { memory: { usedJSHeapSize: number } }).memory.usedJSHeapSize
}

/**
 * A total for the whole page, so the cost of one file is the difference between a reading before
 * and one after opening it.
 */
const tableBytes = (): number =>
  collectCacheUsage().find(({ cache }) => cache === 'videoIndexes')!.bytes

export const inMebibytes = (bytes: number): string => `${(bytes / MEBIBYTE).toFixed(1)} MiB`

/** Ten minutes of a long file, drawn as fast as the frames come. */
export const measureMemory = async ({ urls }: Plan): Promise<string[]> => {
  const before = await heapBytes()
  const tablesBefore = tableBytes()
  const asset = await openVideo(urls.mp4)
  const tables = tableBytes() - tablesBefore
  // The index is written behind the back of whoever opened the file.
  await new Promise((resolve) => {
    setTimeout(resolve, 2000)
  })
  const opened = await heapBytes()
  const store = createEmptyStore()
  const playhead = createPlayhead(asset)
  const heaps: number[] = []
  const overBudget = new Set<string>()
  for (let frame = 0; frame < 18_000; frame += 1) {
    playhead.moveTo(frame)
    // Repeats the pass for the same frame until it is there. The timeout of 0 gives decoder
    // callbacks their turn; without it the loop would block them and never end.
    for (let isShown = false; !isShown;) {
      beginVideoDemandPass(store, performance.now())
      isShown = requestVideoFrame(store, requestOf(asset, frame)).frame !== undefined
      registerVideoLookahead(store, playhead)
      endVideoDemandPass(store)
      trimMediaCaches()
      if (!isShown) {
        await new Promise((resolve) => {
          setTimeout(resolve, 0)
        })
      }
    }
    for (const { cache, bytes, budget } of collectCacheUsage()) {
      if (bytes > budget) overBudget.add(cache)
    }
    // Samples at frames 2999, 5999 and on to 17,999: six values, one for each 100 s of film.
    if (frame % 3000 === 2999) heaps.push(await heapBytes())
  }
  disposeVideoFrameStore(store)
  return [
    `opening a long MP4 takes ${inMebibytes(opened - before)} of heap, ${inMebibytes(tables)} of them tables`,
    `heap while playing ten minutes: ${heaps.map(inMebibytes).join(', ')}; over budget: ${[...overBudget].join(', ') || 'nothing'}`,
  ]
}
