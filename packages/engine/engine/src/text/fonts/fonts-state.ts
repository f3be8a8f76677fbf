import type { Compositor } from '../../compositor/index.ts'
import { fontFamiliesLoaded, loadFontFamilies } from './load-fonts.ts'

export type FontStateEntry = {
  families: readonly string[]
  signature: string
  used: boolean
  loaded: boolean
  /** Ends with the load and never fails. */
  fonts: Promise<void>
  error?: Error
}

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
): FontStateEntry {
  const signature = JSON.stringify(families)
  const known = state.entries.get(ownerKey)
  if (known?.signature === signature) {
    known.used = true
    return known
  }
  const entry: FontStateEntry = {
    families,
    signature,
    used: true,
    loaded: false,
    fonts: loadTextFontFamilies(state, families).then(
      () => {
        entry.loaded = true
      },
      (error: Error) => {
        entry.error = error
      },
    ),
  }
  state.entries.set(ownerKey, entry)
  return entry
}

export const textFontsReady = ({ loaded, families }: FontStateEntry): boolean =>
  loaded || fontFamiliesLoaded(families)
