import type { Aspect } from '@kavrix/service-records'

import { wordsWithTagsIn } from '../../../english/grammar.ts'
import { tellingStemsIn, wordsIn } from '../../../english/words.ts'
import { filmWordsIn } from '../../../film-names/film-words.ts'
import {
  countNamed,
  inDigits,
  isMood,
  numbersIn,
  ORDINALS,
  shapeIn,
  shapeOfUse,
} from '../../../requests/index.ts'
import type { Facts, Results } from '../wish.ts'
import { lastingAs, LASTING } from './lasting-as.ts'

/** Clips in their order, by all that people call them by */
export type NamedClips = {
  titles: string[]
  /** What each was asked for */
  topics?: string[]
  shapes?: Aspect[]
  lengthsMs?: number[]
  scores?: number[]
  /** The films that each shows, by their words */
  films?: string[][]
  /** The film whose name holds all these stems, by its word, where there are several and no other one is called so */
  filmCalled?: (stems: string[]) => string | undefined
  said?: () => string[]
  /** How much each has to do with a name, also if nobody says it; nothing where that isn't known */
  meant?: (name: string) => number[]
  /** The places of those that came last, where others were there before. */
  newest?: number[]
  /** The places of those that "the new ones" are, also where they took the place of others */
  added?: number[]
  /** Of those that are called alike, the last one is meant. */
  areVersions?: boolean
  /** The places of those that the last message was about; none where nobody could tell which it meant */
  spokenOf?: number[]
  /** The places of those that an open plan changes or adds */
  touched?: number[]
}

/** What says of any clip which one it is among others, and of none what it is about. */
const PLACING = new Set(
  tellingStemsIn(
    `first second third fourth fifth last middle final top bottom new old original early latest recent previous
    before start begin end one two three four five clip number nr video version story moment part set good bad
    best strong strongest weak weakest worst boring dull long longer longest short shorter shortest tall wide square upright vertical horizontal landscape portrait nice like prefer want need get give bring put take go make no not yes
    please about sorry actually wait really thing time delete remove rid back restore return undo other rest remain`,
  ),
)

/** The words that tell what somebody speaks of, without the places of clips. */
export const tellingIn = (words: string): string[] =>
  tellingStemsIn(words).filter((stem) => !PLACING.has(stem) && !/\d/.test(stem))

const NEW = /\b(?:newest|latest|most recent|new)\b ?/i
const OLD = /\b(?:old|older|earlier|previous)\b ?/i
/** "The last one makes no sense. Bin that one" */
const THAT = /^(?:it|them|(?:that|this|these|those)(?: ones?| clips?| two| three)?)$/i
const OF_THOSE = /(?<!\b(?:both|all(?: \w+)?)) (?:of|from) (?:these|those|them|that|it)$/i
const ALL = /\b(?:all|both|every|each|them|these|those|they)\b/i
/** "All three of them", "both": what says how many are meant, and nothing else of them */
const ONLY_COUNT =
  /^\W*(?:(?:all|both|every\w*|each|of|the|my|our|your|them|these|those|they|it|that|this|ones?|clips?|videos?|two|three|four|five|six|seven|eight|nine|ten|\d+)\b\W*)+$/i
const BOTH = /\bboth\b/i
const VERSIONS = /\bversions?\b/i
const REST = /\b(?:others?|rest|remaining)\b/i
const OTHER_ONE = /\bother(?: new| old)?(?: one| clip)?$/i
const BUT = /\b(?:all|every\w*) (?:but|except(?: for)?|apart from)\b/i
const AND = /\s*(?:[&+;]|\band\b)\s*/i
const COMMA = /\s*,\s*/
/** "The last one", "the middle three" */
const EDGE = /\b(first|middle|last|final|top|bottom)\b(?: (\p{L}+|\d+))?/iu
/** "The two in the middle" */
const AT_EDGE =
  /\b(\p{L}+|\d+) (?:in|at|on) the (?:very )?(middle|end|start|beginning|top|bottom)\b/iu
