/*
 * Keeps composed stills within a byte budget and numbers snapshots by their content. The `entries`
 * map is ordered by use, oldest first: `touchStill` moves an entry to the end and `trimStills`
 * evicts from the front. `stills.bytes` has to equal the sum of the entries' bytes, so removals go
 * through `evictStill` or `emptyStills`.
 */
import { fontFacesGeneration, releaseTexture } from '../../compositor/index.ts'
import type { OpenedMedia } from '../../opening/index.ts'
import type { CompositionSnapshot } from '../../planning/index.ts'
import { drawTrace } from '../runtime/index.ts'
import type { PreviewRuntime, StillCache, StillEntry } from '../runtime/index.ts'

const REMEMBERED_CONTENTS = 512
/** The text of a long project with its transcript takes megabytes. */
const REMEMBERED_CHARACTERS = 16_000_000

/**
 * Held weakly, so a number does not keep its snapshot or media alive. Both kinds share one counter
 * and cannot get the same new number.
 */
const serials = new WeakMap<OpenedMedia | CompositionSnapshot, number>()
let lastSerial = 0

const identityOf = (opened: OpenedMedia): string | number => {
  // Media with frames is known by its key. Other media is known by its object, so opening it again
  // makes different content.
  if ('frames' in opened) return opened.key
  if (!serials.has(opened)) serials.set(opened, ++lastSerial)
  return serials.get(opened)!
}

/**
 * Drops the texts used longest ago. A single text above the character limit is dropped as well;
 * its snapshot keeps its number, but an equal snapshot made later gets a new one.
 */
const forgetOldContents = (contents: StillCache['contents']): void => {
  let characters = [...contents.keys()].reduce((sum, text) => sum + text.length, 0)
  for (const text of contents.keys()) {
    if (contents.size <= REMEMBERED_CONTENTS && characters <= REMEMBERED_CHARACTERS) return
    contents.delete(text)
    characters -= text.length
  }
}

/** Snapshots that draw the same have the same number, so stills outlive an edit elsewhere. */
export const contentNumberOf = (
  { contents }: StillCache,
  snapshot: CompositionSnapshot,
): number => {
  const known = serials.get(snapshot)
  if (known !== undefined) return known
  const { project, media, missingMedia = [] } = snapshot
  const identities = [...media].map(([id, opened]) => [id, identityOf(opened)])
  const text = JSON.stringify([project, identities, [...missingMedia]])
  const content = contents.get(text) ?? ++lastSerial
  // Deleting before setting moves the text to the end of the map, which marks it as the latest
  // used.
  contents.delete(text)
  contents.set(text, content)
  forgetOldContents(contents)
  serials.set(snapshot, content)
  return content
}

type EvictionReason = 'budget' | 'room' | 'fonts'

const evictStill = (runtime: PreviewRuntime, entry: StillEntry, reason: EvictionReason): void => {
  const { stills, graphics } = runtime
  const { picture, compositionTimeTicks: targetTicks, bytes } = entry
  stills.entries.delete(entry.key)
  stills.bytes -= bytes
  if (graphics) releaseTexture(graphics.visual.texturePool, entry.texture)
  drawTrace.STILL_EVICT({ picture, targetTicks, bytes, keptBytes: stills.bytes, reason })
}

/** Stills of the open pass stay, even over the budget. */
export const trimStills = (runtime: PreviewRuntime, roomBytes = 0): void => {
  // `roomBytes` is space wanted on top of what is held: with a budget of 100, 90 held and 20
  // wanted, eviction goes on until at most 80 remain.
  const { stills, passNumber } = runtime
  for (const entry of stills.entries.values()) {
    if (stills.bytes + roomBytes <= stills.maxBytes) return
    if (entry.lastDrawnPassNumber === passNumber) continue
    evictStill(runtime, entry, roomBytes > 0 ? 'room' : 'budget')
  }
}

export const findStill = (runtime: PreviewRuntime, key: string): StillEntry | undefined => {
  const entry = runtime.stills.entries.get(key)
  // Stills without a recorded font generation do not depend on loaded fonts and stay valid.
  if (entry?.fonts === undefined || entry.fonts === fontFacesGeneration()) return entry
  // A texture that is queued to be shown must not go back to the pool.
  if (entry.lastDrawnPassNumber === runtime.passNumber) return entry
  evictStill(runtime, entry, 'fonts')
  return undefined
}

export const touchStill = (runtime: PreviewRuntime, entry: StillEntry, picture: string): void => {
  const { entries } = runtime.stills
  entries.delete(entry.key)
  entries.set(entry.key, entry)
  // This mark keeps the still from being evicted by `trimStills` during the pass.
  entry.lastDrawnPassNumber = runtime.passNumber
  entry.picture = picture
}

/**
 * Spares nothing, not even stills of the open pass. The remembered content numbers stay.
 */
export const emptyStills = ({ stills, graphics }: PreviewRuntime): void => {
  for (const { texture } of stills.entries.values()) {
    if (graphics) releaseTexture(graphics.visual.texturePool, texture)
  }
  stills.entries.clear()
  stills.bytes = 0
}
