const SHORTEST_FUZZY_WORD = 4
const TOLERATED_EDIT_SHARE = 0.25
const MOST_SKIPPED_WORDS = 2

export function normalizeSpokenWord(text: string): string {
  return text
    .normalize('NFD')
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]/gu, '')
}

/** The tokens that someone would say, as they are written: a lone dash or emoji is none. */
export function spokenWords(text: string): string[] {
  return text.split(/\s+/).filter((token) => normalizeSpokenWord(token) !== '')
}

/** The same words as they are read, each with the marks that French sets apart: "« Oui » ?" */
export function writtenWords(text: string): string[] {
  const words: string[] = []
  let opening = ''
  for (const token of text.trim().split(/\s+/)) {
    if (normalizeSpokenWord(token) !== '') {
      words.push(opening + token)
      opening = ''
    } else if (token === '«' || words.length === 0) opening += `${token}\u00A0`
    else words[words.length - 1] += `\u00A0${token}`
  }
  return words
}

const isNumberWord = (token: string): boolean => /^\d+$/.test(token)

function editDistance(a: string, b: string): number {
  let above = Array.from({ length: b.length + 1 }, (_, column) => column)
  for (let row = 0; row < a.length; row++) {
    const costs = [row + 1]
    for (let column = 0; column < b.length; column++) {
      const substitution = above[column]! + (a[row] === b[column] ? 0 : 1)
      costs.push(Math.min(substitution, costs[column]! + 1, above[column + 1]! + 1))
    }
    above = costs
  }
  return above[b.length]!
}

function wordsMatch(a: string, b: string): boolean {
  if (a === b) return true
  if (Math.min(a.length, b.length) < SHORTEST_FUZZY_WORD) return false
  if (a.startsWith(b) || b.startsWith(a)) return true
  return editDistance(a, b) <= Math.floor(TOLERATED_EDIT_SHARE * Math.max(a.length, b.length))
}

/** How many heard words, newest first, line up with the script when it ends at the candidate. */
export function alignedWordCount(
  script: readonly string[],
  heard: readonly string[],
  candidate: number,
): number {
  let pointer = candidate
  let count = 0
  for (const [age, word] of heard.toReversed().entries()) {
    if (pointer < 0) break
    // Recognisers write "3" where the script says "three".
    if (isNumberWord(word)) {
      pointer--
      continue
    }
    const earliest = Math.max(0, age === 0 ? pointer : pointer - MOST_SKIPPED_WORDS)
    const found = script
      .slice(earliest, pointer + 1)
      .findLastIndex((written) => wordsMatch(written, word))
    if (found >= 0) {
      count++
      pointer = earliest + found - 1
    } else if (age === 0) return 0
  }
  return count
}