const EDGES: Record<string, string> = { end: 'last', start: 'first', beginning: 'first' }
const ORDINAL = new RegExp(String.raw`\b(?:${ORDINALS.join('|')})\b`, 'gi')
const THROUGH = /\b(\d+) ?(?:-|–|to|through) ?(\d+)\b/i
/** "The second one", but not "clip one" and "one and three" */
const STANDING_FOR_CLIP = /(?<=\b(?!clip|number|no|nr|and|to)[\p{L}\d]+ )ones?\b/giu
/** "The two with the dog", "the weakest two" */
const COUNTED = /\bthe (?:\p{L}+est )?\d+\b/gu
/** "Clip 2, the wide one", but not "the second wide one" and "joke 2": those are counted among some. */
const OF_ALL = /(?:^|[,–-]|\b(?:clips?|number|nr|no|to)\b)\W*\d/i

const inOrder = (places: number[]): number[] =>
  [...new Set(places)].toSorted((one, other) => one - other)

/** "Get rid of one" may mean any. */
export const isAnyone = (words: string): boolean =>
  /^one(?: of (?:them|these|those))?$/i.test(words)

/** "The new ones" and "the life stories", but not "the newest" */
export const isOfSeveral = (words: string): boolean =>
  /\b(?:ones|clips|versions|both|(?:square|upright|vertical|horizontal|portrait|landscape)s)\b/i.test(
    words,
  ) ||
  (countNamed(words) ?? 1) > 1 ||
  (wordsWithTagsIn(words).at(-1)?.is('Plural') ?? false)

/** "The funniest" */
const isOfMost = (words: string): boolean =>
  wordsWithTagsIn(words).some(({ is }) => is('Superlative'))

/** What sets some clips apart from the others: that they are new, their shape, or the film that they show. */
function groupNamed(words: string, clips: NamedClips): number[] {
  const { titles, shapes = [], films = [], newest = [], added = [], spokenOf = [] } = clips
  const all = [...titles.keys()]
  const shape = shapeIn(words) ?? shapeOfUse(words)
  const named = filmWordsIn(words)
  const those = OF_THOSE.test(words) ? (spokenOf.length > 1 ? spokenOf : newest) : []
  // "The tall versions of those": they may be there in another shape.
  const isVersion = (at: number): boolean => those.some((each) => titles[each] === titles[at])
  const groups = [
    VERSIONS.test(words) || those.every((at) => shape && shapes[at] !== shape)
      ? all.filter(isVersion)
      : those,
    NEW.test(words) ? (added.length > 0 ? added : all.slice(-1)) : [],
    OLD.test(words) && added.length > 0 ? all.filter((at) => !added.includes(at)) : [],
    all.filter((at) => shape && shapes[at] === shape),
    all.filter((at) => films[at]?.some((film) => named.includes(film))),
  ].filter(({ length }) => length > 0)
  const group = all.filter((at) => groups.every((each) => each.includes(at)))
  return group.length < all.length ? group : []
}

type Order = (clips: NamedClips) => number[] | undefined

const RANKS: [RegExp, Order][] = [
  [/\blong(?:er|est)?\b/i, ({ lengthsMs }) => lengthsMs],
  [/\bshort(?:er|est)?\b/i, ({ lengthsMs }) => lengthsMs?.map((each) => -each)],
  [/\b(?:best|better|strongest)\b|\btop (?=\d)/i, ({ scores }) => scores],
  [/\b(?:worst|weakest|boring|dull)\b/i, ({ scores }) => scores?.map((each) => -each)],
]

/** "The long ones" are several, but at most half, and far from the next one. */
function countApart(values: number[]): number {
  const gaps = values
    .slice(2, Math.floor(values.length / 2) + 1)
    .map((next, at) => values[at + 1]! - next)
  return gaps.length > 0 ? 2 + gaps.indexOf(Math.max(...gaps)) : 1
}

