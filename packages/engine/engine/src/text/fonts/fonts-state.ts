import type { Compositor } from '../../compositor/index.ts'
import { fontFamiliesLoaded, FontUnknownError, loadFontFamilies } from './load-fonts.ts'

export type FontStateEntry = {
  families: readonly string[]
  signature: string
  used: boolean
  loaded: boolean
  /** Ends with the load and never fails. */
  fonts: Promise<void>
  /** Of the last try; it stands until another succeeds. */
  error?: Error
  retryAtMs: number
}

/** A text that stays on screen gets its font once the connection is back. */
const RETRY_PAUSE_MS = 5000

/** Which texts of one picture wait for fonts. Failures are kept, or every frame would fetch again. */
export type TextFontsState = {
  visual: () => Compositor | undefined
  entries: Map<string, FontStateEntry>
  failed: Map<string, Error>
}

export function createTextFontsState(visual: TextFontsState['visual']): TextFontsState {
  return { visual, entries: new Map(), failed: new Map() }
}

export function beginTextFontsPass({ entries }: TextFontsState): void {
  for (const entry of entries.values()) entry.used = false
}

export function endTextFontsPass({ entries, failed }: TextFontsState): void {
  for (const [key, entry] of entries) if (!entry.used) entries.delete(key)
  for (const family of failed.keys()) {
    const isListed = [...entries.values()].some(({ families }) => families.includes(family))
    if (!isListed) failed.delete(family)
  }
}

export function clearTextFontsState({ entries, failed }: TextFontsState): void {
  entries.clear()
  failed.clear()
}

export async function loadTextFontFamilies(
  { failed }: TextFontsState,
  names: readonly string[],
): Promise<void> {
  const load = async (name: string): Promise<void> => {
    const known = failed.get(name)
    if (known) throw known
    await loadFontFamilies([name]).catch((reason: unknown) => {
      const error = reason instanceof Error ? reason : new Error(String(reason))
      failed.set(name, error)
      throw error
    })
  }
  await Promise.all([...new Set(names)].map(load))
}

/** The entry of an owner in this pass; another list of families starts another load. */
export function demandTextFonts(
  state: TextFontsState,
  ownerKey: string,
  families: readonly string[],
  nowMs = performance.now(),
): FontStateEntry {
  const signature = JSON.stringify(families)
  const known = state.entries.get(ownerKey)
  if (known?.signature === signature) {
    known.used = true
    if (nowMs >= known.retryAtMs) {
      for (const family of families) state.failed.delete(family)
      known.fonts = loadEntry(state, known)
    }
    return known
  }
  const entry: FontStateEntry = {
    families,
    signature,
    used: true,
    loaded: false,
    fonts: Promise.resolve(),
    retryAtMs: Infinity,
  }
  entry.fonts = loadEntry(state, entry)
  state.entries.set(ownerKey, entry)
  return entry
}

async function loadEntry(state: TextFontsState, entry: FontStateEntry): Promise<void> {
  entry.retryAtMs = Infinity
  try {
    await loadTextFontFamilies(state, entry.families)
    entry.loaded = true
    entry.error = undefined
  } catch (error) {
    entry.error = error as Error
    // Trying again cannot add a family to the catalogue.
    if (!(error instanceof FontUnknownError)) entry.retryAtMs = performance.now() + RETRY_PAUSE_MS
  }
}

export const textFontsReady = ({ loaded, families }: FontStateEntry): boolean =>
  loaded || fontFamiliesLoaded(families)
