/** A word as documents keep it, in seconds of the main video's content. */
export type TimedWord = { text: string; startTime: number; endTime: number }

/** In seconds of the source. */
export type SpokenWord = { text: string; start: number; end: number }

/** What people see of them: a deleted word has no text. */
export const toSpokenWords = (words: readonly TimedWord[]): SpokenWord[] =>
  words.flatMap(({ text, startTime, endTime }) =>
    text === '' ? [] : { text, start: startTime, end: endTime },
  )

export const toTranscriptWords = (words: readonly SpokenWord[]): TimedWord[] =>
  words.map(({ text, start, end }) => ({ text, startTime: start, endTime: end }))

export const endsSentence = ({ text }: SpokenWord): boolean => /[.!?…]$/.test(text)
