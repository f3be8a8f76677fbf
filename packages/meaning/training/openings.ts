/** Learns from the talks how stories begin: `node training/openings.ts [--kept 0]`. */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { parseArgs } from 'node:util'

import { type Clues, cluesOf, oddsOf, type Weights } from '../src/openings.ts'

/** Rarer clues would be learnt by heart. */
const FEWEST_SENTENCES = 10
/** How much has to speak for a clue before it counts. */
const CAUTION = 3
const ROUNDS = 500
/** Neighbouring clues tell the same, so none may go all the way at once. */
const PACE = 0.1
const PARTS = 5
/** Smaller weights change nothing. */
const LEAST_WEIGHT = 0.05

type Example = { clues: Clues; isOpening: boolean }

const folder = new URL('./talks/', import.meta.url)

/** All sentences of a talk but the first one, which opens a story in any case. */
function examplesIn(talk: string): Example[] {
  const stories = readFileSync(new URL(talk, folder), 'utf8').trimEnd().split('\n\n')
  const sentences = stories.flatMap((story) =>
    story.split(/\n|(?<=[.?!]) /).map((text, at) => ({ text, isOpening: at === 0 })),
  )
  const texts = sentences.map(({ text }) => text)
  return sentences.map(({ isOpening }, at) => ({ clues: cluesOf(texts, at), isOpening })).slice(1)
}

function learntFrom(examples: Example[]): Weights {
  const seen = new Map<string, { count: number; amount: number }>()
  for (const [clue, amount] of examples.flatMap(({ clues }) => [...clues])) {
    const known = seen.get(clue) ?? { count: 0, amount: 0 }
    seen.set(clue, { count: known.count + 1, amount: known.amount + amount ** 2 / 4 })
  }
  const known = [...seen].filter(([, { count }]) => count >= FEWEST_SENTENCES)
  const weights: Weights = { usual: 0, clues: Object.fromEntries(known.map(([clue]) => [clue, 0])) }
  for (let round = 0; round < ROUNDS; round++) {
    const missing: Record<string, number> = {}
    let missingInAll = 0
    for (const { clues, isOpening } of examples) {
      const error = Number(isOpening) - 1 / (1 + Math.exp(-oddsOf(clues, weights)))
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

/** How often a sentence that opens a story is told from one that does not. */
function shareTold(examples: Example[], weights: Weights): number {
  const oddsWhere = (is: boolean): number[] =>
    examples.flatMap(({ clues, isOpening }) => (isOpening === is ? oddsOf(clues, weights) : []))
  const [openings, others] = [oddsWhere(true), oddsWhere(false)]
  const told = openings.flatMap((odds) => others.filter((other) => other < odds))
  return told.length / openings.length / others.length
}

const { kept } = parseArgs({ options: { kept: { type: 'string' } } }).values
const talks = readdirSync(folder).filter((name) => name.endsWith('.txt'))
const isKept = (_: string, at: number): boolean => String(at % PARTS) === kept
const weights = learntFrom(talks.filter((talk, at) => !isKept(talk, at)).flatMap(examplesIn))
if (kept === undefined) {
  const telling = Object.entries(weights.clues)
    .filter(([, weight]) => Math.abs(weight) >= LEAST_WEIGHT)
    .map(([clue, weight]) => [clue, Number(weight.toFixed(2))])
  const text = JSON.stringify({ ...weights, clues: Object.fromEntries(telling) }, null, 2)
  writeFileSync(new URL('../model/openings.json', import.meta.url), `${text}\n`)
} else {
  const told = shareTold(talks.filter(isKept).flatMap(examplesIn), weights)
  console.log(`Told from others: ${(100 * told).toFixed(1)} %`)
}
