import { sentencesOf } from '../sentences.ts'
import type { SpokenWord } from '../spoken-word.ts'
import { middleOf, TIMBRES, type VoicePrint } from './voice-print.ts'

/** A word with the voice that says it. */
export type Printed = { word: SpokenWord; print: VoicePrint }

/** What a sentence sounds like, with how long its voice sounds. */
type Sound = { features: number[]; weight: number }

/** Below this, in steps of how far one speaker's sentences differ, the voices may be the same. */
const LEAST_DISTANCE = 8
/** Who speaks mostly goes on. */
const COST_OF_CHANGE = 1
const FEWEST_MOMENTS = 8
const FEWEST_SENTENCES = 6
const ROUNDS = 30

function soundOf(printed: Printed[]): Sound | undefined {
  const prints = printed.map(({ print }) => print)
  const weight = prints.reduce((sum, { moments }) => sum + moments, 0)
  if (weight < FEWEST_MOMENTS) return undefined
  const places = Array.from({ length: TIMBRES }, (_, at) => at)
  const meanOf = (values: (print: VoicePrint) => number): number =>
    prints.reduce((sum, print) => sum + values(print), 0) / weight
  const timbre = places.map((at) => meanOf((print) => print.timbre[at]!))
  const spread = places.map((at) =>
    Math.sqrt(Math.max(0, meanOf((print) => print.squares[at]!) - timbre[at]! ** 2)),
  )
  const pitch = meanOf((print) => print.pitch * print.moments)
  return { features: [...timbre, ...spread.map((value) => value / 2), pitch], weight }
}

const halvesOf = <Item>(items: Item[]): [Item[], Item[]] => {
  const middle = Math.ceil(items.length / 2)
  return [items.slice(0, middle), items.slice(middle)]
}

/** How far each feature differs within one sentence, which says nothing of who speaks. */
function stepsOf(sentences: Printed[][]): number[] | undefined {
  const pairs = sentences.flatMap((sentence) => {
    const [first, second] = halvesOf(sentence).map(soundOf)
    return first && second ? [[first.features, second.features] as const] : []
  })
  const [one] = pairs
  return one?.[0].map((_, at) => {
    const sum = pairs.reduce((total, [first, second]) => total + (first[at]! - second[at]!) ** 2, 0)
    return Math.sqrt(sum / pairs.length) + 1e-6
  })
}

const distanceOf = (left: number[], right: number[]): number =>
  Math.sqrt(left.reduce((sum, value, at) => sum + (value - right[at]!) ** 2, 0))

function centreOf(sounds: Sound[]): number[] {
  const weight = sounds.reduce((sum, sound) => sum + sound.weight, 0)
  return sounds[0]!.features.map(
    (_, at) => sounds.reduce((sum, sound) => sum + sound.features[at]! * sound.weight, 0) / weight,
  )
}

type Centres = [number[], number[]]

const nearerOf = ({ features }: Sound, [first, second]: Centres): 0 | 1 =>
  distanceOf(features, second) < distanceOf(features, first) ? 1 : 0

const middlesOf = (sounds: Sound[], groupOf: (sound: Sound) => number): Centres | undefined => {
  const groups = Map.groupBy(sounds, groupOf)
  const [left, right] = [groups.get(0), groups.get(1)]
  return left && right && [centreOf(left), centreOf(right)]
}

function settled(sounds: Sound[], beginning: Centres): Centres | undefined {
  let centres = beginning
  for (let round = 0; round < ROUNDS; round++) {
    const next = middlesOf(sounds, (sound) => nearerOf(sound, centres))
    if (!next) return undefined
    if (distanceOf(next[0], centres[0]) + distanceOf(next[1], centres[1]) < 1e-3) break
    centres = next
  }
  return centres
}

const spreadAround = (sounds: Sound[], centres: Centres): number =>
  sounds.reduce((sum, sound) => {
    const centre = centres[nearerOf(sound, centres)]
    return sum + sound.weight * distanceOf(sound.features, centre) ** 2
  }, 0)

