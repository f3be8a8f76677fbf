/*
 * Edits runs of timed words, given by the index of their first word and their count, and returns a
 * new list each time. Words on screen together can share a `phrase` number; splitting, merging and
 * retiming assign such numbers, and new ones lie above the highest in the list, so that no run
 * joins a neighbour by accident.
 */
import { type CaptionWord, secondsToTicks, type Tick } from '@kavrix/editor-document'

export const minPhraseSpan = secondsToTicks(0.1)
export const minWordSpan = secondsToTicks(0.001)

type Words = readonly CaptionWord[]

function nextPhraseIndex(words: Words): number {
  // A word without a number counts as -1, so a list without numbers starts at 0.
  return words.reduce((next, { phrase = -1 }) => Math.max(next, phrase + 1), 0)
}

/** The number that the words of a run share, or a new one. */
export function phraseIndexOf(words: Words, first: number, count: number): number {
  const run = words.slice(first, first + count)
  const shared = run[0]?.phrase
  // A run that is mixed or has no number yet gets a new one.
  const isShared = shared !== undefined && run.every(({ phrase }) => phrase === shared)
  return isShared ? shared : nextPhraseIndex(words)
}

export function runOf(words: Words, first: number, count: number): CaptionWord[] {
  const run = words.slice(first, first + count)
  // Callers read the first and last word without a check and rely on this.
  if (run.length === 0) throw new Error('A phrase has at least one word')
  return run
}

export function retimePhrase(
  words: Words,
  first: number,
  count: number,
  startTicks: Tick,
  endTicks: Tick,
): CaptionWord[] {
  const run = runOf(words, first, count)
  const oldStart = run[0]!.startTicks
  // At least one minimal word, so that the division below is not by zero.
  const oldSpan = Math.max(run.at(-1)!.endTicks - oldStart, minWordSpan)
  const span = Math.max(endTicks - startTicks, minPhraseSpan)
  // Keeps each time's relative place: in a phrase of 0 to 2 seconds squeezed into 0 to 1, a word
  // at 1 second moves to 0.5.
  const moved = (ticks: Tick) => Math.round(startTicks + ((ticks - oldStart) / oldSpan) * span)
  const phrase = phraseIndexOf(words, first, count)
  const retimed = run.map((word) => ({
    ...word,
    startTicks: moved(word.startTicks),
    endTicks: Math.max(moved(word.endTicks), moved(word.startTicks) + minWordSpan),
    phrase,
  }))
  return words.toSpliced(first, count, ...retimed)
}

export function splitPhrase(
  words: Words,
  first: number,
  count: number,
  cut: number,
): CaptionWord[] {
  const end = first + count
  if (cut <= first || cut >= end) throw new Error('A phrase is cut between two of its words')
  const before = phraseIndexOf(words, first, cut - first)
  // The first part may just have taken the next free number, which the list does not show yet. If
  // 7 is the highest, the parts become 8 and 9.
  const after = Math.max(nextPhraseIndex(words), before + 1)
  return numbered(numbered(words, first, cut, before), cut, end, after)
}

/** The word in front of which a phrase is cut at a time; never its first. */
export function nearestCutWord(words: Words, first: number, count: number, ticks: Tick): number {
  const distanceOf = (index: number) => Math.abs(words[index]!.startTicks - ticks)
  // The strict comparison below keeps the earlier word on a tie. A phrase of one word gives an
  // index behind it, which `splitPhrase` refuses.
  let nearest = first + 1
  for (let index = first + 2; index < first + count; index++) {
    if (distanceOf(index) < distanceOf(nearest)) nearest = index
  }
  return nearest
}

export function mergePhrases(words: Words, first: number, count: number): CaptionWord[] {
  return numbered(words, first, first + count, nextPhraseIndex(words))
}

export function removeWordRange(words: Words, first: number, count: number): CaptionWord[] {
  return words.toSpliced(first, count)
}

function numbered(words: Words, from: number, to: number, phrase: number): CaptionWord[] {
  return words.map((word, index) => (from <= index && index < to ? { ...word, phrase } : word))
}
