import { alignedWordCount, normalizeSpokenWord } from '../script/index.ts'

const WORDS_AHEAD = 25
const COMPARED_WORDS = 5
const FEWEST_ALIGNED_WORDS = 2

/** The script word that the speaker has just said. Of equally good places the nearest wins. */
export function matchScriptPosition(
  scriptTexts: readonly string[],
  settledWords: readonly string[],
  currentIndex: number,
): number | undefined {
  const script = scriptTexts.slice(0, currentIndex + WORDS_AHEAD + 1).map(normalizeSpokenWord)
  const heard = settledWords.slice(-COMPARED_WORDS).map(normalizeSpokenWord)
  let best: number | undefined
  let bestCount = FEWEST_ALIGNED_WORDS - 1
  // Looking back too keeps a repeated sentence from matching a weaker echo further on.
  for (let index = Math.max(0, currentIndex - WORDS_AHEAD); index < script.length; index++) {
    const count = alignedWordCount(script, heard, index)
    const isNearer =
      best !== undefined && Math.abs(index - currentIndex) < Math.abs(best - currentIndex)
    if (count > bestCount || (count === bestCount && isNearer)) [best, bestCount] = [index, count]
  }
  return best
}
