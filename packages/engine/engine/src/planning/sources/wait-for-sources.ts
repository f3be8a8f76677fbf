/*
 * Waits until each source that a pass demands can be used, and answers with a map of them, an
 * error or a cancellation. `waitForSources` starts the waits side by side, and `waitForSource`
 * sends videos down a path of their own. Other kinds are first loaded by `loadSource`, whose
 * result is thrown away, and then read from the store by `resolveVisualSource`. Expected failures
 * travel as values in `Waited`; only `failureOf` adds which clip and asset they belong to.
 */
import { MediumError } from '../../decoder-reports/index.ts'
import { awaitPictureFrame } from '../../pictures/index.ts'
import { settleWithSignal } from '../../tasks/index.ts'
import { demandTextFonts, FontUnknownError, loadFontFamilies } from '../../text/fonts/index.ts'
import { waitForVideoFrame } from '../../video/index.ts'
import type { SourceDemand, VideoDemand } from '../plans/index.ts'
import { trackedCopySizes } from './copy-sizes.ts'
import { frameNumberOf, imageIssueOf, readImage } from './image-sources.ts'
import { acquireLottie } from './lottie-sources.ts'
import { resolveVisualSource } from './resolve-source.ts'
import type { SourceStore } from './source-store.ts'
import { frameRequestOf, videoPictureSources } from './video-sources.ts'
import type { SourceIssue, SourceMap, VisualSource } from './visual-source.ts'

type WaitOptions = { keyPrefix: string; now: () => number; signal?: AbortSignal }

type Waited = { source?: VisualSource; error?: Error; cancelled?: true }

export type SourcesOutcome =
  | { sources: SourceMap; error?: undefined; cancelled?: undefined }
  | { error: Error; sources?: undefined; cancelled?: undefined }
  | { cancelled: true; sources?: undefined; error?: undefined }

/**
 * Hands back the cause itself when the message adds nothing, so its class survives for
 * `instanceof` checks; otherwise the cause hangs below a new error.
 */
const errorOf = ({ message, cause }: SourceIssue): Error =>
  message === cause.message ? cause : new Error(message, { cause })

async function waitForVideo(
  store: SourceStore,
  caller: string,
  demand: VideoDemand,
  options: WaitOptions,
): Promise<Waited> {
  const sizes = trackedCopySizes(store, caller, demand)
  const request = frameRequestOf(demand, sizes, caller)
  const { frame, error } = await waitForVideoFrame(store.video, request, options)
  // The frame must be read with the very sizes that were requested, or the lookup of a copy
  // throws.
  if (frame) return { source: videoPictureSources(demand, frame, sizes) }
  return error ? { error } : { cancelled: true }
}

/** Between the tries for a font: one lost request would cost a whole export. */
const FONT_PAUSES_MS = [1000, 5000, 15_000]

/** The last try is left to whoever reports its failure. */
async function loadFontsPatiently(families: readonly string[]): Promise<void> {
  // A family that keeps failing is tried here three times, with pauses of 1, 5 and 15 seconds
  // after the tries. The fourth try is `demandTextFonts` in `loadSource`.
  for (const pauseMs of FONT_PAUSES_MS) {
    const failure: unknown = await loadFontFamilies(families).catch((reason: unknown) => reason)
    // Trying again cannot help a font that is unknown, so it goes straight to the last try, which
    // reports it.
    if (!failure || failure instanceof FontUnknownError) return
    await new Promise((resolve) => setTimeout(resolve, pauseMs))
  }
}

/** Ends when resolving the demand has an answer. */
async function loadSource(
  store: SourceStore,
  caller: string,
  demand: Exclude<SourceDemand, VideoDemand>,
): Promise<void> {
  if (demand.kind === 'color-table') return
  if (demand.kind === 'lottie') return acquireLottie(store, demand).ready
  if (demand.kind === 'text') {
    await loadFontsPatiently(demand.families)
    return demandTextFonts(store.text, caller, demand.families).fonts
  }
  // An error that is known already needs no wait: `waitForSource` asks `resolveVisualSource` next
  // and gets its answer there.
  if (readImage(store, demand).error) return
  await awaitPictureFrame(demand.asset, frameNumberOf(demand)).catch((cause: Error) => {
    throw errorOf(imageIssueOf(demand, cause))
  })
}

async function waitForSource(
  store: SourceStore,
  demand: SourceDemand,
  options: WaitOptions,
): Promise<Waited> {
  const caller = options.keyPrefix + demand.key
  if (demand.kind === 'video') return waitForVideo(store, caller, demand, options)
  const loaded = await settleWithSignal(loadSource(store, caller, demand), options.signal)
  if (loaded.aborted) return { cancelled: true }
  if (loaded.error) return { error: loaded.error }
  const { source, error } = resolveVisualSource(store, caller, demand)
  if (error) return { error: errorOf(error) }
  // No source and no error means "still on its way", which must not happen once the load has
  // ended.
  if (!source) throw new Error(`The ${demand.kind} wait returned nothing for clip ${demand.key}`)
  return { source }
}

const failureOf = (demand: SourceDemand, error: Error): Error => {
  // A demand without an asset has no medium to name, so its error passes unchanged.
  if (!('asset' in demand)) return error
  const { kind, key, asset } = demand
  const message = `Could not prepare ${kind} for clip ${key}: ${error.message}`
  return new MediumError(message, asset.assetId, error)
}

/** Waits for all demands at once, inside one pass. The first of them that fails is the answer. */
export async function waitForSources(
  store: SourceStore,
  demands: readonly SourceDemand[],
  options: WaitOptions,
): Promise<SourcesOutcome> {
  if (options.signal?.aborted) return { cancelled: true }
  const waited = await Promise.all(demands.map((demand) => waitForSource(store, demand, options)))
  // The signal may have fired during the waits; cancellation then wins over sources and failures
  // alike.
  if (options.signal?.aborted) return { cancelled: true }
  const sources = new Map<string, VisualSource>()
  for (const [index, { source, error }] of waited.entries()) {
    const demand = demands[index]!
    // Results stand in the order of the demands, so "first" means first in that list and not first
    // in time.
    if (!source) return error ? { error: failureOf(demand, error) } : { cancelled: true }
    sources.set(demand.key, source)
  }
  return { sources }
}
