import { type Sequence, sumOf } from '../layers.ts'
import { readOnce } from '../read-once.ts'
import { readLayers } from '../saved-layers.ts'
import { knownVocabulary } from '../vocabulary.ts'
import {
  saidIn,
  type Sentence,
  sentenceOf,
  type Span,
  spansIn,
  toldOfTitle,
} from './told-of-titles.ts'

/** A stretch of a sentence that may name a clip, and how well it does: each 1 more makes it 2.7 times as likely. */
type Title = { text: string; sentence: number; worth: number }

/** The stories of two long films */
const MOST_KEPT = 600

type Through = ReturnType<typeof readLayers>['through']

let known: Through | undefined

/**
 * What each word of a sentence says as the one before a title, its first and last one, and the one behind it; and what
 * all up to each word say as words within it
 */
type Said = { roles: Sequence; upTo: Sequence }

function saidBy({ words }: Sentence, through: Through): Said {
  const { vectorOf, size } = knownVocabulary()
  const nothing = new Float32Array(size)
  const vectors = words.map(({ bare }) => vectorOf(bare) ?? nothing)
  const inside = through('inside', vectors)
  const upTo: Sequence = [new Float32Array(inside[0]?.length ?? 0)]
  for (const own of inside) upTo.push(sumOf(upTo.at(-1)!, own))
  return { roles: through('beside', [nothing, ...vectors, nothing]), upTo }
}

/** Plain loops: a film has thousands of stretches. */
function stateOf({ first, behind }: Span, { roles, upTo }: Said, told: Float32Array): Float32Array {
  const [size, count] = [told.length, behind - first]
  const [start, end] = [upTo[first]!, upTo[behind]!]
  // The first place is that of nothing before the sentence.
  const beside = [roles[first]!, roles[first + 1]!, roles[behind]!, roles[behind + 1]!]
  const state = new Float32Array(size)
  for (let at = 0; at < size; at++) {
    let sum = told[at]! + (end[at]! - start[at]!) / count
    for (let role = 0; role < beside.length; role++) sum += beside[role]![role * size + at]!
    state[at] = Math.max(0, sum)
  }
  return state
}

/** All that a clip with these sentences may be called, in their words */
export const titlesWithin = readOnce(MOST_KEPT, (said: string[]): Title[] => {
  const through = (known ??= readLayers('titles').through)
  const sentences = said.map(sentenceOf)
  const spans = spansIn(sentences)
  if (spans.length === 0) return []
  const counts = saidIn(sentences)
  const told = through(
    'known',
    spans.map((span) => toldOfTitle(span, sentences, counts)),
  )
  const bySentence = sentences.map((sentence) => saidBy(sentence, through))
  const states = spans.map((span, at) => stateOf(span, bySentence[span.sentence]!, told[at]!))
  const worths = through('worth', states)
  return spans.map(({ sentence, first, behind }, at) => {
    const words = sentences[sentence]!.words.slice(first, behind)
    return { text: words.map(({ text }) => text).join(' '), sentence, worth: worths[at]![0]! }
  })
})
