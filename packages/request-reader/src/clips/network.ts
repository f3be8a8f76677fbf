import {
  highestOf,
  joined,
  positive,
  type Sequence,
  softmax,
  sumOf,
  withNeighbours,
} from '../layers.ts'
import type { Matrix } from '../multiplying.ts'
import { readLayers } from '../saved-layers.ts'

/** Each word is seen with the two before it and the two behind it. */
const SEEN = 5

/** What is told of a story, and of each word beside it */
export type Told = {
  ofStory: Float32Array
  ofWords: Sequence
  /** Of a sentence, what tells it from those around it */
  besides?: Float32Array
}

type Scores = {
  shapes: Sequence
  extents: Sequence
  /** Of the number of clips of any story that come, and of the number of all stories that come */
  added: Float32Array
  coming: Float32Array
}

type Network = {
  /** What matters to clips of what the reader makes of words */
  heard: (states: Sequence) => Sequence
  /** What becomes of each story. The first words were written before the message. */
  scores: (
    words: { heard: Sequence; before: number },
    stories: Told[],
    acts: Float32Array,
  ) => Scores
}

const share = (state: Float32Array, count: number): Float32Array =>
  state.map((value) => value / count)

const rowOf = ({ columns, weights, steps }: Matrix, row: number): Float32Array =>
  Float32Array.from(
    weights.subarray(row * columns, (row + 1) * columns),
    (whole) => whole * steps[row]!,
  )

/** The networks that have learnt from marked conversations, and what each tells of */
export type NetworkName = 'clips' | 'sentences'

/** What the words say of the others beside each story, and the most that they say of any */
function saidOfOthers(said: Sequence): Sequence {
  const [all, highest] = [said.reduce(sumOf), highestOf(said)]
  return said.map((own) => {
    const others = all.map((sum, at) => sum - own[at]!)
    return joined(share(others, Math.max(1, said.length - 1)), highest)
  })
}

/**
 * How surely some things are said of each sentence and of no other one, of one before it, or of one
 * behind it: "end it there" is said of one, and means those behind it.
 */
function pointedAround(scores: Sequence): Sequence {
  const shares = Array.from(scores[0]!, (_, pointer) =>
    softmax(Float32Array.from(scores, (ofSentence) => ofSentence[pointer]!)),
  )
  let before: Float32Array = new Float32Array(shares.length)
  return scores.map((_, at) => {
    const own = Float32Array.from(shares, (share) => share[at]!)
    const upToOwn = sumOf(before, own)
    const around = joined(
      own,
      before,
      upToOwn.map((sum) => 1 - sum),
    )
    before = upToOwn
    return around
  })
}

function readNetwork(name: NetworkName): Network {
  const { through, table: sides } = readLayers(name, 'sides.weight')
  const onlyThrough = (layer: string, input: Float32Array): Float32Array =>
    through(layer, [input])[0]!

  /** All words of all stories together: a matrix is read only once. */
  const throughAll = (layer: string, stories: Sequence[]): Sequence[] => {
    const states = through(layer, stories.flat()).map(positive)
    return stories.map((words, story) => words.map((_, at) => states[story * words.length + at]!))
  }
  const withPhrases = (layer: string, stories: Sequence[]): Sequence[] => {
    const phrases = throughAll(
      layer,
      stories.map((words) => withNeighbours(words, SEEN)),
    )
    return stories.map((words, story) => words.map((word, at) => sumOf(word, phrases[story]![at]!)))
  }

  /** What the words say of each story */
  const saidOfEach = (words: Sequence, stories: Told[]): Sequence => {
    const known = through(
      'story',
      stories.map(({ ofStory }) => ofStory),
    )
    const entries = stories.map(({ ofWords }, story) =>
      words.map((word, at) => joined(word, ofWords[at]!, known[story]!)),
    )
    const phrases = withPhrases('phrases', throughAll('entry', entries))
    return withPhrases('passages', phrases).map((states) =>
      joined(highestOf(states), share(states.reduce(sumOf), states.length)),
    )
  }

  const toldBeside = (said: Sequence, stories: Told[]): Sequence => {
    if (name === 'clips') return saidOfOthers(said)
    const known = said.map((own, at) => joined(own, stories[at]!.ofStory))
    return pointedAround(through('pointers', known))
  }

  /** Each sentence beside those before and behind it: who wants the bit about the dog wants all of it. */
  const shownBeside = (outcomes: Sequence, stories: Told[]): Sequence => {
    const known = outcomes.map((outcome, at) => joined(outcome, stories[at]!.besides!))
    const states = withPhrases('near', [through('sentence', known).map(positive)])
    return through('shown', withPhrases('around', states)[0]!)
  }

  const shapesOf = (outcomes: Sequence, stories: Told[]): Sequence => {
    const shapes = through('shapes', outcomes)
    if (name === 'clips') return shapes
    const beside = shownBeside(outcomes, stories)
    return shapes.map((scores, at) => sumOf(scores, beside[at]!))
  }

  return {
    heard: (states) => through('words', states).map(positive),
    scores: ({ heard, before }, stories, acts) => {
      const words = heard.map((word, at) => joined(word, rowOf(sides, Number(at < before))))
      const said = saidOfEach(words, stories)
      const beside = toldBeside(said, stories)
      const done = positive(onlyThrough('acts', acts))
      const together = said.map((own, story) =>
        joined(own, beside[story]!, stories[story]!.ofStory, done),
      )
      const outcomes = through('outcome', together).map(positive)
      const ofEach = share(said.reduce(sumOf), said.length)
      const ofAll = joined(ofEach, highestOf(said), stories[0]!.ofStory, acts)
      const others = positive(onlyThrough('others', ofAll))
      return {
        shapes: shapesOf(outcomes, stories),
        extents: through('extent', outcomes),
        added: onlyThrough('added', others),
        coming: onlyThrough('coming', others),
      }
    },
  }
}

const known: Partial<Record<NetworkName, Network>> = {}

export const networkOf = (name: NetworkName): Network => (known[name] ??= readNetwork(name))
