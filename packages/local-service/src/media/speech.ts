import { readFileSync } from 'node:fs'

/** Times in milliseconds of the media. */
export type SpokenWord = { text: string; start: number; end: number }

const STAND_IN = readFileSync(new URL('../../content/speech.txt', import.meta.url), 'utf8')
const BREATH_MS = 140
const SENTENCE_PAUSE_MS = 420
const PARAGRAPH_PAUSE_MS = 3_400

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

/** Nothing here understands speech: one fixed text is repeated for the length of the sound. */
export function standInWordsOf(durationMs: number): SpokenWord[] {
  const paragraphs = STAND_IN.split('\n\n')
  const words: SpokenWord[] = []
  for (let start = 200, index = 0; start < durationMs; index++) {
    words.push(...timedWordsOf(paragraphs[index % paragraphs.length]!, start))
    start = words.at(-1)!.end + PARAGRAPH_PAUSE_MS
  }
  return words.filter(({ end }) => end <= durationMs)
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