/** The middles of the two groups that the sounds fall into, whichever feature tells them apart. */
function twoCentresOf(sounds: Sound[]): Centres | undefined {
  const features = sounds[0]?.features ?? []
  const found = features.flatMap((_, at) => {
    const usual = middleOf(sounds.map((sound) => sound.features[at]!))
    const halves = middlesOf(sounds, (sound) => Number(sound.features[at]! > usual))
    const centres = halves && settled(sounds, halves)
    return centres ? [{ centres, spread: spreadAround(sounds, centres) }] : []
  })
  const best = Math.min(...found.map(({ spread }) => spread))
  return found.find(({ spread }) => spread === best)?.centres
}

/** Who says each sentence, along the talk. */
function pathOf(sounds: (Sound | undefined)[], centres: Centres): number[] {
  let costs = [0, 0]
  const steps = sounds.map((sound) => {
    const from = [0, 1].map((speaker) => {
      const [stay, change] = [costs[speaker]!, costs[1 - speaker]! + COST_OF_CHANGE]
      return stay <= change ? speaker : 1 - speaker
    })
    costs = [0, 1].map((speaker) => {
      const before = Math.min(costs[speaker]!, costs[1 - speaker]! + COST_OF_CHANGE)
      return before + (sound ? distanceOf(sound.features, centres[speaker]!) : 0)
    })
    return from
  })
  let speaker = costs[0]! <= costs[1]! ? 0 : 1
  const path: number[] = []
  for (const from of steps.toReversed()) {
    path.unshift(speaker)
    speaker = from[speaker]!
  }
  return path
}

/** "And did they?" and "They did" may be heard as one sentence. */
const BREATH_MS = 400

function partedAtBreaths(sentence: SpokenWord[]): SpokenWord[][] {
  const parts: SpokenWord[][] = []
  for (const word of sentence) {
    const last = parts.at(-1)?.at(-1)
    if (last && word.start - last.end < BREATH_MS) parts.at(-1)!.push(word)
    else parts.push([word])
  }
  return parts
}

const textOf = (sentence: Printed[]): string => sentence.at(-1)!.word.text

/** How often each leaves the word to the other one with a question. */
const questionsOf = (sentences: Printed[][], path: number[], speaker: number): number =>
  sentences.filter(
    (sentence, at) =>
      path[at] === speaker && path[at + 1] === 1 - speaker && textOf(sentence).endsWith('?'),
  ).length

/**
 * Which words the one says who asks, where two voices can surely be told apart. Of two who ask as
 * often, it is the one who speaks less.
 */
export function askedWordsIn(words: Printed[]): ReadonlySet<SpokenWord> {
  const prints = new Map(words.map((each) => [each.word, each]))
  const sentences = sentencesOf(words.map(({ word }) => word))
    .flatMap(partedAtBreaths)
    .map((sentence) => sentence.map((word) => prints.get(word)!))
  const steps = sentences.length < FEWEST_SENTENCES ? undefined : stepsOf(sentences)
  if (!steps) return new Set()
  const sounds = sentences.map((sentence) => {
    const sound = soundOf(sentence)
    return sound && { ...sound, features: sound.features.map((value, at) => value / steps[at]!) }
  })
  const centres = twoCentresOf(sounds.filter((sound) => sound !== undefined))
  if (!centres || distanceOf(...centres) < LEAST_DISTANCE) return new Set()
  const path = pathOf(sounds, centres)
  const momentsOf = (speaker: number): number =>
    sounds.reduce((sum, sound, at) => sum + (path[at] === speaker ? (sound?.weight ?? 0) : 0), 0)
  const [first, second] = [0, 1].map((speaker) => questionsOf(sentences, path, speaker))
  const isFirst = first === second ? momentsOf(0) < momentsOf(1) : first! > second!
  const asking = isFirst ? 0 : 1
  return new Set(
    sentences.flatMap((all, at) => (path[at] === asking ? all.map(({ word }) => word) : [])),
  )
}
