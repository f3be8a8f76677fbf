/**
 * Learns what matters when a story gets shorter: run this with Node after `learnt.txt` has changed, and put what it
 * tells into `choosing/shorter/weights.ts`.
 */
import { createMissing } from '@kavrix/request-reader'

import { needSignsIn } from '../../choosing/shorter/needs.ts'
import { tellingSignsIn } from '../../choosing/shorter/telling.ts'
import { NEED_WEIGHTS, TELLING_WEIGHTS } from '../../choosing/shorter/weights.ts'
import { type JudgedStory, judgedStoriesIn, timeOf } from './stories.ts'

const [ROUNDS, RATE, MOMENTUM] = [600, 0.1, 0.9]
/** Weights that only a few stories need stay small. */
const DECAY = 1e-3
/** Nobody fills a length to the second. */
const SPARE = 1.05

/** Of several ways, each told by numbers, somebody has taken one. */
type Choice = { ways: number[][]; taken: number }

/** The weights that make what was taken likeliest */
function learntFrom(choices: Choice[]): number[] {
  const size = choices[0]!.ways[0]!.length
  const [weights, speed] = [new Float64Array(size), new Float64Array(size)]
  for (let round = 0; round < ROUNDS; round++) {
    const slope = weights.map((weight) => DECAY * weight)
    for (const { ways, taken } of choices) {
      const odds = ways.map((way) => {
        let sum = 0
        for (let at = 0; at < size; at++) sum += way[at]! * weights[at]!
        return sum
      })
      const most = Math.max(...odds)
      const shares = odds.map((each) => Math.exp(each - most))
      const all = shares.reduce((one, other) => one + other, 0)
      for (const [place, way] of ways.entries()) {
        const error = (shares[place]! / all - Number(place === taken)) / choices.length
        for (let at = 0; at < size; at++) slope[at]! += error * way[at]!
      }
    }
    for (let at = 0; at < size; at++) {
      speed[at] = MOMENTUM * speed[at]! + slope[at]!
      weights[at]! -= RATE * speed[at]!
    }
  }
  return [...weights]
}

const sumOf = (rows: number[][], size: number): number[] =>
  Array.from({ length: size }, (_, at) => rows.reduce((sum, row) => sum + row[at]!, 0))

/** A sentence needs another one, or it does not. */
const needChoicesIn = ({ said, needs }: JudgedStory): Choice[] =>
  needSignsIn(said).map(({ place, needed, signs }) => {
    const told = Object.values(signs)
    const isNeeded = needs.get(place)?.includes(needed) ?? false
    return { ways: [told, told.map(() => 0)], taken: isNeeded ? 0 : 1 }
  })

/** Of all that fits into a length, somebody has kept these sentences. */
function keepChoicesIn({ said, sentences, keeps }: JudgedStory, needWeights: number[]): Choice[] {
  const missing = createMissing(said)([...said.keys()])
  const telling = tellingSignsIn(said, missing).map((signs) => Object.values(signs))
  const lacks = needSignsIn(said).map(({ place, needed, signs }) => {
    const odds = Object.values(signs).reduce((sum, sign, at) => sum + sign * needWeights[at]!, 0)
    return { place, needed, lack: Math.log1p(Math.exp(odds)) }
  })
  const ways = Array.from({ length: 2 ** said.length - 1 }, (_, way) =>
    [...said.keys()].filter((at) => ((way + 1) >> at) & 1),
  ).map((kept) => ({ kept, ms: timeOf(sentences, kept) }))
  return keeps.map((taken) => {
    const mostMs = timeOf(sentences, taken) * SPARE
    const fitting = ways.filter(({ ms }) => ms <= mostMs)
    return {
      taken: fitting.findIndex(({ kept }) => kept.join() === taken.join()),
      ways: fitting.map(({ kept }) => {
        const lacking = lacks.filter(
          ({ place, needed }) => kept.includes(place) && !kept.includes(needed),
        )
        const lack = lacking.reduce((sum, each) => sum + each.lack, 0)
        return [
          ...sumOf(
            kept.map((at) => telling[at]!),
            telling[0]!.length,
          ),
          -lack,
        ]
      }),
    }
  })
}

const named = (names: object, weights: number[]): Record<string, number> =>
  Object.fromEntries(Object.keys(names).map((name, at) => [name, Number(weights[at]!.toFixed(2))]))

const stories = judgedStoriesIn('learnt.txt')
const needWeights = learntFrom(stories.flatMap(needChoicesIn))
const weights = learntFrom(stories.flatMap((story) => keepChoicesIn(story, needWeights)))
console.log(named(NEED_WEIGHTS, needWeights))
console.log(named(TELLING_WEIGHTS, weights), weights.at(-1)!.toFixed(2))
