/*
 * Keeps built players by key within a byte budget and shares them between draws. A caller begins a
 * pass, acquires what it needs, and ends the pass; the pass number stored on an entry tells
 * whether it is in use. Acquiring returns at once with the raster if it is ready and a promise to
 * wait on, while the build fills in the entry later. Idle entries make room for new ones, and
 * failures stay until they are no longer demanded or are explicitly forgotten.
 */
import type { LottieOverride, PaletteSlots } from '@kavrix/editor-document'

import type { Size } from '../compositor/index.ts'
import { getDeviceBudgets, trackCacheUsage } from '../device/index.ts'
import type { LoadedLottie } from '../opening/index.ts'
import { createLottiePlayer, type LottiePlayer } from './create-player.ts'
import type { LottieIssue } from './document/index.ts'
import { errorOf } from './live/index.ts'

class LottieIssueError extends Error {
  override readonly name = 'LottieIssueError'
  readonly key: string
  readonly issues: readonly LottieIssue[]

  constructor(key: string, issues: readonly LottieIssue[]) {
    const texts = issues.map(({ path, code, message }) => `${path} (${code}): ${message}`)
    super(`Lottie ${key} issues: ${texts.join('; ')}`)
    this.key = key
    this.issues = issues
  }
}

export type LottiePlayerEntry = {
  readonly asset: LoadedLottie
  readonly signature: string
  readonly bytes: number
  lastDemandPass: number
  /**
   * Tells a build still under way that its entry has been released.
   */
  disposed: boolean
  /** Settles when the player is built or has failed; never rejects. */
  promise: Promise<void>
  raster?: LottiePlayer
  /** An entry with an error has failed, even where it holds a player. */
  error?: Error
}

export type LottiePlayerCache = {
  readonly entries: Map<string, LottiePlayerEntry>
  pass: number
  bytes: number
  readonly maxBytes: number
  readonly stats: { created: number; reclaimed: number; overflows: number }
  readonly untrackMemory: () => void
  readonly createPlayer: typeof createLottiePlayer
}

/**
 * Four bytes for each pixel, so 5 x 5 counts as 100. It is an estimate from the document's size,
 * not a measure of what the player holds.
 */
export const rgbaByteSize = ({ width, height }: Size): number => width * height * 4

export const createLottiePlayerCache = ({
  maxBytes = getDeviceBudgets().cpu.lottiePlayers,
  createPlayer = createLottiePlayer,
}: { maxBytes?: number; createPlayer?: typeof createLottiePlayer } = {}): LottiePlayerCache => {
  const cache: LottiePlayerCache = {
    entries: new Map(),
    pass: 0,
    bytes: 0,
    maxBytes,
    stats: { created: 0, reclaimed: 0, overflows: 0 },
    createPlayer,
    untrackMemory: trackCacheUsage('lottiePlayers', 'cpu', () => ({
      bytes: cache.bytes,
      budget: maxBytes,
      entries: cache.entries.size,
    })),
  }
  return cache
}

const releaseLottiePlayer = (
  cache: LottiePlayerCache,
  key: string,
  entry: LottiePlayerEntry,
): void => {
  cache.entries.delete(key)
  cache.bytes -= entry.bytes
  // A pending build has no raster to destroy yet. The flag makes `receivePlayer` destroy the
  // player when it arrives.
  entry.disposed = true
  entry.raster?.destroy()
}

const idleEntriesOf = ({ entries, pass }: LottiePlayerCache): [string, LottiePlayerEntry][] =>
  [...entries].filter(([, entry]) => entry.lastDemandPass !== pass)

/**
 * Call this before the acquisitions of a pass. Raising the number makes every existing entry idle
 * until it is demanded again.
 */
export const beginLottiePass = (cache: LottiePlayerCache): void => {
  cache.pass += 1
}

const releaseFailed = (
  cache: LottiePlayerCache,
  entries: Iterable<[string, LottiePlayerEntry]>,
): void => {
  for (const [key, entry] of entries) if (entry.error) releaseLottiePlayer(cache, key, entry)
}

/** Forgets failures that nothing asks for any more, so that a later demand tries again. */
export const endLottiePass = (cache: LottiePlayerCache): void =>
  releaseFailed(cache, idleEntriesOf(cache))

/**
 * Also drops failures demanded in the current pass, so the next acquisition builds them anew.
 */
export const forgetLottieFailures = (cache: LottiePlayerCache): void =>
  releaseFailed(cache, cache.entries)

export const disposeLottiePlayers = (cache: LottiePlayerCache): void => {
  cache.untrackMemory()
  for (const [key, entry] of cache.entries) releaseLottiePlayer(cache, key, entry)
}

/**
 * Must run before the new entry is added, since `bytes` is counted on top of the total. With 200
 * of 200 used and 100 wanted, one idle entry of 100 is enough; if the current pass holds them all,
 * an overflow is counted and the entry is added anyway.
 */
const makeRoom = (cache: LottiePlayerCache, bytes: number): void => {
  const fits = (): boolean => cache.bytes + bytes <= cache.maxBytes
  const oldestFirst = idleEntriesOf(cache).sort(
    ([, a], [, b]) => a.lastDemandPass - b.lastDemandPass,
  )
  for (const [key, entry] of oldestFirst) {
    if (fits()) break
    releaseLottiePlayer(cache, key, entry)
    cache.stats.reclaimed += 1
  }
  if (!fits()) cache.stats.overflows += 1
}

const receivePlayer = async (
  key: string,
  entry: LottiePlayerEntry,
  build: Promise<LottiePlayer>,
): Promise<void> => {
  try {
    const player = await build
    if (entry.disposed) return player.destroy()
    entry.raster = player
    // The raster stays available beside the error, so issues alone do not withhold the picture.
    if (player.issues.length > 0) entry.error = new LottieIssueError(key, player.issues)
  } catch (error) {
    // The error is stored rather than thrown, which keeps `ready` from rejecting; callers must
    // look at `error`.
    entry.error = errorOf(error)
  }
}

/** Never refuses: what the current pass needs is kept even over the budget. */
export const acquireLottiePlayer = (
  cache: LottiePlayerCache,
  key: string,
  asset: LoadedLottie,
  overrides: readonly LottieOverride[] = [],
  slots: PaletteSlots = {},
): { raster?: LottiePlayer; ready: Promise<void>; error?: Error } => {
  // Compared as text, so equal overrides in new objects still find the player. Order counts: the
  // same overrides rearranged cause a rebuild.
  const signature = JSON.stringify([overrides, slots])
  let entry = cache.entries.get(key)
  if (entry?.asset !== asset || entry.signature !== signature) {
    // Released before room is made, so the old player's bytes do not push out others.
    if (entry) releaseLottiePlayer(cache, key, entry)
    const bytes = rgbaByteSize(asset)
    makeRoom(cache, bytes)
    entry = {
      asset,
      signature,
      bytes,
      lastDemandPass: cache.pass,
      disposed: false,
      promise: Promise.resolve(),
    }
    // Assigned after the entry exists, because `receivePlayer` writes its result into that object.
    // The resolved promise above is just a placeholder.
    entry.promise = receivePlayer(key, entry, cache.createPlayer(asset, overrides, slots))
    cache.entries.set(key, entry)
    cache.bytes += bytes
    cache.stats.created += 1
  }
  // Marks a reused entry as in use, which protects it from `makeRoom` for the rest of the pass.
  entry.lastDemandPass = cache.pass
  return { raster: entry.raster, ready: entry.promise, error: entry.error }
}
