/*
 * Keeps measurements and built texts per owner, under keys that begin with the font generation.
 * Both kinds share one map, whose insertion order serves as the order of use: a hit moves its
 * entry to the end, and eviction starts at the front. Built texts enter at a cost of zero and get
 * their real one when measureLayoutBytes runs after drawing. The cache owns the built texts and
 * destroys them on eviction or disposal, so a caller must not hold on to one beyond the pass that
 * uses it.
 */
import { type Compositor, fontFacesGeneration } from '../../compositor/index.ts'
import { getDeviceBudgets, trackCacheUsage } from '../../device/index.ts'
import { Text } from '../../scene-graph/index.ts'
import { clearRichTextMeasureCaches, resetUnitPoses } from '../rich-text/index.ts'
import { destroyTextLayout, forEachNode, type TextLayout } from './text-layout.ts'

/** Any object that stands for one drawing context: a compositor, a preview, a panel. */
export type LayoutOwner = object

/**
 * The layout is set only for built texts, the entries that have something to destroy.
 */
type Entry = { value: unknown; layout?: TextLayout; bytes: number; lastUsedPass: number }

export type TextLayoutCache = {
  /** From the least to the most recently used. */
  entries: Map<string, Entry>
  /**
   * Finds the entry of a drawn layout without its key, and does not keep the layout alive.
   */
  byLayout: WeakMap<TextLayout, Entry>
  /**
   * Equals the sum of the entries' bytes; whatever changes one has to change the other.
   */
  bytes: number
  maxBytes: number
  maxEntries: number
  untrackMemory: () => void
  stats: { hits: number; misses: number; evictions: number }
}

/**
 * Marks use outside a pass. Eviction never spares an entry for having this value.
 */
const NO_PASS = -1
const MAX_ENTRIES = 128

const caches = new WeakMap<LayoutOwner, TextLayoutCache>()
/**
 * One value for all owners, because the measure caches that it guards are shared by them too.
 */
let measuredGeneration: number | undefined

export const passOf = (owner: LayoutOwner): number =>
  (owner as Partial<Compositor>).textCache?.pass ?? NO_PASS

export function getTextLayoutCache(owner: LayoutOwner): TextLayoutCache {
  const known = caches.get(owner)
  if (known) return known
  // The usage callback reads the cache variable that is still being assigned here, so it works
  // only when called after this statement.
  const cache: TextLayoutCache = {
    entries: new Map(),
    byLayout: new WeakMap(),
    bytes: 0,
    maxBytes: getDeviceBudgets().cpu.textLayouts,
    maxEntries: MAX_ENTRIES,
    untrackMemory: trackCacheUsage('textLayouts', 'cpu', () => ({
      bytes: cache.bytes,
      budget: cache.maxBytes,
      entries: cache.entries.size,
    })),
    stats: { hits: 0, misses: 0, evictions: 0 },
  }
  caches.set(owner, cache)
  return cache
}

/** The generation of the page's fonts; what was measured with older ones is forgotten. */
export function layoutGeneration(): number {
  const generation = fontFacesGeneration()
  if (generation !== measuredGeneration) {
    measuredGeneration = generation
    clearRichTextMeasureCaches()
  }
  return generation
}

/** Keeps plain data, such as measurements and line breaks. */
export function cachedTextLayout<Value>(
  owner: LayoutOwner,
  key: string,
  create: () => Value,
  pass = NO_PASS,
): Value {
  return cached(owner, key, pass, (fullKey) => {
    const value = create()
    // Two bytes for each UTF-16 unit of the key and of the value's JSON. Under the key 1:width,
    // the text before costs 2 * (7 + 8) = 30 with its quotes. An undefined value has no JSON and
    // adds nothing.
    return { value, bytes: 2 * (fullKey.length + (JSON.stringify(value)?.length ?? 0)) }
  })
}