const NOTICEABLE = 0.1

/** "The longest", "the best 3": none where several are alike. */
function rankedIn(words: string, among: number[], clips: NamedClips): number[] {
  const [, orderOf] = RANKS.find(([name]) => name.test(words)) ?? []
  const values = orderOf?.(clips)
  if (values?.length !== clips.titles.length) return []
  const order = among.toSorted((one, other) => values[other]! - values[one]!)
  const apart = isOfSeveral(words) ? countApart(order.map((at) => values[at]!)) : 1
  const count = countNamed(words) ?? apart
  // "The short one" is clearly shorter, and "the shortest" may be so by a little.
  const [last, next] = [values[order[count - 1]!]!, values[order[count]!] ?? 0]
  const least = /\b(?:long|short)(?:er)?\b/i.test(words) ? NOTICEABLE * Math.abs(last) : 0
  const isClear = last !== next && Math.abs(last - next) >= least
  return isClear ? inOrder(order.slice(0, count)) : []
}

/** "The second", "the last two" and "1 to 3" */
function placedIn(name: string, among: number[]): number[] {
  const words = name.replace(AT_EDGE, (all, count: string, edge: string) =>
    numbersIn(count).length > 0 ? `${EDGES[edge.toLowerCase()] ?? edge} ${count}` : all,
  )
  const [, edge, amount = ''] = EDGE.exec(words) ?? []
  if (edge) {
    const several = Math.min(among.length, numbersIn(amount)[0] ?? 1)
    const left = among.length - several
    const start = /first|top/i.test(edge) ? 0 : /middle/i.test(edge) ? Math.floor(left / 2) : left
    return among.slice(start, start + several)
  }
  const text = inDigits(words.replace(STANDING_FOR_CLIP, ''))
    .replaceAll(COUNTED, '')
    .replaceAll(ORDINAL, (word) => String(ORDINALS.indexOf(word.toLowerCase()) + 1))
  const [, from, to] = THROUGH.exec(text) ?? []
  if (from) return among.slice(Number(from) - 1, Number(to))
  return numbersIn(text).flatMap((number) => among[number - 1] ?? [])
}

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
function likeliest(words: string, among: number[], { meant }: NamedClips): number[] {
  const name = wordsIn(words).filter((word) => tellingIn(word).length > 0)
  const likenesses = (name.length > 0 && meant?.(name.join(' '))) || []
  const likely = among.filter((at) => (likenesses[at] ?? 0) >= LIKELY)
  if (isOfSeveral(words)) {
    const near = havingMost(likenesses, likely, SHARE_OF_SEVERAL)
    return inOrder(near.slice(0, countNamed(words) ?? Infinity))
  }
  const near = havingMost(likenesses, likely, NEARLY)
  return near.length === 1 || isOfMost(words) ? near.slice(0, 1) : []
}

/** "The one with the dog": by what clips were asked for and are called, by what is said in them, or by what that means */
function aboutIn(words: string, among: number[], clips: NamedClips): number[] {
  const told = toldOf(words, clips)
  const count = BOTH.test(words) ? 2 : (countNamed(words) ?? 1)
  // "The two with the brothers" are two, however much more one of them tells of these.
  const counted = count > 1 ? havingMost(told, among, 0).slice(0, count) : []
  if (count > 1 && counted.length === count) return inOrder(counted)
  const own = havingMost(told, among, isOfSeveral(words) ? SHARE_OF_SEVERAL : 1)
  return own.length > 0 ? inOrder(own) : likeliest(words, among, clips)
}

/** All that say something of it at all: "the second Teddy one" */
const tellingAny = (words: string, among: number[], clips: NamedClips): number[] =>
  inOrder(havingMost(toldOf(words, clips), among, 0))

