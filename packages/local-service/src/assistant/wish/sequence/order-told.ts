import { inDigits, numbersIn } from '../../../requests/index.ts'
import { clausesSaid, type Words } from '../clips-together/clauses-said.ts'
import { namesSaidIn } from '../clips-together/names-said.ts'
import type { NamedClips } from '../named-clips/clip-names.ts'
import { namesNone, placesCounted, placesNamed } from '../named-clips/named-clips.ts'
import { inPlacesWanted } from '../named-clips/places-wanted.ts'
import { tellingIn } from '../named-clips/telling-words.ts'

/** What a clip shows, by all that people call it by */
export type Ordered = {
  names: NamedClips
  /** The places of all, as they stand */
  usual: number[]
  /** All that a text names of them, where that is known */
  told?: Told[]
}

/** "In the order 3 1 4 2": nothing else is said there. */
const ONLY_NUMBERS =
  /^\W*(?:(?:\d+|make|put|want|i|like|in|the|this|that|order|them|it|as|to|please|pls|clips?|numbers?|and|then)\b\W*)+$/i

/** Some words that name one of them */
export type Told = { at: number; start: number; end: number }

/** What a text names of all that a clip shows, each by itself, in the order in which it does */
function toldIn(text: string, shown: number[], { names, told }: Ordered): Told[] {
  if (told) return told
  const placesOf = (words: string): number[] => {
    if (namesNone(words)) return []
    const counted = tellingIn(words).length === 0 ? placesCounted(words, shown.length) : []
    return counted.length > 0 ? counted.map((at) => shown[at]!) : placesNamed(words, names)
  }
  /** "In the order roof, goat, ring", without commas */
  const apartIn = ({ text: words, start }: Words): Words[] => {
    const each = [...words.matchAll(/\S+/g)].map(({ 0: word, index }) => {
      return { text: word, start: start + index }
    })
    const own = each.filter((word) => placesOf(word.text).length === 1)
    const isList = own.length > 2 && own.length >= each.length - 1
    return isList ? own : [{ text: words, start }]
  }
  return clausesSaid(text)
    .filter(({ role }) => role !== 'out' && role !== 'not')
    .flatMap((clause) => namesSaidIn(clause, names))
    .flatMap(apartIn)
    .flatMap(({ text: words, start }) => {
      const places = placesOf(words)
      const isShown = places.every((at) => shown.includes(at))
      return isShown ? places.map((at) => ({ at, start, end: start + words.length })) : []
    })
}

const SWAPPING =
  /\b(?:swap|switch|exchange|flip|reverse|turn)\w*\b[^.!?;:]*|\bother way (?:a?round)\b/gi

/** What swaps, and names none of them */
const SWAPPED =
  /\b(?:swap|switch|exchange|replace|flip|revers|turn)\w*|\bwith\b|\b(?:the )?other way (?:a?round)\b/gi

/** With the places exchanged of two that a text swaps, or the whole order turned where it names none, and what it says beside that */
export function withSwapsTold(text: string, pieces: Ordered): { places: number[]; left: string } {
  let places = pieces.usual
  const left = text.replaceAll(SWAPPING, (words, from: number) => {
    const plain = words.replace(SWAPPED, (each) =>
      each === 'with' ? 'and ' : ' '.repeat(each.length),
    )
    const isWithin = ({ start }: Told): boolean => start >= from && start < from + words.length
    const told = pieces.told?.filter(isWithin)
    const [one, other, ...others] = toldIn(plain, places, { ...pieces, told })
    if (one && !other) return words
    if (others.length > 0) return words
    places =
      one && other
        ? places.map((at) => (at === one.at ? other.at : at === other.at ? one.at : at))
        : places.toReversed()
    return ' '.repeat(words.length)
  })
  return { places, left }
}

const STORY = '(?:stor(?:y|ies)|tips?|bits?|parts?|scenes?|ones?|clips?)'
const FILLING = String.raw`(?:(?:${STORY}|is|goes|comes?|should|must|can|to|be|go|as well|too|right|very|at|in|the|put)[ ,]+)*`
const FIRST_BEHIND = new RegExp(
  String.raw`^[^\p{L}\d.,;:!?]*(?:(?:in|into|to)\b *)?(?:, *(?=right|at|to))?${FILLING}(?:first|start|beginning|front|top|opens?|begins?)\b`,
  'iu',
)
const LAST_BEHIND = /^[^.;:!?]*?\b(?:last|(?:ends?|close)(?! (?:with|on)\b)|bottom)\b/i
const FIRST_BEFORE =
  /(?:\b(?:start|begin|open)\w*\s+(?:it )?(?:off )?(?:with|on)|(?:^|[.,;:!?]|\b(?:and|show|put|but|there))\W*first(?:ly)?)\W+(?:(?:the|my|comes?|show|with)\W+)*$/i
const LAST_BEFORE =
  /(?:\b(?:end|finish|clos)\w*\s+(?:it )?(?:off )?(?:with|on)|\b(?:finally|lastly|last|at the end))\W+(?:(?:the|my|comes?)\W+)*$/i
