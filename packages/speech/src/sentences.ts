/** As much of a spoken word as its sentence needs. */
type Spoken = { text: string }

const FEWEST_WORDS = 3
const MOST_WORDS = 14
const LONGEST_QUOTE = 60

const wordCountOf = (text: string): number => text.match(/\S+/g)?.length ?? 0

/** "There was a vet, a Mr. Lennox" goes on. */
const BEFORE_NAME = /^\P{L}*(?:mr|mrs|ms|mx|dr|prof|rev|capt|sgt|st|mt|vs|e\.g|i\.e)\.\s*$/iu

const isEnd = ({ text }: Spoken): boolean => /[.!?…]\s*$/.test(text) && !BEFORE_NAME.test(text)

/** The words up to each end of a sentence. */
export function sentencesOf<Word extends Spoken>(words: readonly Word[]): Word[][] {
  const sentences: Word[][] = []
  for (const word of words) {
    const last = sentences.at(-1)?.at(-1)
    if (last && !isEnd(last)) sentences.at(-1)!.push(word)
    else sentences.push([word])
  }
  return sentences
}

export const sentenceTextOf = (words: readonly Spoken[]): string =>
  words.flatMap(({ text }) => text.match(/\S+/g) ?? []).join(' ')

/** Such a sentence takes long to say what it is about. */
export const isLongSentence = (sentence: string): boolean => wordCountOf(sentence) > MOST_WORDS

/** How likely a sentence is to hold a viewer. */
export function appealOf(sentence: string): number {
  if (wordCountOf(sentence) < FEWEST_WORDS) return 0
  return (
    (sentence.includes('?') ? 3 : 0) +
    (/\d/.test(sentence) ? 2 : 0) +
    (sentence.includes('!') ? 1 : 0) +
    (isLongSentence(sentence) ? 0 : 1)
  )
}

/** The sentence, cut between two words where it is too long for a headline. */
export function quoteOf(sentence: string): string {
  if (sentence.length <= LONGEST_QUOTE) return sentence
  const lastBlank = sentence.lastIndexOf(' ', LONGEST_QUOTE - 1)
  return `${sentence.slice(0, lastBlank > 0 ? lastBlank : LONGEST_QUOTE)}…`
}