/** "The others" are all beside those that somebody has named, but "the other one" may be that of the same topic, or of the new ones. */
function othersNamed(words: string, clips: NamedClips, kept: number[]): number[] {
  const { titles, topics = [], newest = [], added = [], spokenOf = [] } = clips
  const named = [kept, spokenOf, newest].find(({ length }) => length > 0) ?? []
  const places = [...titles.keys()]
  const alike = places.filter(
    (at) => topics[at] && kept.some((each) => topics[each] === topics[at]),
  )
  // "The other Teddy one"
  const about =
    tellingIn(words.replace(REST, ' ')).length > 0 ? tellingAny(words, places, clips) : []
  const [all = [], ...groups] = [about.length > 0 ? about : places, alike, added, newest].map(
    (group) => group.filter((at) => !named.includes(at)),
  )
  const count = countNamed(words) ?? (OTHER_ONE.test(words) || about.length > 0 ? 1 : all.length)
  return [all, ...groups].find(({ length }) => length === count) ?? []
}

/** "Both", "all three of them": nobody means all by a number that is another one. */
function countedAlike(words: string, { titles, newest, added, spokenOf }: NamedClips): number[] {
  const all = [...titles.keys()]
  const count = countNamed(words)
  if (count === undefined) return ALL.test(words) ? all : []
  return [spokenOf, all, newest, added].find((each) => each?.length === count) ?? []
}

/** Of those that fit, the only one, or else the one that was spoken of or came last; nobody can tell more. */
function oneOf(fitting: number[], clips: NamedClips): number[] {
  const { titles, spokenOf = [], newest = [], areVersions } = clips
  const isOfOne = fitting.every((at) => titles[at] === titles[fitting[0]!])
  if (areVersions && isOfOne) return fitting.slice(-1)
  const nearer = [spokenOf, newest].map((near) => fitting.filter((at) => near.includes(at)))
  return [fitting, ...nearer].find(({ length }) => length === 1) ?? []
}

/** "Both of them, the tall one and the wide one": what only counts them names none of its own. */
export const namesNone = (words: string): boolean =>
  ONLY_COUNT.test(words) && !OF_ALL.test(inDigits(words))

/** The places of the clips that several names mean together; none where one of them may be any. */
export function placesOfAll(names: string[], clips: NamedClips, kept: number[] = []): number[] {
  const telling = names.filter((words) => !namesNone(words))
  const places = (telling.length > 0 ? telling : names).map((each) =>
    placesNamed(each, clips, kept),
  )
  return places.some(({ length }) => length === 0) ? [] : [...new Set(places.flat())]
}

/** "The hiking one", where a single clip is from that film */
function onlyOneOfFilm(words: string, { titles, films = [], filmCalled }: NamedClips): number[] {
  const stems = tellingIn(words)
  const film = stems.length > 0 ? filmCalled?.(stems) : undefined
  const places = [...titles.keys()].filter((at) => film && films[at]?.includes(film))
  return places.length === 1 ? places : []
}

/**
 * The places of the clips that some words mean which are known to mean some: by what sets them apart, by
 * their places, or by what they are about. None where nobody can tell; `kept` are those that the same
 * message leaves as they are.
 */