/** Keeps a built text. Its cost is known only once it has been drawn. */
export function cachedTextSprite<Layout extends TextLayout>(
  owner: LayoutOwner,
  key: string,
  create: () => Layout,
  pass = NO_PASS,
): Layout {
  // A hit skips the callback and returns the same object, so its poses are as the last user left
  // them.
  return cached(owner, key, pass, () => {
    const layout = create()
    resetUnitPoses(layout)
    return { value: layout, layout, bytes: 0 }
  })
}

/**
 * The value's type is not checked on a hit, so a key must not be used for two kinds of value. If
 * creation throws, nothing is stored and only the miss is counted.
 */
function cached<Value>(
  owner: LayoutOwner,
  key: string,
  pass: number,
  create: (fullKey: string) => { value: Value; layout?: TextLayout; bytes: number },
): Value {
  const cache = getTextLayoutCache(owner)
  const fullKey = `${layoutGeneration()}:${key}`
  const known = cache.entries.get(fullKey)
  if (known) {
    cache.stats.hits++
    known.lastUsedPass = pass
    // Setting an existing key would keep its place in the map; deleting it first puts the entry at
    // the end.
    cache.entries.delete(fullKey)
    cache.entries.set(fullKey, known)
    return known.value as Value
  }
  cache.stats.misses++
  const entry = { ...create(fullKey), lastUsedPass: pass }
  cache.entries.set(fullKey, entry)
  if (entry.layout) cache.byLayout.set(entry.layout, entry)
  cache.bytes += entry.bytes
  evictTextLayouts(cache, pass, entry)
  return entry.value
}

export function measureLayoutBytes(owner: LayoutOwner, layout: TextLayout, pass: number): void {
  const cache = caches.get(owner)
  const entry = cache?.byLayout.get(layout)
  if (!cache || !entry) return
  let bytes = 0
  forEachNode(layout.sprite, (node) => {
    // Only texts that are up to date are counted, as the canvas of a dirty one is still to be
    // painted. Each pixel takes 4 bytes, so 32 by 32 costs 4096.
    if (!(node instanceof Text) || node.dirty) return
    const { realWidth, realHeight } = node.texture.baseTexture
    bytes += realWidth * realHeight * 4
  })
  // Adds only the difference from the last measurement, so a layout can be measured after every
  // drawing without being counted twice.
  cache.bytes += bytes - entry.bytes
  entry.bytes = bytes
  evictTextLayouts(cache, pass, entry)
}

/** Spares what this pass draws, and the entry that the caller is about to use. */
function evictTextLayouts(cache: TextLayoutCache, pass: number, inUse: Entry): void {
  // Goes from the least recently used entry and stops once both limits hold. If the remaining
  // entries are all spared, the cache stays above its limits until a later call.
  for (const [key, entry] of cache.entries) {
    if (cache.bytes <= cache.maxBytes && cache.entries.size <= cache.maxEntries) return
    if (entry === inUse || (pass !== NO_PASS && entry.lastUsedPass === pass)) continue
    cache.entries.delete(key)
    cache.bytes -= entry.bytes
    cache.stats.evictions++
    if (entry.layout) {
      cache.byLayout.delete(entry.layout)
      destroyTextLayout(entry.layout)
    }
  }
}

/** Lets built texts outlive a lost graphics context. */
export function moveTextLayouts(from: LayoutOwner, to: LayoutOwner): void {
  const cache = caches.get(from)
  if (!cache) return
  // Even an empty cache on the new owner counts. Replacing it would leave its texts undestroyed
  // and its tracker registered.
  if (caches.has(to)) throw new Error('Text layouts moved onto an owner that has its own')
  caches.delete(from)
  caches.set(to, cache)
}

/**
 * Does nothing for an owner without a cache, so it may be called repeatedly. Using the owner again
 * afterwards starts a new cache.
 */
export function disposeTextLayouts(owner: LayoutOwner): void {
  const cache = caches.get(owner)
  if (!cache) return
  caches.delete(owner)
  cache.untrackMemory()
  for (const { layout } of cache.entries.values()) if (layout) destroyTextLayout(layout)
}
