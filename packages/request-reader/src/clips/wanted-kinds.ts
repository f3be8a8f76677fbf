import { highestOf, positive, withNeighbours } from '../layers.ts'
import { ofEachText } from '../read-once.ts'
import { readLayers } from '../saved-layers.ts'
import { tokensIn } from '../tokens.ts'
import { knownVocabulary } from '../vocabulary.ts'
import { STORY_KINDS, type StoryKind } from './told-kinds.ts'

type Through = ReturnType<typeof readLayers>['through']

/** Each word is seen between its neighbours. */
const SEEN = 3
const SURE = 0.5
const MOST_WORDS = 12
const MOST_KEPT = 2_000

let known: Through | undefined

/** "Craziest" and "sadder" are hardly ever written, and "crazy" and "sad" are. */
const MORE_OR_MOST: [RegExp, string][] = [
  [/i(?:er|est)$/, 'y'],
  [/(\p{L})\1(?:er|est)$/u, '$1'],
  [/(?:er|est)$/, ''],
]

function toldOf(word: string): Float32Array {
  const { size, vectorOf } = knownVocabulary()
  const told = new Float32Array(size + 1)
  const plain = MORE_OR_MOST.map(([ending, own]) => word.replace(ending, own))
  const vector = [word, ...plain].map(vectorOf).find((each) => each !== undefined)
  if (vector) told.set(vector)
  else told[size] = 1
  return told
}

/**
 * Which kinds of stories words ask for: "heart-warming", "stuff that went wrong"; none where they name a story, as "the
 * ring mishap" does
 */
export const kindsWanted = ofEachText(MOST_KEPT, (words): StoryKind[] => {
  const tokens = tokensIn(words.toLowerCase().replaceAll('-', ' '))
  if (tokens.length === 0 || tokens.length > MOST_WORDS) return []
  const through = (known ??= readLayers('wanted-kinds').through)
  const told = tokens.map(({ text }) => toldOf(text))
  const seen = through('seen', withNeighbours(told, SEEN)).map(positive)
  const [odds] = through('kinds', [highestOf(seen)])
  return STORY_KINDS.filter((_, kind) => odds![kind]! > SURE)
})
