import type { SaidWord, Sentence } from './sentence.ts'

/** Where a word is said: in which sentence, and at which place there */
export type Saying = { sentence: number; at: number }

const DETERMINERS = new Set('a an the my our his her their your this that'.split(' '))

/** Where each stem is said, in the order of the first time */
export function sayingsIn(sentences: Sentence[]): Map<string, Saying[]> {
  const sayings = new Map<string, Saying[]>()
  for (const [sentence, { words }] of sentences.entries())
    for (const [at, { stem }] of words.entries()) {
      if (stem === undefined) continue
      const known = sayings.get(stem)
      if (known) known.push({ sentence, at })
      else sayings.set(stem, [{ sentence, at }])
    }
  return sayings
}

/** What is known of a word that a story may be called by, beside its meaning */
export function toldOfWord(sayings: Saying[], sentences: Sentence[], rarity: number): Float32Array {
  const [count, size] = [sayings.length, sentences.length]
  const [first, last] = [sayings[0]!.sentence, sayings.at(-1)!.sentence]
  const part = (holds: (word: SaidWord, before?: SaidWord, next?: SaidWord) => boolean): number =>
    sayings.filter(({ sentence, at }) => {
      const { words } = sentences[sentence]!
      return holds(words[at]!, words[at - 1], words[at + 1])
    }).length / count
  return Float32Array.from(
    [
      Math.log(count),
      count > 1,
      new Set(sayings.map(({ sentence }) => sentence)).size / size,
      first / size,
      last / size,
      (last - first) / size,
      first === 0,
      last === size - 1,
      part((_, before) => before !== undefined && DETERMINERS.has(before.bare.toLowerCase())),
      part(({ isMarked }, _, next) => isMarked || next === undefined),
      part(({ bare }, before) => before !== undefined && /^\p{Lu}/u.test(bare)),
      part((_, before) => before?.stem !== undefined),
      rarity,
    ].map(Number),
  )
}
