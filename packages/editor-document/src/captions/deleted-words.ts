import type { CaptionWord } from './caption-style.ts'

/**
 * A deleted word keeps its place on its list, without a text. Were it missing there, a later edit that
 * looks for the words beyond the list would bring it back.
 */
const isDeleted = ({ text }: CaptionWord): boolean => text === ''

/** The new words, and those that somebody has deleted: whose time none of the new ones takes. */
export function withDeletedWords(
  earlier: readonly CaptionWord[],
  words: readonly CaptionWord[],
): CaptionWord[] {
  let next = 0
  const deleted = earlier.filter(({ startTicks, endTicks }) => {
    const middle = (startTicks + endTicks) / 2
    while (next < words.length && words[next]!.endTicks < middle) next++
    return next === words.length || words[next]!.startTicks > middle
  })
  const blanks = deleted.map(({ startTicks, endTicks }) => ({ text: '', startTicks, endTicks }))
  return [...words, ...blanks].sort((one, other) => one.startTicks - other.startTicks)
}

const written = new WeakMap<readonly CaptionWord[], CaptionWord[]>()

/** The same list for as long as the stored words are the same: captions are laid out only once. */
export function writtenWords(words: CaptionWord[]): CaptionWord[] {
  const known = written.get(words)
  if (known) return known
  const left = words.some(isDeleted) ? words.filter((word) => !isDeleted(word)) : words
  written.set(words, left)
  return left
}
