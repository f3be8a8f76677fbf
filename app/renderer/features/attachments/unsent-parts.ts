/** Where the parts of the home composer stand, which belong to no conversation yet. */
export const HOME_COMPOSER = 'home'

/** A video that the service has fetched itself; a pasted link has no name. */
export type ImportedVideo = { mediaId: string; name: string | null }

/** A link that the service fetches from, and has not taken yet. */
export type ImportingLink = { url: string; title: string | null; hasFailed?: boolean }

export type UnsentParts<Part> = ReturnType<typeof createUnsentParts<Part>>

/**
 * By composer, which a conversation's id names: the words, the videos or the message that have not
 * been sent. A change holds at once, so that a part which moves on is never in two places or in none.
 */
export function createUnsentParts<Part>(nothing: Part) {
  const listeners = new Set<() => void>()
  let parts: ReadonlyMap<string, NonNullable<Part>> = new Map()
  const of = (composer: string): Part => parts.get(composer) ?? nothing
  const isNothing = (part: Part) => part === nothing || (Array.isArray(part) && part.length === 0)
  return {
    of,
    all: () => parts,
    set(composer: string, part: Part): void {
      if (part === of(composer)) return
      const others = [...parts].filter(([other]) => other !== composer)
      parts = new Map(isNothing(part) ? others : [...others, [composer, part!]])
      for (const listener of listeners) listener()
    },
    subscribe(listener: () => void): () => void {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
  }
}
