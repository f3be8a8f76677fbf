import { sentencesOf } from '@kavrix/speech/sentences'

import type { SpokenWord } from '../media/speech.ts'
import { foundOnceOfAll } from '../requests/kept.ts'
import { leadsOn } from './clause-words.ts'
import { soundsOf, withoutRetakes } from './retakes.ts'

/** A sentence, and the place of the film in the course of which it is shown. */
type Said = { words: SpokenWord[]; triples: string[]; place: number }

/** Nobody says the same sentence twice in just the same words, or hears it so. */
const LEAST_SHARED = 1 / 3
/** Fewer words in a row are said in many films. */
const FEWEST_TRIPLES = 6
/** What only one of two takes holds at its start or its end; more of it makes them two films. */
const MOST_BESIDE = { words: 8, share: 1 / 5 }

const triplesOf = (words: SpokenWord[]): string[] => {
  const sounds = soundsOf(words)
  return sounds.slice(2).map((sound, at) => `${sounds[at]} ${sounds[at + 1]} ${sound}`)
}

/** The stretch of a take that is mostly said in another one, too. */
function sharedIn(take: Said[], other: Said[]) {
  const known = new Set(other.flatMap(({ triples }) => triples))
  let best = { from: 0, to: 0, worth: 0 }
  let open = { from: 0, worth: 0 }
  for (const [at, { triples }] of take.entries()) {
    const shared = triples.filter((triple) => known.has(triple)).length
    const worth = shared >= triples.length * LEAST_SHARED ? triples.length : -triples.length
    open = open.worth > 0 ? { ...open, worth: open.worth + worth } : { from: at, worth }
    if (open.worth > best.worth) best = { ...open, to: at + 1 }
  }
  return best
}

/** What was said so far, and how many takes it left out. */
type Kept = { said: Said[]; count: number }

/**
 * What is left with a further take: what it says again comes in the place of what was there, also where
 * only a sentence was filmed anew.
 */
function withTake({ said, count }: Kept, take: Said[]): Kept {
  const [old, again] = [sharedIn(said, take), sharedIn(take, said)]
  const [before, after] = [said.slice(0, old.from), said.slice(old.to)]
  const [start, end] = [take.slice(0, again.from), take.slice(again.to)]
  const most = Math.max(MOST_BESIDE.words, old.worth * MOST_BESIDE.share)
  const isLittle = (rest: Said[]): boolean =>
    rest.reduce((sum, { words }) => sum + words.length, 0) <= most
  const isAgain =
    old.worth >= FEWEST_TRIPLES &&
    (isLittle(before) || isLittle(start)) &&
    (isLittle(after) || isLittle(end))
  if (!isAgain) return { said: [...said, ...take], count }
  const hasStart = start.length > 0 && isLittle(before)
  const hasEnd = end.length > 0 && isLittle(after)
  const left = { before: hasStart ? [] : before, after: hasEnd ? [] : after }
  const goesOn = left.after.length > 0
  // It was broken off, and the one before it is whole.
  if (goesOn && leadsOn(take.at(-1)!.words.at(-1)!.text))
    return withTake({ said, count }, take.slice(0, -1))
  const { place } = goesOn ? said[old.from]! : take[0]!
  const anew = take.slice(hasStart ? 0 : again.from, hasEnd ? undefined : again.to)
  const spoilt = new Set(said.slice(old.from, old.to).map((each) => each.place))
  return {
    said: [...left.before, ...anew.map((each) => ({ ...each, place })), ...left.after],
    count: count + spoilt.size,
  }
}

/** What is left of each film, and how many takes are left out. */
type LastTakes = { takes: SpokenWord[][]; count: number }

function lastTakesOf(talks: SpokenWord[][]): LastTakes {
  const own = talks.map(withoutRetakes)
  const count = own.reduce((sum, each) => sum + each.count, 0)
  if (talks.length === 1) return { takes: own.map(({ words }) => words), count }
  const kept = own
    .map(({ words }, place) =>
      sentencesOf(words).map((each) => ({ words: each, triples: triplesOf(each), place })),
    )
    .reduce<Kept>(withTake, { said: [], count })
  // Whoever stops within a sentence begins it again in the next film.
  const last = withoutRetakes(kept.said.flatMap(({ words }) => words))
  const left = new Set(last.words)
  const leftAt = (place: number): SpokenWord[] =>
    kept.said.filter((each) => each.place === place).flatMap(({ words }) => words)
  return {
    takes: talks.map((_, place) => leftAt(place).filter((word) => left.has(word))),
    count: kept.count + last.count,
  }
}

/** Of what several films say again, the last whole time, told by the film in the course of which it comes. */
export const lastTakesIn = foundOnceOfAll(lastTakesOf)
