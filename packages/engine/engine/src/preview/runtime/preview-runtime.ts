/*
 * Builds the one mutable record that a preview's playbacks and pictures share, and guards access
 * to it. A new runtime has neither graphics nor a pass; both are optional fields that are filled
 * in later. The source store gets its compositor through a callback, so graphics can come after
 * the store, but must be there before it asks. Code that works within a pass obtains it from
 * requirePass, which refuses a disposed runtime first.
 */
import { createAudioTransport } from '../../audio/index.ts'
import type { AudioTransport } from '../../audio/index.ts'
import type { Compositor, Size } from '../../compositor/index.ts'
import { getDeviceBudgets, trackCacheUsage } from '../../device/index.ts'
import { createSourceStore, DEFAULT_COPY_SETTING } from '../../planning/index.ts'
import type { SourceStore } from '../../planning/index.ts'
import { createMainThreadMonitor } from './main-thread.ts'
import type { MainThreadMonitor } from './main-thread.ts'
import type { PreviewPicture, QueuedPresent, StillCache } from './picture-state.ts'
import type { PreviewPlayback } from './playback-state.ts'

export type PreviewHost = {
  audioOutput: (format: { sampleRate: number }) => AudioTransport
  /** Refreshes of the display between drawing a frame and seeing it. */
  presentRefreshes: number
}

export type PreviewPass = {
  readonly number: number
  /** The time at which the pass is presented. */
  readonly now: number
  readonly startedAt: number
  readonly sinceLastPassMs?: number
  /** Absent in a pass without graphics. */
  readonly visual?: Compositor
  readonly pixelRatio: number
  beginMs: number
  playbackMs: number
  picturesMs: number
}

export type PreviewRuntimeOptions = {
  host?: PreviewHost
  /** Clips whose media did not open are left out, instead of holding picture and playback. */
  blanksMissingMedia?: boolean
}

/** The drawing half of a preview: one compositor for any number of output canvases. */
export type PreviewRuntime = Required<PreviewRuntimeOptions> & {
  /**
   * Unset in a new runtime; until it is set, compositorOf throws.
   */
  graphics?: { canvas: OffscreenCanvas; visual: Compositor }
  /** Moves with every new intent or picture; only then are failed graphics tried again. */
  intentGeneration: number
  gpuFailure?: { generation: number; error: Error }
  readonly sources: SourceStore
  readonly playbacks: Map<string, PreviewPlayback>
  readonly pictures: Map<string, PreviewPicture>
  readonly stills: StillCache
  presents: QueuedPresent[]
  passNumber: number
  lastNow: number
  pass?: PreviewPass
  readonly mainThread: MainThreadMonitor
  /**
   * Ends the three usage reports that trackMemory registered.
   */
  readonly untrackMemory: () => void
  disposed: boolean
}

const PAGE_HOST: PreviewHost = { audioOutput: createAudioTransport, presentRefreshes: 1 }

/**
 * Reckons four bytes for a pixel: a single size of 160 by 90 gives 57,600 bytes.
 */
const usageOf = (sizes: readonly Size[]) => ({
  bytes: sizes.reduce((sum, { width, height }) => sum + width * height * 4, 0),
  budget: 0,
  entries: sizes.length,
})

/**
 * The callbacks read the map and the still cache at the time they are called. Both must therefore
 * stay the very objects that the runtime uses; a replaced map would leave the reports on the old
 * one.
 */
const trackMemory = (pictures: PreviewRuntime['pictures'], stills: StillCache): (() => void) => {
  const stops = [
    trackCacheUsage('previewImages', 'gpu', () =>
      usageOf([...pictures.values()].flatMap(({ latestImage }) => latestImage?.texture ?? [])),
    ),
    trackCacheUsage('previewOutputs', 'gpu', () => {
      // A picture that shows nothing yet adds no entry, since flatMap drops the empty array.
      const shown = [...pictures.values()].flatMap((picture) => picture.shown ?? [])
      const sizes = shown.map(({ width, height }) => `${width}x${height}`).join(' ')
      return { ...usageOf(shown), sizes }
    }),
    trackCacheUsage('previewStills', 'gpu', () => ({
      bytes: stills.bytes,
      budget: stills.maxBytes,
      entries: stills.entries.size,
    })),
  ]
  return () => stops.forEach((stop) => stop())
}

const compositorOf = ({ graphics }: PreviewRuntime): Compositor => {
  if (!graphics) throw new Error('The preview runtime has no graphics')
  return graphics.visual
}

export const createPreviewRuntime = ({
  host = PAGE_HOST,
  blanksMissingMedia = false,
}: PreviewRuntimeOptions = {}): PreviewRuntime => {
  const pictures = new Map<string, PreviewPicture>()
  const maxBytes = getDeviceBudgets().gpu.previewStills
  const stills: StillCache = { entries: new Map(), bytes: 0, maxBytes, contents: new Map() }
  // The callback for the source store refers to `runtime` while its literal is still being
  // evaluated. That works only because the store is not to call it during its own creation: the
  // constant has no value until the literal is complete.
  const runtime: PreviewRuntime = {
    host,
    blanksMissingMedia,
    intentGeneration: 0,
    sources: createSourceStore(() => compositorOf(runtime), DEFAULT_COPY_SETTING, 'latency'),
    playbacks: new Map(),
    pictures,
    stills,
    presents: [],
    passNumber: 0,
    lastNow: 0,
    mainThread: createMainThreadMonitor(),
    untrackMemory: trackMemory(pictures, stills),
    disposed: false,
  }
  return runtime
}

export const checkPreviewRuntime = (runtime: PreviewRuntime): void => {
  if (runtime.disposed) throw new Error('Preview runtime is disposed')
}

/**
 * Checks for disposal before looking for the pass, so that a disposed runtime is reported as such.
 * `operation` only completes the error message.
 */
export const requirePass = (runtime: PreviewRuntime, operation: string): PreviewPass => {
  checkPreviewRuntime(runtime)
  if (!runtime.pass) throw new Error(`beginPreviewPass must be called before ${operation}`)
  return runtime.pass
}
