import {
  describeVideoFrameStatus,
  nearestHeldFrame,
  queueVideoFrame,
  requestVideoFrame,
} from '../../video/index.ts'
import type { LottieDemand, SourceDemand, VideoDemand } from '../plans/index.ts'
import { trackedCopySizes } from './copy-sizes.ts'
import {
  colourTablePicture,
  frameNumberOf,
  imagePictureSources,
  lookupTablePicture,
  readImage,
} from './image-sources.ts'
import { acquireLottie, lottieEntryKey, lottiePicture } from './lottie-sources.ts'
import type { SourceStore } from './source-store.ts'
import { fontsStatusOf, resolveText } from './text-sources.ts'
import { frameRequestOf, videoPictureSources } from './video-sources.ts'
import type { SourceAnswer, SourceDue, SourceIssue, VisualSource } from './visual-source.ts'

function resolveVideo(
  store: SourceStore,
  caller: string,
  demand: VideoDemand,
  due: SourceDue,
): SourceAnswer {
  // The sizes go into the request and are used again to build the pictures from the frame, so both
  // must come from the same call.
  const sizes = trackedCopySizes(store, caller, demand)
  const request = frameRequestOf(demand, sizes, caller)
  const { frame, error } =
    due.due === 'now'
      ? requestVideoFrame(store.video, request)
      : queueVideoFrame(store.video, request, due.place)
  return { source: frame && videoPictureSources(demand, frame, sizes), error }
}

/** The source if it is ready; asking starts its preparation, or keeps it going. */
export function resolveVisualSource(
  store: SourceStore,
  caller: string,
  demand: SourceDemand,
  due: SourceDue = { due: 'now' },
): SourceAnswer {
  switch (demand.kind) {
    case 'video':
      return resolveVideo(store, caller, demand, due)
    case 'image': {
      const { image, error } = readImage(store, demand)
      const sizes = trackedCopySizes(store, caller, demand)
      return { source: image && imagePictureSources(demand, image, sizes), error }
    }
    case 'table': {
      const { image, error } = readImage(store, demand)
      return { source: image && lookupTablePicture(demand, image), error }
    }
    case 'lottie': {
      const { player, error } = acquireLottie(store, demand)
      // The size is worked out even while the player is loading. A Lottie picture has a single
      // size, and `size!` relies on the list having at least one.
      const [size] = trackedCopySizes(store, caller, demand)
      return { source: player && lottiePicture(demand, player, size!), error }
    }
    // Made from the demand alone, with nothing to load, so it has a source on the first call and
    // `prepareSource` can report it as ready without looking.
    case 'color-table':
      return { source: colourTablePicture(demand) }
    case 'text':
      return resolveText(store, caller, demand)
  }
}

/**
 * Neither ready nor an error means that the source is still on its way.
 */
const readinessOf = (found: unknown, error?: SourceIssue) => ({ ready: Boolean(found), error })

/** Like resolving, without making a copy or a layout. */
export function prepareSource(
  store: SourceStore,
  caller: string,
  demand: SourceDemand,
): { ready: boolean; error?: SourceIssue } {
  switch (demand.kind) {
    case 'video': {
      // The empty list asks for the frame without any copy sizes.
      const { frame, error } = requestVideoFrame(store.video, frameRequestOf(demand, [], caller))
      return readinessOf(frame, error)
    }
    case 'image':
    case 'table': {
      const { image, error } = readImage(store, demand)
      return readinessOf(image, error)
    }
    case 'lottie': {
      const { player, error } = acquireLottie(store, demand)
      return readinessOf(player, error)
    }
    case 'color-table':
      return { ready: true }
    case 'text': {
      // The layout is removed from a copy, so the demand of the caller stays as it was. Readiness
      // still shows, because `resolveText` gives a source object once the fonts are ready, even
      // when its layout is undefined.
      const { source, error } = resolveText(store, caller, { ...demand, layout: undefined })
      return readinessOf(source, error)
    }
  }
}

/** For a video, the held frame nearest to the demanded one. */
export function nearestReadySource(
  store: SourceStore,
  caller: string,
  demand: SourceDemand,
): VisualSource | undefined {
  if (demand.kind !== 'video') return resolveVisualSource(store, caller, demand).source
  const sizes = trackedCopySizes(store, caller, demand)
  const frame = nearestHeldFrame(store.video, frameRequestOf(demand, sizes, caller))
  // Undefined when no frame is held. Otherwise the frame may be another than the demanded one,
  // which callers can tell by comparing `demanded` with `delivered` in the source.
  return frame && videoPictureSources(demand, frame, sizes)
}

/**
 * Reads the cache entry without acquiring it, so describing a wait starts no load. An entry that
 * does not exist yet counts as loading.
 */
function lottieStatusOf({ lottie }: SourceStore, demand: LottieDemand): string {
  const entry = lottie.entries.get(lottieEntryKey(demand))
  if (entry?.error) return `failed: ${entry.error.message}`
  return entry?.raster ? 'rasterizer ready' : 'rasterizer loading'
}

/**
 * The text tells how far a source has come and is meant for messages. It must be given the same
 * caller key as the request, since the state of the fonts is looked up by it.
 */
export function describeSourceWait(
  store: SourceStore,
  caller: string,
  demand: SourceDemand,
): string {
  const { key } = demand
  switch (demand.kind) {
    case 'video':
      return describeVideoFrameStatus(store.video, demand.asset, demand.sourceFrameNumber)
    case 'image':
    case 'table': {
      const frame = frameNumberOf(demand)
      const status = demand.asset.frames[frame]?.image ? 'decoded' : 'decoding'
      return demand.kind === 'image'
        ? `image ${key}: frame ${frame} ${status}`
        : `lookup table ${key}: ${status}`
    }
    case 'lottie':
      return `lottie ${key}: ${lottieStatusOf(store, demand)}`
    case 'color-table':
      return `colour adjustment table ${key}: ready`
    case 'text':
      return `text ${key}: ${fontsStatusOf(store, caller, demand)}`
  }
}
