import { wordsWithTagsIn } from '../../../english/grammar.ts'
import { tellingStemsIn, wordsIn } from '../../../english/words.ts'
import { countNamed, isMood, SHAPE } from '../../../requests/index.ts'
import type { NamedClips } from './clip-names.ts'
import { tellingIn } from './telling-words.ts'

const BOTH = /\bboth\b/i

export const inOrder = (places: number[]): number[] =>
  [...new Set(places)].toSorted((one, other) => one - other)

const SEVERAL = new RegExp(
  String.raw`\b(?:ones|clips|versions|both|singles|originals|individuals|${SHAPE}s)\b`,
  'i',
)
/** "The new ones", "both dogs" */
const countsSeveral = (words: string): boolean =>
  SEVERAL.test(words) || (countNamed(words) ?? 1) > 1

/** "The new ones" and "the life stories", but not "the newest" */
export const isOfSeveral = (words: string): boolean =>
  countsSeveral(words) || (wordsWithTagsIn(words).at(-1)?.is('Plural') ?? false)

/** "The funniest", "the most touching one" */
export const isOfMost = (words: string): boolean =>
  /\bmost (?!of\b)\p{L}/iu.test(words) || wordsWithTagsIn(words).some(({ is }) => is('Superlative'))

/** What a clip was asked for or is called by tells more of it than what is said there. */
const WORTH_OF_NAME = 2

/** How much each clip tells of some words: one that few clips say tells the most. */
function toldOf(words: string, { titles, topics = [], said }: NamedClips): number[] {
  const stems = tellingIn(words)
  // Who says "seriously" isn't serious.
  const heard = said && stems.length > 0 && !isMood(words) ? said().map(tellingStemsIn) : []
  return titles.map((title, at) => {
    const names = [title, topics[at] ?? ''].map(tellingStemsIn)
    return stems.reduce((sum, stem) => {
      const isIn = (told?: string[]): boolean => told?.includes(stem) ?? false
      const worth = WORTH_OF_NAME * names.filter(isIn).length + Number(isIn(heard[at]))
      return sum + worth / Math.max(1, heard.filter(isIn).length)
    }, 0)
  })
}

/** Those that have most of something, and any that have at least such a share of that; the first has the most. */
function havingMost(values: number[], among: number[], share: number): number[] {
  const order = among
    .filter((at) => (values[at] ?? 0) > 0)
    .toSorted((one, other) => values[other]! - values[one]!)
  return order.filter((at) => values[at]! >= share * values[order[0]!]!)
}

/** Of several, each has this share of what the likeliest has to do with a name. */
const SHARE_OF_SEVERAL = 0.6
/** So near to the likeliest, another clip may be the one. */
const NEARLY = 0.85
/** From here on a clip has to do with a name. */
const LIKELY = 1

/** The likeliest by what a name means, where there is no doubt about it */
export function likeliest(words: string, among: number[], { meant }: NamedClips): number[] {
  const name = wordsIn(words).filter((word) => tellingIn(word).length > 0)
  const likenesses = (name.length > 0 && meant?.(name.join(' '))) || []
  const likely = among.filter((at) => (likenesses[at] ?? 0) >= LIKELY)
  // "The three tips clips" are three, however much more one of them has to do with that.
  const count = countNamed(words) ?? 1
  const counted = count > 1 ? havingMost(likenesses, likely, 0).slice(0, count) : []
  if (counted.length === count) return inOrder(counted)
  const near = havingMost(likenesses, likely, NEARLY)
  // "The prices" are what a single clip is about.
  const isOfOne = near.length === 1 && !countsSeveral(words)
  if (isOfSeveral(words) && !isOfOne) {
    const several = havingMost(likenesses, likely, SHARE_OF_SEVERAL)
    return inOrder(several.slice(0, countNamed(words) ?? Infinity))
  }
  return near.length === 1 || isOfMost(words) ? near.slice(0, 1) : []
}

/** All clips of the film that some are from, if it is a single one: "the two from the engineer", of whom only one speaks */
function allOfFilmOf(some: number[], among: number[], { films = [] }: NamedClips): number[] {
  const [film, other] = new Set(some.flatMap((at) => films[at] ?? []))
  return film && !other ? among.filter((at) => films[at]?.includes(film)) : []
}

/** "The one with the dog": by what clips were asked for and are called, by what is said in them, or by what that means */
export function aboutIn(words: string, among: number[], clips: NamedClips): number[] {
  const told = toldOf(words, clips)
  const count = BOTH.test(words) ? 2 : (countNamed(words) ?? 1)
  // "The two with the brothers" are two, however much more one of them tells of these.
  const counted = count > 1 ? havingMost(told, among, 0).slice(0, count) : []
  if (count > 1 && counted.length === count) return inOrder(counted)
  const ofFilm = count > 1 ? allOfFilmOf(counted, among, clips) : []
  if (ofFilm.length === count) return ofFilm
  const own = havingMost(told, among, isOfSeveral(words) ? SHARE_OF_SEVERAL : 1)
  return own.length > 0 ? inOrder(own) : likeliest(words, among, clips)
}

/** All that say something of it at all: "the second Teddy one" */
export const tellingAny = (words: string, among: number[], clips: NamedClips): number[] =>
  inOrder(havingMost(toldOf(words, clips), among, 0))

/** Those that are surely about what some words name, which may mean something else */
export const placesAbout = (words: string, clips: NamedClips): number[] =>
  aboutIn(words, [...clips.titles.keys()], { ...clips, meant: undefined })

/** All in which somebody says anything of what some words name */
export const placesTelling = (words: string, clips: NamedClips): number[] =>
  tellingAny(words, [...clips.titles.keys()], clips)

/** Those whose name, or what they were asked for, holds all that some words say */
export function placesCalled(words: string, { titles, topics = [] }: NamedClips): number[] {
  const stems = tellingIn(words)
  const isCalled = (title: string, at: number): boolean => {
    const told = tellingStemsIn(`${title} ${topics[at] ?? ''}`)
    return stems.length > 0 && stems.every((stem) => told.includes(stem))
  }
  return titles.flatMap((title, at) => (isCalled(title, at) ? at : []))
}

/** The clips that a text names one after the other, each by a word that no other one is called by */
export function placesInTurn(text: string, { titles, topics = [] }: NamedClips): number[] {
  const names = titles.map((title, at) => tellingIn(topics[at] || title))
  const places = tellingIn(text).map((stem) => {
    const called = [...names.keys()].filter((at) => names[at]!.includes(stem))
    return called.length === 1 ? called : []
  })
  return [...new Set(places.flat())]
}
