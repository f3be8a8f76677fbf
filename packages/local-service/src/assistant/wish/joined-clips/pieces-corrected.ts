import { type Clause, clausesSaid, type Role, type Words } from '../clips-together/clauses-said.ts'
import type { Joinable } from '../clips-together/joinable-clips.ts'
import { type NameSaid, namesSaidIn } from '../clips-together/names-said.ts'
import { namesNone, placesCounted, placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'

/** Some words that name clips, and the places of these */
type Name = Words & { places: number[] }

/** The clips that a clause names; nothing where nobody knows one of them */
function clipsOf(
  clause: Clause,
  joined: number[],
  { names: clips, singles }: Joinable,
): Name[] | undefined {
  const isOut = clause.role === 'out' || clause.role === 'not'
  const placesOf = ({ text, isSure }: NameSaid): number[] => {
    if (namesNone(text))
      return isOut ? [] : placesNamed(text, clips).filter((at) => singles.includes(at))
    const count = tellingIn(text).length === 0 ? placesCounted(text, 30).length : 0
    // "The third one out": of those that are shown one after the other, but "1 and 3" are any
    const isWithin = isOut || (count < joined.length && !/^\d+$/.test(text))
    const counted = count > 0 && isWithin ? placesCounted(text, joined.length) : []
    if (counted.length > 0) return counted.map((at) => joined[at]!)
    const places = placesNamed(text, { ...clips, meant: undefined })
    return places.length === 0 && isSure ? placesNamed(text, clips) : places
  }
  const names = namesSaidIn(clause, clips).map((each) => ({ ...each, places: placesOf(each) }))
  const isUnknown = names.some(({ isSure, places }) => isSure && places.length === 0)
  if (isUnknown && !isOut) return undefined
  return names.flatMap(({ text, start, places }): Name | [] =>
    places.length > 0 ? { text, start, places } : [],
  )
}

type Said = { role: Role; text: string; names: Name[] }

const TAKING = /^\W*(?:take|leave|get)\b/i
const IT = /\b(?:it|them|that|those|these|him|her)\b/i

/** "Not those, the last two" */
const isAgainstAll = ({ role, names, text }: Said): boolean =>
  role === 'not' && names.length === 0 && IT.test(text)

/** With what a clause leaves to its neighbours: "take the parrot, the dress out", "the melon is dull, take it out" */
const inTurn = (clauses: Said[]): Said[] =>
  clauses.reduce<Said[]>((before, each, at) => {
    const last = before.at(-1)
    const next = clauses[at + 1]
    const isPointing =
      each.names.length === 0 && /^(?:in|out)$/.test(each.role) && IT.test(each.text)
    const isGoingOn = each.role === 'open' && last && /^(?:only|out|in)$/.test(last.role)
    const isBegun = each.role === 'open' && TAKING.test(each.text) && next?.role === 'out'
    const names = isPointing && last ? last.names : each.names
    const isOther = each.role === 'open' && last !== undefined && isAgainstAll(last)
    const role = isGoingOn ? last.role : isBegun ? 'out' : isOther ? 'only' : each.role
    return [...before, { ...each, names, role }]
  }, [])

const unique = (places: number[]): number[] => [...new Set(places)]

const placesOfEach = (names: Name[]): number[] => unique(names.flatMap(({ places }) => places))

/** Those that are named one by one come in that order, and others as they did. */
function onlyOf(names: Name[], joined: number[]): number[] {
  const all = placesOfEach(names)
  const single = placesOfEach(names.filter(({ places }) => places.length === 1))
  return single.length === all.length
    ? single
    : unique([...joined.filter((at) => all.includes(at)), ...all])
}

/** With some clips out and others in, which take their places where they are as many */
function withChanged(joined: number[], out: number[], added: number[]): number[] {
  const isInPlace = out.length === added.length
  const left = joined.flatMap((at) => {
    if (!out.includes(at)) return at
    return isInPlace ? added[out.indexOf(at)]! : []
  })
  return unique([...left, ...added])
}

/**
 * Which clips are put together once a message has corrected that, in their order: the places of all, by those of which an
 * open plan does so. Nothing where the message leaves these as they are, or says something else of them.
 */
export function placesCorrected(
  text: string,
  joined: number[],
  joinable: Joinable,
): number[] | undefined {
  const clauses = clausesSaid(text)
  const told = clauses.map((clause) => clipsOf(clause, joined, joinable))
  if (!told.every((names) => names !== undefined)) return undefined
  // "The dog instead of the cheese", where there is no cheese
  const found = told.map((names, at) => {
    const against = clauses[at + 1]?.role === 'not' ? told[at + 1]! : []
    const isOfOthers =
      against.length > 0 && !placesOfEach(against).some((each) => joined.includes(each))
    return isOfOthers
      ? names.filter(({ places }) => places.some((each) => joined.includes(each)))
      : names
  })
  // "The parrot and the dress, nothing else"
  const isClosed = clauses.some(({ role }, at) => role === 'only' && found[at]!.length === 0)
  const said = inTurn(
    clauses.map(({ role: own, text }, at) => {
      const role = isClosed && own === 'open' ? 'only' : own
      return { text, role, names: found[at]! }
    }),
  )
  const namesAs = (...roles: Role[]): Name[] =>
    said.flatMap(({ role, names }) => (roles.includes(role) ? names : []))
  const placesAs = (...roles: Role[]): number[] => placesOfEach(namesAs(...roles))
  const isIn = (at: number): boolean => joined.includes(at)
  const out = placesAs('out', 'not', 'amiss').filter(isIn)
  const also: Role[] = out.length > 0 ? ['open', 'only'] : []
  const added = placesAs('in', 'amiss', 'placed', ...also).filter((at) => !isIn(at))
  const only = onlyOf(namesAs('only'), joined)
  const places = only.length > 1 ? only : withChanged(joined, out, added)
  // "Take the parrot out of that video", where it is in there no longer, or "put it in there", where it is
  const isOfWhole = clauses.some(
    (each, at) =>
      each.isOfWhole && (each.role === 'out' || (each.role === 'in' && found[at]!.length > 0)),
  )
  if (places.length === joined.length && places.every(isIn)) return isOfWhole ? joined : undefined
  return places
}