export function placesNamed(words: string, clips: NamedClips, kept: number[] = []): number[] {
  const { titles, spokenOf = [] } = clips
  const all = [...titles.keys()]
  if (isAnyone(words)) return []
  const count = countNamed(words) ?? spokenOf.length
  if (THAT.test(words) && spokenOf.length > 0 && spokenOf.length === count) return spokenOf
  const but = BUT.exec(words)
  if (but) {
    const out = placesNamed(words.slice(but.index + but[0].length), clips)
    return all.filter((at) => !out.includes(at))
  }
  const [length = ''] = LASTING.exec(inDigits(words)) ?? []
  if (length) {
    const left = inDigits(words).replace(length, ' ')
    const about = tellingIn(left).length > 0 ? tellingAny(left, all, clips) : []
    const lasting = lastingAs(length, about.length > 0 ? about : all, clips.lengthsMs)
    return isOfSeveral(words) ? lasting : oneOf(lasting, clips)
  }
  if (REST.test(words)) return othersNamed(words, clips, kept)
  if (namesNone(words)) return countedAlike(words, clips)
  const film = isOfSeveral(words) && clips.filmCalled?.(tellingIn(words))
  if (film) {
    const own = groupNamed(words, clips)
    return all.filter(
      (at) => clips.films?.[at]?.includes(film) && (own.length === 0 || own.includes(at)),
    )
  }
  const isOfPlaces = OF_ALL.test(inDigits(words))
  const parts = /\bof\b/i.test(words) ? [words] : words.split(AND).filter(Boolean)
  const pieces = parts.length > 1 || isOfPlaces ? parts : words.split(COMMA).filter(Boolean)
  if (pieces.length > 1) {
    const places = pieces.map((piece) => placesNamed(piece, clips, kept))
    // Of "the moose and the storm", nobody means one alone.
    const isUnknown = pieces.some(
      (piece, at) => places[at]!.length === 0 && tellingIn(piece).length > 0,
    )
    return isUnknown ? [] : inOrder(places.flat())
  }
  if (isOfPlaces) return placedIn(words, all)
  const group = groupNamed(words, clips)
  // "Keep the first three, and the funniest of the others"
  const among = (group.length > 0 ? group : all).filter(
    (at) => !(isOfMost(words) && kept.includes(at)),
  )
  // "The hiking one", of which nobody speaks
  const ofFilm = tellingAny(words, all, clips).length === 0 ? onlyOneOfFilm(words, clips) : []
  if (ofFilm.length > 0) return ofFilm
  const left = [OF_THOSE, NEW, OLD].reduce((text, each) => text.replace(each, ''), words).trim()
  const about = aboutIn(left, among, clips)
  const any = about.length > 0 ? tellingAny(left, among, clips) : []
  const chosen = [about, any, among]
    .flatMap((each) => [rankedIn(left, each, clips), placedIn(left, each)])
    .find(({ length }) => length > 0)
  if (chosen) return chosen
  if (about.length > 0) {
    if (isOfSeveral(words)) return about
    const isOfOne = about.every((at) => titles[at] === titles[about[0]!])
    return isOfOne ? oneOf(about, clips) : likeliest(left, about, clips)
  }
  if (group.length === 0) return []
  if (isOfSeveral(words)) return group
  // Of those that were made together, the last one was added last.
  return NEW.test(words) ? group.slice(-1) : oneOf(group, clips)
}

/** Finished clips with all that is known of them */
export const withNames = (results: Results, facts: Facts): Results & NamedClips => ({
  ...results,
  films: results.projectIds.map(facts.filmsIn),
  filmCalled: facts.filmCalled,
  said: () => results.projectIds.map(facts.saidIn),
  meant: (name) => facts.meantIn(name, results.projectIds),
})

/** Those that are surely about what some words name, which may mean something else */
export const placesAbout = (words: string, clips: NamedClips): number[] =>
  aboutIn(words, [...clips.titles.keys()], { ...clips, meant: undefined })

/** All in which somebody says anything of what some words name */
export const placesTelling = (words: string, clips: NamedClips): number[] =>
  tellingAny(words, [...clips.titles.keys()], clips)

/** "The one with the dog", "the 7 second one", but not "the other one" and "clip 2" */
export const tellsApart = (words: string): boolean =>
  tellingIn(words).length > 0 || shapeIn(words) !== undefined || LASTING.test(inDigits(words))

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

const unnamed = (count: number): NamedClips => ({ titles: Array<string>(count).fill('') })

/** Those that some words mean by their places alone */
export const placesCounted = (words: string, count: number): number[] =>
  placesNamed(words, unnamed(count))

/** "The second one", but not "the one with the dog" */
export const namesPlace = (words: string): boolean => placesCounted(words, 30).length > 0

/** "Clip 9" of five */
export const isNowhere = (words: string, titles: string[]): boolean =>
  namesPlace(words) && placesCounted(words, titles.length).length === 0
