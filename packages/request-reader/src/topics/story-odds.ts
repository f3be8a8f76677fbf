import { joined, positive } from '../layers.ts'
import { readLayers } from '../saved-layers.ts'
import { associationOf } from './associations.ts'
import { readStories, type StoryWords } from './word-facts.ts'

export type SoughtStory = {
  words: StoryWords
  /** How much all of it means of the topic */
  meant: number
  isFirst: boolean
  isLast: boolean
}

const MOST_WORDS = 10
/** How sharply a likeness tells stories apart */
const SHARPNESS = 20

type Layers = ReturnType<typeof readLayers>

let known: Layers | undefined

const totalOf = (values: Iterable<number>): number => {
  let sum = 0
  for (const value of values) sum += value
  return sum
}

const productOf = (left: ArrayLike<number>, right: Float32Array): number =>
  totalOf(right.map((value, at) => value * left[at]!))

/**
 * How likely each story is meant by a topic, as the logarithm of its odds: each word of the topic speaks for those that
 * say or mean it, and so does all of it together. Words are stems.
 */
export function storyOddsOf(
  topic: string[],
  stories: SoughtStory[],
  isCommon: (word: string) => boolean,
): number[] {
  const { through, biasOf, layerOf } = (known ??= readLayers('topics'))
  const [speaking, whole, less, usual] = ['speaking', 'whole', 'less', 'usual'].map(biasOf)
  const edges = stories.map(({ isFirst, isLast }) =>
    Float32Array.of(Number(isFirst), Number(isLast)),
  )
  // An introduction names much that is told later.
  const worths = edges.map((edge) => 1 - productOf(edge, less!))
  const told = readStories(
    stories.map(({ words }) => words),
    isCommon,
  )
  const nothing = new Float32Array(layerOf('word.weight').columns)
  // Of a whole sentence, only its own words tell anything.
  const telling = topic.length > MOST_WORDS ? topic.filter((word) => !isCommon(word)) : topic
  const words = telling.slice(0, MOST_WORDS)
  const spoken = words.map((word, at) => {
    const facts = told.factsOf(word, { before: words[at - 1], behind: words[at + 1] })
    const [own] = through('word', [associationOf(word) ?? nothing])
    const inner = through(
      'inner',
      facts.map((each, story) => joined(each, own!, edges[story]!)),
    )
    return through('outer', inner.map(positive)).map(
      ([more], story) => more! + worths[story]! * productOf(facts[story]!, speaking!),
    )
  })
  return stories.map(({ meant, words: sentences }, story) => {
    const length = Math.log(1 + sentences.length)
    const byAll = SHARPNESS * whole![0]! * meant * worths[story]!
    const byPlace = productOf([...edges[story]!, length], usual!)
    return byAll + byPlace + totalOf(spoken.map((own) => own[story]!))
  })
}
