import { isSmallWord } from '../english/words.ts'
import type { SpokenWord } from '../media/speech.ts'
import { asideIn } from './asides.ts'
import { leadsOn } from './clause-words.ts'
import { soundAlike, soundsOf } from './retakes.ts'

export type Sentence = {
  words: SpokenWord[]
  triples: string[]
  /** How many of them, and which words that tell something, come before it is broken off */
  told: number
  telling: string[]
  /** What came in place of its end, if only silence */
  brokenBy?: string
}

export function sentenceOf(words: SpokenWord[]): Sentence {
  const aside = asideIn(words)
  const sounds = soundsOf(words)
  const told = soundsOf(words.slice(0, aside))
  const isBroken = aside !== undefined || leadsOn(words.at(-1)!.text)
  return {
    words,
    triples: sounds.slice(2).map((sound, at) => `${sounds[at]} ${sounds[at + 1]} ${sound}`),
    told: Math.max(0, told.length - 2),
    telling: told.filter((sound) => !isSmallWord(sound)),
    brokenBy: isBroken ? sounds.slice(told.length).join(' ') : undefined,
  }
}

/** Nobody says the same sentence twice in just the same words, or hears it so. */
const LEAST_TRIPLES = 1 / 3
/** Beside a sentence that is the same, the next one need be less alike. */
const LEAST_TELLING = { alone: 3 / 4, beside: 2 / 3 }

const isAmong = (words: string[], word: string | undefined): boolean =>
  word === undefined || words.includes(word) || words.some((each) => soundAlike(each, word))

function isSame(one: Sentence, other: Sentence, triples: number, leastTelling: number): boolean {
  if (triples === 0 || triples < Math.min(one.told, other.told) * LEAST_TRIPLES) return false
  const [few, many] = [one.telling, other.telling].toSorted((a, b) => a.length - b.length)
  // "The best thing about it is the sea", says one, and the next one "… is the food".
  const isEndShared = isAmong(many!, few!.at(-1)) || isAmong(few!, many!.at(-1))
  const shared = few!.filter((word) => isAmong(many!, word))
  return isEndShared && shared.length >= few!.length * leastTelling
}

/** "Today it is about" begins many sentences. */
const FEWEST_TELLING = 2

/** Whether both begin with the same words, some of which tell what they are about. */
export function beginAlike(one?: Sentence, other?: Sentence): boolean {
  const changed = one?.triples.findIndex((triple, at) => triple !== other?.triples[at]) ?? 0
  const begun = one?.triples.slice(0, Math.max(0, changed)).flatMap((triple) => triple.split(' '))
  return new Set(begun?.filter((sound) => !isSmallWord(sound))).size >= FEWEST_TELLING
}

/** Where a sentence stands in each of two talks, and how many triples of words it has in both. */
export type Shared = { old: number; anew: number; triples: number }

/** What is heard as one sentence in one talk may be two in the other. */
const isBefore = (one: Shared, next: Shared): boolean =>
  one.old === next.old
    ? one.anew + 1 === next.anew
    : one.anew < next.anew || (one.anew === next.anew && one.old + 1 === next.old)

function withNeighbours(shared: Shared[], old: Sentence[], anew: Sentence[]): Shared[] {
  const neighbourOf = (each: Shared, step: number): Shared | undefined => {
    const [one, other] = [old[each.old + step], anew[each.anew + step]]
    if (!one || !other) return undefined
    const triples = one.triples.filter((triple) => other.triples.includes(triple)).length
    return isSame(one, other, triples, LEAST_TELLING.beside)
      ? { old: each.old + step, anew: each.anew + step, triples }
      : undefined
  }
  const all = [...shared]
  for (let next = neighbourOf(all[0]!, -1); next; next = neighbourOf(next, -1)) all.unshift(next)
  for (let next = neighbourOf(all.at(-1)!, 1); next; next = neighbourOf(next, 1)) all.push(next)
  return all
}

type Chain = { last: Shared; worth: number; before?: Chain }

/** The sentences that are said in both talks, as far as they come in the same order. */
export function sharedSentencesOf(old: Sentence[], anew: Sentence[]): Shared[] {
  const known = new Map<string, number[]>()
  for (const [at, { triples }] of anew.entries()) {
    for (const triple of triples) known.set(triple, [...(known.get(triple) ?? []), at])
  }
  const shared = old.flatMap((sentence, at) => {
    const places = sentence.triples.flatMap((triple) => known.get(triple) ?? [])
    return [...Map.groupBy(places, (place) => place)]
      .map(([place, { length }]): Shared => ({ old: at, anew: place, triples: length }))
      .filter((each) => isSame(sentence, anew[each.anew]!, each.triples, LEAST_TELLING.alone))
      .toSorted((one, next) => one.anew - next.anew)
  })
  const chains: Chain[] = []
  let best: Chain | undefined
  for (const last of shared) {
    const before = chains
      .filter((chain) => isBefore(chain.last, last))
      .reduce<Chain | undefined>(
        (most, each) => (each.worth > (most?.worth ?? 0) ? each : most),
        undefined,
      )
    const chain = { last, worth: last.triples + (before?.worth ?? 0), before }
    chains.push(chain)
    if (chain.worth > (best?.worth ?? 0)) best = chain
  }
  const inOrder: Shared[] = []
  for (let chain = best; chain; chain = chain.before) inOrder.unshift(chain.last)
  return best ? withNeighbours(inOrder, old, anew) : []
}
