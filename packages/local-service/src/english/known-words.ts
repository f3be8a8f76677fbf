/** Those of some long films */
const MOST_KEPT = 50_000

/** People say and ask for the same words again and again: what each tells is found out once. */
export function ofEachWord<Known>(
  read: (word: string) => Known,
  mostKept = MOST_KEPT,
): (word: string) => Known {
  const known = new Map<string, Known>()
  return (word) => {
    if (known.has(word)) return known.get(word)!
    if (known.size >= mostKept) known.clear()
    const own = read(word)
    known.set(word, own)
    return own
  }
}
