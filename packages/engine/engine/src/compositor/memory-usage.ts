/*
 * Reports how much GPU memory one compositor holds, as a set of named readers that are each
 * registered with the device's cache tracking. Every reader works out its numbers when called, so
 * it sees the state of that moment. The function returned to the caller undoes all the
 * registrations together.
 */
import { getDeviceBudgets, trackCacheUsage } from '../device/index.ts'
import type { CacheUsage } from '../device/index.ts'
import type { Compositor } from './compositor.ts'

const usageOf = (cache: { bytes: number; maxBytes: number }, entries: number): CacheUsage => ({
  bytes: cache.bytes,
  budget: cache.maxBytes,
  entries,
})

/** Lists a compositor's memory among the page's caches until the result is called. */
export const trackCompositorMemory = (compositor: Compositor): (() => void) => {
  const { gl, texturePool, textCache, pictures } = compositor
  const readers: Record<string, () => CacheUsage> = {
    texturePool: () => usageOf(texturePool, texturePool.free.length),
    rasterCache: () => usageOf(textCache, textCache.entries.size),
    textFrame: () => {
      // Looked up on each read, since the compositor may have no such frame and may gain or
      // replace one later.
      const frame = compositor.multisample
      if (!frame) return { bytes: 0, budget: getDeviceBudgets().gpu.textFrame, entries: 0 }
      return usageOf(frame, frame.bytes > 0 ? 1 : 0)
    },
    stillTextures: () => usageOf(pictures, pictures.entries.size),
    webglCanvas: () => {
      const { drawingBufferWidth: width, drawingBufferHeight: height } = gl
      return { bytes: width * height * 4, budget: 0, entries: 1, sizes: `${width}x${height}` }
    },
  }
  const stops = Object.entries(readers).map(([cache, read]) => trackCacheUsage(cache, 'gpu', read))
  return () => {
    for (const stop of stops) stop()
  }
}
