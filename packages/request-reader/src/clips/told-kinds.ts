import type { Matrix } from '../multiplying.ts'
import { readLayers } from '../saved-layers.ts'
import { tokensIn } from '../tokens.ts'
import { knownVocabulary } from '../vocabulary.ts'
import { meanOf } from './kinds.ts'

/** What stories are, and what people ask for */
export const STORY_KINDS = [
  'funny',
  'sad',
  'touching',
  'useful',
  'exciting',
  'mishap',
  'beginning',
  'customer',
] as const
export type StoryKind = (typeof STORY_KINDS)[number]

/** A sentence, and where its meaning lies */
export type ToldSentence = { said: string; meaning: Float32Array }

/** As the training counts them */
const [OPENING, SHARE, SAID, OPENED] = [0.4, 0.25, 0.08, 0.1]
const GROUPS_OF_WORDS = 3

let table: Matrix | undefined

const wordsOf = ({ said }: ToldSentence, most: number): Set<number> => {
  const { placeOf } = knownVocabulary()
  return new Set(
    tokensIn(said).flatMap(({ text }) => {
      const place = placeOf(text)
      return place !== undefined && place < most ? place : []
    }),
  )
}

/** How much each known word counts in a story: by how often it is said, and by whether the story begins with it */
function wordsCounted(story: ToldSentence[], most: number): Map<number, number> {
  const counted = new Map<number, number>()
  const count = (place: number, worth: number): unknown =>
    counted.set(place, (counted.get(place) ?? 0) + worth)
  for (const [at, sentence] of story.entries())
    for (const word of wordsOf(sentence, most)) {
      count(word, SHARE / story.length)
      if (!counted.has(most + word)) count(most + word, SAID)
      if (at === 0) count(2 * most + word, OPENED)
    }
  return counted
}

function toldOf(story: ToldSentence[]): Float32Array {
  const { columns, steps, weights } = (table ??= readLayers('told-kinds', 'weight').table)
  const mean = meanOf(story.map(({ meaning }) => meaning))
  const [{ meaning: opening }] = story as [ToldSentence]
  const ofMeanings = 2 * mean.length
  const words = [...wordsCounted(story, (columns - ofMeanings) / GROUPS_OF_WORDS)]
  return steps.map((step, kind) => {
    const own = kind * columns
    let sum = 0
    for (let at = 0; at < mean.length; at++)
      sum +=
        weights[own + at]! * mean[at]! + weights[own + mean.length + at]! * OPENING * opening[at]!
    for (const [place, worth] of words) sum += weights[own + ofMeanings + place]! * worth
    return step * sum
  })
}

/** How much of each kind each story of a film is, beside the others there */
export function kindsTold(stories: ToldSentence[][]): Float32Array[] {
  const told = stories.map(toldOf)
  if (told.length === 0) return []
  const ofFilm = meanOf(told)
  return told.map((own) => own.map((value, kind) => value - ofFilm[kind]!))
}