const NEXT = new RegExp(
  String.raw`^\W*(?:(?:${STORY}|and|then|n|plus|next|followed by|before|the|my|(?:(?:could|can|should|must|might) )?(?:comes?|go|stand)|in front of|directly|right|please|(?:in)?to|in)\b\W*)*$`,
  'i',
)
/** "The goose between the teacher and the husband" comes after the teacher, too. */
const AFTER = /\b(?:after|behind|between)\b(?! (?:that|all))/i

type Placed = Told & { isFirst: boolean; isLast: boolean; isNext: boolean; isAfter: boolean }

/** Some that are to follow one another, where the last one named stands */
type Row = { all: Placed[]; anchor: number }

/** Where a text wants each of those that it names, by what stands around them */
function placedIn(text: string, told: Told[]): Placed[] {
  let from = 0
  return told.map((each, at) => {
    const before = text.slice(from, each.start)
    const behind = text.slice(each.end, told[at + 1]?.start)
    const [first] = FIRST_BEHIND.exec(behind) ?? []
    const [last] = first ? [] : (LAST_BEHIND.exec(behind) ?? [])
    from = each.end + (first ?? last ?? '').length
    const isFirst = first !== undefined || (!last && FIRST_BEFORE.test(before))
    const isLast = last !== undefined || (!isFirst && LAST_BEFORE.test(before))
    const isAfter = at > 0 && AFTER.test(before)
    return { ...each, isFirst, isLast, isNext: at > 0 && NEXT.test(before), isAfter }
  })
}

/** Those that a text brings to the front, or to the end, or next to each other */
export const placesTold = (text: string, pieces: Ordered): number[] =>
  placedIn(text, toldIn(text, pieces.usual, pieces)).flatMap((each) =>
    each.isFirst || each.isLast || each.isAfter || each.isNext ? each.at : [],
  )

/** Clips in the order that a text tells: first ones, last ones, and those that are to follow one another; nothing where it tells none */
function inOrderTold(text: string, shown: number[], pieces: Ordered): number[] | undefined {
  const placed = placedIn(text, toldIn(text, shown, pieces))
  const rows = placed.reduce<Row[]>((all, each) => {
    const row = all.at(-1)
    const isOwn = !row || each.isFirst || each.isLast || row.all.some(({ isLast }) => isLast)
    if (isOwn || !(each.isNext || each.isAfter)) return [...all, { all: [each], anchor: each.at }]
    // "The hen after the postman", who stays where he is
    const next = each.isAfter ? [each, ...row.all] : [...row.all, each]
    return [...all.slice(0, -1), { all: next, anchor: each.at }]
  }, [])
  const isAtEdge = ({ all }: Row): boolean => all[0]!.isFirst || all.some(({ isLast }) => isLast)
  if (!rows.some((row) => row.all.length > 1 || isAtEdge(row))) return undefined
  const placesOf = (own: Row[]): number[] => [
    ...new Set(own.flatMap(({ all }) => all.map(({ at }) => at))),
  ]
  const first = placesOf(rows.filter(({ all }) => all[0]!.isFirst))
  const last = placesOf(rows.filter(({ all }) => all.some(({ isLast }) => isLast))).filter(
    (at) => !first.includes(at),
  )
  const middle = rows
    .filter((row) => row.all.length > 1 && !isAtEdge(row))
    .reduce((all, row) => {
      const own = placesOf([row])
      const left = all.filter((at) => at === row.anchor || !own.includes(at))
      return left.flatMap((at) => (at === row.anchor ? own : [at]))
    }, shown)
  const isPlaced = (at: number): boolean => first.includes(at) || last.includes(at)
  return [...first, ...middle.filter((at) => !isPlaced(at)), ...last]
}

/** The places of all that a text only counts in another order, "4, 2, 1, 3" */
function orderCounted(text: string, { length }: unknown[]): number[] | undefined {
  const said = inDigits(text)
  const places = numbersIn(said).map((number) => number - 1)
  const isOfAll =
    length > 2 &&
    places.length === length &&
    new Set(places).size === length &&
    Math.max(...places) < length
  return isOfAll && ONLY_NUMBERS.test(said) ? places : undefined
}

/** Only some of these clips, by all that people call them by */
function namesAmong(names: NamedClips, places: number[]): NamedClips {
  const { titles, topics, said } = names
  // Whatever only comes close to a name is told by another clip, or by none.
  if (places.length === titles.length) return { ...names, meant: undefined }
  return {
    titles: places.map((at) => titles[at]!),
    ...(topics && { topics: places.map((at) => topics[at] ?? '') }),
    ...(said && { said: () => places.map((at) => said()[at]!) }),
  }
}

/** All that a clip shows, in the order in which a text wants them; nothing where it tells none */
export function orderTold(text: string, ordered: Ordered): number[] | undefined {
  const { names, usual, told } = ordered
  const order = told
    ? undefined
    : (orderCounted(text, usual) ?? inPlacesWanted(text, namesAmong(names, usual))?.order)
  if (order) return order.map((at) => usual[at]!)
  const { places, left } = withSwapsTold(text, ordered)
  return inOrderTold(left, places, ordered) ?? (left === text ? undefined : places)
}
