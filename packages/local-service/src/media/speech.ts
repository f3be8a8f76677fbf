import type { SpokenWord as HeardWord } from '@kavrix/speech'

export type SpokenWord = HeardWord & {
  /** The word for the film in which it is said */
  film?: string
  /** What it answers, where that is cut out right before it */
  question?: string
}

const BREATH_MS = 140
const SENTENCE_PAUSE_MS = 420

const endsSentence = ({ text }: { text: string }): boolean => /[.?!]$/.test(text)

/** Long words take longer, and so do numbers; signs leave a pause. */
export function timedWordsOf(speech: string, startMs: number): SpokenWord[] {
  let start = startMs
  return speech
    .split(/\s+/)
    .filter(Boolean)
    .map((text) => {
      const weight = text.replace(/\W/g, '').replace(/\d/g, 'four').length
      const word = { text, start, end: start + 130 + 42 * weight }
      const breath = /[,:]$/.test(text) ? BREATH_MS : 0
      start = word.end + (endsSentence(word) ? SENTENCE_PAUSE_MS : breath)
      return word
    })
}

/** Runs of so many words at most, none of which reaches beyond the end of a sentence. */
export function phrasesOf(words: SpokenWord[], mostWords = Infinity): SpokenWord[][] {
  const phrases: SpokenWord[][] = []
  for (const word of words) {
    const open = phrases.at(-1)
    if (open && open.length < mostWords && !endsSentence(open.at(-1)!)) open.push(word)
    else phrases.push([word])
  }
  return phrases
}
