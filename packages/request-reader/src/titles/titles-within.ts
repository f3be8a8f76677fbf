import { positive, type Sequence, sumOf } from '../layers.ts'
import { readOnce } from '../read-once.ts'
import { readLayers } from '../saved-layers.ts'
import { knownVocabulary } from '../vocabulary.ts'
import { callingIn } from './calling.ts'
import { type Sentence, sentenceOf } from './sentence.ts'
import { saidIn, type Span, spansIn, toldOfTitle } from './told-of-titles.ts'
import { kindsIn } from './word-kinds.ts'

/** A stretch of a sentence that may name a clip, and how well it does: each 1 more makes it 2.7 times as likely. */
type Title = { text: string; sentence: number; worth: number }

/** The stories of two long films, and their words */
const [MOST_KEPT, MOST_WORDS_KEPT] = [600, 8_000]

const MANY_WORDS = 4

type Through = ReturnType<typeof readLayers>['through']

let layers: Through | undefined

/** What a word says as the one before a title, its first and last one, and the one behind it; and as one within it */
type Meaning = { beside: Float32Array; inside: Float32Array }

const meanings = new Map<string, Meaning>()

/** A film says most of its words many times. */
function meaningsOf(words: string[], through: Through): Meaning[] {
  if (meanings.size > MOST_WORDS_KEPT) meanings.clear()
  const { vectorOf, size } = knownVocabulary()
  const missing = [...new Set(words)].filter((word) => !meanings.has(word))
  const vectors = missing.map((word) => vectorOf(word) ?? new Float32Array(size))
  const entries = through('word', vectors).map(positive)
  const [beside, inside] = [through('beside', entries), through('inside', entries)]
  for (const [at, word] of missing.entries())
    meanings.set(word, { beside: beside[at]!, inside: inside[at]! })
  return words.map((word) => meanings.get(word)!)
}

/** The roles of each word of a sentence, with nothing before and behind it, and what all up to each say within it */
type Said = { roles: Sequence; upTo: Sequence }

function saidBy({ words }: Sentence, through: Through): Said {
  const known = meaningsOf(['', ...words.map(({ bare }) => bare), ''], through)
  const upTo: Sequence = [new Float32Array(known[0]!.inside.length)]
  for (const { inside } of known.slice(1, -1)) upTo.push(sumOf(upTo.at(-1)!, inside))
  return { roles: known.map(({ beside }) => beside), upTo }
}

/** Plain loops: a film has thousands of stretches. */
function stateOf({ first, behind }: Span, { roles, upTo }: Said, told: Float32Array): Float32Array {
  const [size, count] = [told.length, behind - first]
  const [start, end] = [upTo[first]!, upTo[behind]!]
  // The first place is that of nothing before the sentence.
  const beside = [roles[first]!, roles[first + 1]!, roles[behind]!, roles[behind + 1]!]
  const state = new Float32Array(size)
  for (let at = 0; at < size; at++) {
    const [mean, whole] = [(end[at]! - start[at]!) / count, end[size + at]! - start[size + at]!]
    let sum = told[at]! + mean + whole / MANY_WORDS
    for (let role = 0; role < beside.length; role++) sum += beside[role]![role * size + at]!
    state[at] = Math.max(0, sum)
  }
  return state
}

/** All that a clip with these sentences may be called, in their words */
export const titlesWithin = readOnce(MOST_KEPT, (said: string[]): Title[] => {
  const through = (layers ??= readLayers('titles').through)
  const sentences = said.map(sentenceOf)
  const spans = spansIn(sentences)
  if (spans.length === 0) return []
  const calling = callingIn(sentences, through)
  const story = { sentences, said: saidIn(sentences), calling, kinds: sentences.map(kindsIn) }
  const told = spans.map((span) => toldOfTitle(span, story))
  const [known, plain] = [through('known', told), through('plain', told)]
  const bySentence = sentences.map((sentence) => saidBy(sentence, through))
  const states = spans.map((span, at) => stateOf(span, bySentence[span.sentence]!, known[at]!))
  const worths = through('worth', states)
  return spans.map(({ sentence, first, behind }, at) => {
    const words = sentences[sentence]!.words.slice(first, behind)
    const worth = worths[at]![0]! + plain[at]![0]!
    return { text: words.map(({ text }) => text).join(' '), sentence, worth }
  })
})
