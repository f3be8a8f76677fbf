/*
 * Keeps the indexes of opened media in memory, so that a file is read once however many callers
 * ask for it, and lets go of the least recently opened when they exceed the budget. The map holds
 * promises rather than results, which lets callers join an opening that is still running. The size
 * of an index is recorded when its opening succeeds; until then it counts as zero bytes and is not
 * trimmed.
 */
import { unitsToTicks } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import { trimBlockCaches } from '../bytes/index.ts'
import type { ByteSource } from '../bytes/index.ts'
import { getDeviceBudgets, registerCacheUsage } from '../device/index.ts'
import { settleWithSignal } from '../tasks/index.ts'
import { frameTicks } from './media-index.ts'
import type { MediaIndex, VideoMediaIndex } from './media-index.ts'
import { trimMetadataFiles } from './metadata-cache/metadata-directory.ts'
import { readVideoMetadata, withKey } from './read-video-metadata.ts'
import type { MediaFileKind } from './read-video-metadata.ts'

export type OpenRequest = { key: string; source: ByteSource; signal?: AbortSignal }

/** An opened video. Frames are kept by media key, so assets of one file share them. */
export type VideoAsset = VideoMediaIndex & { assetId: string; key: string }

/** Indexes by media key, the least recently opened first. */
const openIndexes = new Map<string, Promise<MediaIndex>>()
const indexBytes = new Map<string, number>()

const heldBytes = (): number => {
  let bytes = 0
  for (const key of openIndexes.keys()) bytes += indexBytes.get(key) ?? 0
  return bytes
}

registerCacheUsage('videoIndexes', 'cpu', () => ({
  bytes: heldBytes(),
  budget: getDeviceBudgets().cpu.videoIndexes,
  entries: openIndexes.size,
}))

/**
 * Only the binary tables are counted, as they grow with the number of samples.
 */
const bytesOfIndex = (index: MediaIndex): number => {
  const views = index.audio ? [index.audio.samples.samples, index.audio.samples.segments] : []
  if (index.container !== 'audio') {
    const { samples, frames, planes } = index.video
    views.push(samples.view, frames.view)
    if (planes.kind === 'alpha') views.push(planes.samples.view)
  }
  return views.reduce((sum, view) => sum + view.byteLength, 0)
}

const startOpening = (key: string, source: ByteSource, kind: MediaFileKind) => {
  const opening = readVideoMetadata(key, source, kind)
  opening.then(
    (index) => indexBytes.set(key, bytesOfIndex(index)),
    () => {
      // A failed opening is forgotten, so the next call tries again. The comparison protects a
      // newer opening that may have taken its place under the same key.
      if (openIndexes.get(key) === opening) openIndexes.delete(key)
    },
  )
  return opening
}

/** Callers of one key share one opening; a caller that aborts only stops waiting for it. */
export const openMediaIndex = async (
  { key, source, signal }: OpenRequest,
  kind: MediaFileKind,
): Promise<MediaIndex> => {
  const opening = openIndexes.get(key) ?? startOpening(key, source, kind)
  // A Map iterates in insertion order, so removing and adding the key makes it the most recent.
  // Nothing is awaited since the lookup, so two callers cannot both start an opening.
  openIndexes.delete(key)
  openIndexes.set(key, opening)
  const settled = await settleWithSignal(opening, signal)
  if (settled.aborted) throw signal?.reason ?? new DOMException('Aborted', 'AbortError')
  if (settled.error) throw settled.error
  const index = settled.value!
  // The tables are shared, but each caller reads through its own source, given the key and the
  // size that the index was built for.
  return { ...index, source: withKey(source, key, index.source.size!) }
}

export const openVideoIndex = async ({
  assetId,
  ...request
}: OpenRequest & { assetId: string }): Promise<VideoAsset> => {
  const index = await openMediaIndex(request, 'video')
  // The kind is not part of the key, so a file opened as sound before comes back as an audio index
  // here too.
  if (index.container === 'audio') {
    throw new Error(`Media ${request.key} was opened as an audio file, not a video`)
  }
  return { ...index, assetId, key: request.key }
}

export const mediaSpanTicks = (
  index: Pick<VideoMediaIndex, 'mediaStartTicks' | 'mediaEndTicks'>,
): Tick => index.mediaEndTicks - index.mediaStartTicks

/** The frame that is shown at this time; the first one before it. */
export const frameIndexAtTicks = (index: VideoMediaIndex, ticks: Tick): number => {
  // Half a unit of the timescale is added, so a time that rounding left just below the start of a
  // frame still finds that frame.
  const latest = ticks + unitsToTicks(1, index.video.timescale) / 2
  let low = 0
  let high = index.video.frames.length - 1
  while (low < high) {
    // Rounding up is what ends the loop: between 3 and 4 the middle is 4, whereas rounding down
    // would give 3 and leave low unchanged. Times before the first frame give 0.
    const middle = Math.ceil((low + high) / 2)
    if (frameTicks(index, middle) <= latest) low = middle
    else high = middle - 1
  }
  return low
}

const trimOpenIndexes = (): void => {
  const budget = getDeviceBudgets().cpu.videoIndexes
  let bytes = heldBytes()
  for (const key of openIndexes.keys()) {
    if (bytes <= budget) break
    const size = indexBytes.get(key)
    // An index without a size is still being opened; dropping it would free nothing and make the
    // next caller start over.
    if (size === undefined) continue
    openIndexes.delete(key)
    bytes -= size
  }
  for (const key of indexBytes.keys()) if (!openIndexes.has(key)) indexBytes.delete(key)
}

/** To be called after every pass over the pictures of a preview, and every exported frame. */
export const trimMediaCaches = (): void => {
  // Indexes go first, so that the metadata files are trimmed with the keys that are still open.
  trimOpenIndexes()
  trimMetadataFiles(openIndexes.keys())
  trimBlockCaches()
}
