import type { TimedWord } from '../../words/index.ts'
import type { KeptRange } from '../ranges/index.ts'

const QUOTE_MAX_CHARS = 60
const QUOTE_MIN_WORDS = 3
export const QUOTE_SHORT_WORDS = 14

export type SpokenSentence = TimedWord & { wordCount: number }

/** In the order in which they play. A scene starts on a frame, often just inside its first word. */
export function wordsInScenes(words: readonly TimedWord[], scenes: readonly KeptRange[]) {
  const middleOf = ({ startTime, endTime }: TimedWord) => (startTime + endTime) / 2
  return scenes.flatMap(({ startTime, endTime }) =>
    words
      .filter((word) => middleOf(word) >= startTime && middleOf(word) < endTime)
      .map((word) => ({ ...word, startTime: Math.max(word.startTime, startTime) })),
  )
}

export function sentencesOf(words: readonly TimedWord[]): SpokenSentence[] {
  const groups: TimedWord[][] = [[]]
  for (const word of words) {
    groups.at(-1)!.push(word)
    if (/[.!?…]\s*$/.test(word.text)) groups.push([])
  }
  return groups.flatMap((group) => {
    const parts = group.flatMap(({ text }) => text.match(/\S+/g) ?? [])
    if (parts.length === 0) return []
    const [{ startTime }, { endTime }] = [group[0]!, group.at(-1)!]
    return { text: parts.join(' '), wordCount: parts.length, startTime, endTime }
  })
}

/** How likely the sentence is to hold a viewer. */
export function scoreOf({ text, wordCount }: SpokenSentence): number {
  if (wordCount < QUOTE_MIN_WORDS) return 0
  return (
    (text.includes('?') ? 3 : 0) +
    (/\d/.test(text) ? 2 : 0) +
    (text.includes('!') ? 1 : 0) +
    (wordCount <= QUOTE_SHORT_WORDS ? 1 : 0)
  )
}

export function quoteOf({ text }: SpokenSentence): string {
  if (text.length <= QUOTE_MAX_CHARS) return text
  const lastBlank = text.lastIndexOf(' ', QUOTE_MAX_CHARS - 1)
  return `${text.slice(0, lastBlank > 0 ? lastBlank : QUOTE_MAX_CHARS)}…`
}
