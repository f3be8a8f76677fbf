import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { parseArgs } from 'node:util'

import { type Clues, oddsOf, type Weights } from '../src/clues.ts'

/** Something that is so, or half so. */
export type Example = { clues: Clues; isSo: number }

/** Rarer clues would be learnt by heart. */
const FEWEST_EXAMPLES = 10
/** How much has to speak for a clue before it counts. */
const CAUTION = 3
const ROUNDS = 500
/** Neighbouring clues tell the same, so none may go all the way at once. */
const PACE = 0.1
const PARTS = 5
/** Smaller weights change nothing. */
const LEAST_WEIGHT = 0.05

const folder = new URL('./talks/', import.meta.url)

/** The stories of a talk, as sentences. */
export const storiesOf = (talk: string): string[][] =>
  readFileSync(new URL(`${talk}.txt`, folder), 'utf8')
    .trimEnd()
    .split('\n\n')
    .map((story) => story.split(/\n|(?<=[.?!]) /))

function learntFrom(examples: Example[]): Weights {
  const seen = new Map<string, { count: number; amount: number }>()
  for (const [clue, amount] of examples.flatMap(({ clues }) => [...clues])) {
    const known = seen.get(clue) ?? { count: 0, amount: 0 }
    seen.set(clue, { count: known.count + 1, amount: known.amount + amount ** 2 / 4 })
  }
  const known = [...seen].filter(([, { count }]) => count >= FEWEST_EXAMPLES)
  const weights: Weights = {
    usual: 0,
    clues: Object.fromEntries(known.map(([clue]) => [clue, 0])),
  }
  for (let round = 0; round < ROUNDS; round++) {
    const missing: Record<string, number> = {}
    let missingInAll = 0
    for (const { clues, isSo } of examples) {
      const error = isSo - 1 / (1 + Math.exp(-oddsOf(clues, weights)))
      missingInAll += error
      for (const [clue, amount] of clues) missing[clue] = (missing[clue] ?? 0) + error * amount
    }
    weights.usual += (PACE * missingInAll * 4) / examples.length
    for (const [clue, { amount }] of known) {
      const change = missing[clue]! - CAUTION * weights.clues[clue]!
      weights.clues[clue]! += (PACE * change) / (CAUTION + amount)
    }
  }
  return weights
}

/** How often what is so is told from what is not. */
function shareTold(examples: Example[], weights: Weights): number {
  const oddsWhere = (is: boolean): number[] =>
    examples.flatMap(({ clues, isSo }) => (isSo > 1 / 2 === is ? oddsOf(clues, weights) : []))
  const [so, others] = [oddsWhere(true), oddsWhere(false)]
  const told = so.flatMap((odds) => others.filter((other) => other < odds))
  return told.length / so.length / others.length
}

/**
 * Writes what the examples of all talks tell; with `--kept 0` to `4`, it keeps a fifth of the talks out,
 * saves nothing, and tells how well it knows those.
 */
export function learn(name: string, examplesIn: (talk: string) => Example[]): void {
  const { kept } = parseArgs({ options: { kept: { type: 'string' } } }).values
  const talks = readdirSync(folder).flatMap((file) => file.match(/^.*(?=\.txt$)/) ?? [])
  const isKept = (_: string, at: number): boolean => String(at % PARTS) === kept
  const weights = learntFrom(talks.filter((talk, at) => !isKept(talk, at)).flatMap(examplesIn))
  if (kept !== undefined) {
    const told = shareTold(talks.filter(isKept).flatMap(examplesIn), weights)
    return console.log(`Told from others: ${(100 * told).toFixed(1)} %`)
  }
  const telling = Object.entries(weights.clues)
    .filter(([, weight]) => Math.abs(weight) >= LEAST_WEIGHT)
    .map(([clue, weight]) => [clue, Number(weight.toFixed(2))])
  const text = JSON.stringify({ ...weights, clues: Object.fromEntries(telling) }, null, 2)
  writeFileSync(new URL(`../model/${name}.json`, import.meta.url), `${text}\n`)
}
