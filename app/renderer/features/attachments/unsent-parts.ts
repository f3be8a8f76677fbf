/** Where the parts of the home composer stand, which belong to no conversation yet. */
export const HOME_COMPOSER = 'home'

/** A video that the service has fetched itself; a pasted link has no name. */
export type ImportedVideo = { mediaId: string; name: string | null }

export type UnsentParts<Part extends string | readonly unknown[]> = ReturnType<
  typeof createUnsentParts<Part>
>

/** By composer, which a conversation's id names: the words, or the videos, that have not been sent. */
export function createUnsentParts<Part extends string | readonly unknown[]>(nothing: Part) {
  const listeners = new Set<() => void>()
  let parts: ReadonlyMap<string, Part> = new Map()
  const of = (composer: string): Part => parts.get(composer) ?? nothing
  return {
    of,
    composers: () => [...parts.keys()],
    set(composer: string, part: Part): void {
      if (part === of(composer)) return
      const others = [...parts].filter(([other]) => other !== composer)
      parts = new Map(part.length > 0 ? [...others, [composer, part]] : others)
      for (const listener of listeners) listener()
    },
    subscribe(listener: () => void): () => void {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
  }
}
