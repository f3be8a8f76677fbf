/** Where the home composer's text stands, which belongs to no conversation yet. */
export const HOME_COMPOSER = 'home'

export type UnsentTexts = ReturnType<typeof createUnsentTexts>

/** By composer, which a conversation's id names: words that have not been sent. */
export function createUnsentTexts() {
  const listeners = new Set<() => void>()
  let texts: ReadonlyMap<string, string> = new Map()
  return {
    all: () => texts,
    of: (composer: string) => texts.get(composer) ?? '',
    set(composer: string, text: string): void {
      if (text === (texts.get(composer) ?? '')) return
      const others = [...texts].filter(([other]) => other !== composer)
      texts = new Map(text ? [...others, [composer, text]] : others)
      for (const listener of listeners) listener()
    },
    subscribe(listener: () => void): () => void {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
  }
}
