import { positive, softmax, sumOf } from '../layers.ts'
import { ofEachText } from '../read-once.ts'
import { readLayers } from '../saved-layers.ts'
import { knownVocabulary } from '../vocabulary.ts'

type Layers = ReturnType<typeof readLayers>

/** A word by itself, with how much it counts there; and what it adds to all that is said beside it */
type Word = { alone: Float32Array; worth: number; share: Float32Array }

type Told = { words: Float32Array[]; whole: Float32Array }

/** The words and the stories of two long films */
const [MOST_WORDS, MOST_STORIES] = [8_000, 600]

let known: Layers | undefined

const layers = (): Layers => (known ??= readLayers('topics'))

/** Plain loops: each word of a topic is compared with all that a film says. */
function productOf(left: Float32Array, right: Float32Array): number {
  let sum = 0
  for (let at = 0; at < left.length; at++) sum += left[at]! * right[at]!
  return sum
}

function unitOf(vector: Float32Array): Float32Array {
  const length = Math.sqrt(productOf(vector, vector))
  return vector.map((value) => value / length)
}

const wholeOf = (words: Word[]): Float32Array =>
  unitOf(words.map(({ share }) => share).reduce(sumOf))

function readWord(side: 'asked' | 'told', word: string): Word | undefined {
  const direction = knownVocabulary().directionOf(word)
  if (!direction) return undefined
  const { through } = layers()
  const [both] = through(side, [direction])
  const worths = through(`${side}_worth`, through(`${side}_inner`, [direction]).map(positive))[0]!
  const half = both!.length / 2
  const counted = Math.exp(worths.at(-1)!)
  return {
    alone: unitOf(both!.subarray(0, half)),
    worth: worths[0]!,
    share: both!.subarray(half).map((value) => counted * value),
  }
}

const wordsIn = (text: string): string[] => text.toLowerCase().match(/[\p{L}\p{N}'’]+/gu) ?? []

const toldWordOf = ofEachText(MOST_WORDS, (word) => readWord('told', word))

const toldIn = ofEachText(MOST_STORIES, (story): Told | undefined => {
  const words = wordsIn(story).flatMap((word) => toldWordOf(word) ?? [])
  if (words.length === 0) return undefined
  return { words: [...new Set(words)].map(({ alone }) => alone), whole: wholeOf(words) }
})

/** How much nearer the words of a topic are to those of each story than to most: "climate change" to "glacier" */
export function wordsNear(topic: string, stories: string[]): number[] {
  const asked = wordsIn(topic).flatMap((word) => readWord('asked', word) ?? [])
  if (asked.length === 0) return stories.map(() => 0)
  const shares = softmax(Float32Array.from(asked, ({ worth }) => worth))
  const whole = wholeOf(asked)
  const [ofWords, ofWhole] = layers().biasOf('worth')
  const near = stories.map((story) => {
    const told = toldIn(story)
    if (!told) return 0
    const nearest = asked.map(({ alone }) =>
      told.words.reduce((most, word) => Math.max(most, productOf(alone, word)), -1),
    )
    const byWords = nearest.reduce((sum, each, at) => sum + shares[at]! * each, 0)
    return ofWords! * byWords + ofWhole! * productOf(whole, told.whole)
  })
  const usual = near.reduce((sum, each) => sum + each, 0) / near.length
  return near.map((each) => each - usual)
}
