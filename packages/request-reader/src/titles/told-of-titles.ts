import type { SaidWord, Sentence } from './sentence.ts'
import { isWhole, mayBegin, mayEnd } from './whole-phrases.ts'
import { type SentenceKinds, toldOfKinds } from './word-kinds.ts'

/** A stretch of words in one of several sentences, from its first word to the one behind it */
export type Span = { sentence: number; first: number; behind: number }

const [FEWEST_WORDS, MOST_WORDS, MOST_LETTERS] = [2, 11, 56]
const LONG = 42
/** So surely a story may be called by words that nobody would think of. */
const LEAST_CALLING = 0.2

const lengthOf = (words: SaidWord[]): number =>
  words.reduce((sum, { text }) => sum + text.length + 1, -1)

/** All stretches that may be a title */
export const spansIn = (sentences: Sentence[]): Span[] =>
  sentences.flatMap(({ words, isAsking }, sentence) =>
    words.flatMap(({ text }, first) => {
      const spans: Span[] = []
      if (!mayBegin(words, first)) return spans
      const last = Math.min(first + MOST_WORDS, words.length)
      let letters = text.length
      for (let behind = first + FEWEST_WORDS; behind <= last; behind++) {
        letters += 1 + words[behind - 1]!.text.length
        if (letters > MOST_LETTERS) break
        if (!mayEnd(words, behind - 1) || !isWhole(words, first, behind)) continue
        // "The idea to sell bicycles?" asks nothing, and "How did you get" neither.
        const isOpening = first === 0 || words[first - 1]!.isMarked
        if (isAsking && isOpening !== words[behind - 1]!.isMarked) continue
        spans.push({ sentence, first, behind })
      }
      return spans
    }),
  )

/** In how many sentences each stem is said */
export function saidIn(sentences: Sentence[]): Map<string, number> {
  const counts = new Map<string, number>()
  for (const { words } of sentences)
    for (const stem of new Set(words.flatMap((word) => word.stem ?? [])))
      counts.set(stem, (counts.get(stem) ?? 0) + 1)
  return counts
}

const isName = ({ bare }: SaidWord): boolean =>
  /^\p{Lu}/u.test(bare) && !['I', "I'"].includes(bare.slice(0, 2))

/** How surely people call the story by the likeliest word of a stretch, and by all of them */
function toldOfCalling(stems: string[], calling: Map<string, number>): number[] {
  const called = stems.map((stem) => calling.get(stem) ?? 0)
  const most = Math.max(0, ...called)
  return [most, called.reduce((sum, own) => sum + own, 0), Math.log(most + LEAST_CALLING)]
}

export type Story = {
  sentences: Sentence[]
  /** In how many sentences each stem is said */
  said: Map<string, number>
  /** How surely people call the story by each stem */
  calling: Map<string, number>
  kinds: SentenceKinds[]
}

/** What is known of a stretch beside the meaning of its words */
export function toldOfTitle(
  { sentence, first, behind }: Span,
  { sentences, said, calling, kinds }: Story,
): Float32Array {
  const { words, isAsking } = sentences[sentence]!
  const own = words.slice(first, behind)
  const telling = own.filter(({ stem }) => stem !== undefined)
  const rarities = telling.map(({ rarity }) => rarity)
  const stems = new Set(telling.map(({ stem }) => stem!))
  const letters = lengthOf(own)
  return Float32Array.from(
    [
      first === 0,
      behind === words.length,
      words[first - 1]?.isMarked ?? false,
      own.at(-1)!.isMarked,
      own.length / 10,
      letters / 50,
      letters > LONG,
      telling.length / 5,
      telling.length / own.length,
      Math.max(0, ...rarities),
      rarities.reduce((sum, rarity) => sum + rarity, 0) / 5,
      Math.min(3, [...stems].filter((stem) => said.get(stem)! > 1).length) / 3,
      words.slice(Math.max(1, first), behind).some(isName),
      own.some(({ bare }) => /^\p{Nd}/u.test(bare)),
      own.slice(0, -1).filter(({ isMarked }) => isMarked).length / 2,
      sentence === 0,
      sentence === sentences.length - 1,
      sentence / Math.max(1, sentences.length - 1),
      isAsking,
      words.length / 20,
      ...toldOfCalling(
        telling.map(({ stem }) => stem!),
        calling,
      ),
      ...toldOfKinds(kinds[sentence]!, sentences[sentence]!, [first, behind]),
    ].map(Number),
  )
}
