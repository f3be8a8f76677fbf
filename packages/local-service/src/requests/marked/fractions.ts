const FRACTIONS: [RegExp, number][] = [
  [/(\d+) ?(?:%|per ?cent)/i, 1 / 100],
  [/\b(?:twice|double)\b/i, 2],
  [/\b(?:three times|triple)\b/i, 3],
  // "Half a minute" and "half a dozen" are amounts.
  [/\bhal(?:f|ve[ds]?)\b(?! (?:an? )?(?:m|s|h|dozen))/i, 1 / 2],
  [/\b(?:two|2) thirds\b/i, 2 / 3],
  [/\b(?:a|one) third\b/i, 1 / 3],
  [/\bquarter\b(?! of an? (?:m|h))/i, 1 / 4],
]

/** "Half as many", "a third shorter", "20%", "twice as long": the part or the multiple that is named. */
export function fractionIn(said: string): number | undefined {
  for (const [words, value] of FRACTIONS) {
    const found = words.exec(said)
    if (found) return Number(found[1] ?? 1) * value
  }
  return undefined
}
