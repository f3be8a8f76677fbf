import { EXCEPTING, type MarkedPassage, type Reading } from '../../../requests/index.ts'
import { isKept } from '../clips-spoken-of/clips-spoken-of.ts'
import { POINTING } from '../clips-spoken-of/mentioned-clips.ts'
import type { NamedClips } from '../named-clips/clip-names.ts'
import { placesMentioned } from '../named-clips/clips-mentioned.ts'
import { namesNone, placesNamed } from '../named-clips/named-clips.ts'
import type { Joinable } from './joinable-clips.ts'
import { type Name, namesInOrder, numbersInOrder } from './order-said.ts'
import { tellsPlace } from './place-told.ts'

/** "The storm and then the dog": one after the other */
const NEXT = /\s*(?:[,;&+]|\b(?:and|then|plus)\b)\s*/i
const NUMBER = String.raw`(?:two|three|four|five|six|seven|eight|nine|ten|\d+)`
/** "Those two", "all three", "both" */
const COUNTED = new RegExp(
  String.raw`\bboth\b|\b(?:all|the|these|those|my|our) (?:of (?:the|these|those) )?${NUMBER}\b`,
  'i',
)
const ALL = /\b(?:all|every\w*|them|they|these|those|both|clips)\b/i
/** "Out of all of them": whatever else is named only tells how these come */
const EACH_OF_ALL = new RegExp(
  String.raw`\b(?:all (?:of )?(?:them|these|those|it|the (?:clips|videos|ones)|together|${NUMBER})|(?:them|these|those) all|everything|every (?:clip|one|video))\b`,
  'i',
)
/** "Swap the first and last", "in reverse order" */
const SWAPPING = /\b(?:swap|switch|exchange|flip)\w*\b[^.!?;,]*$/i
const REVERSED = /\b(?:revers\w+|backwards?|(?:the )?other way (?:a?round))\b/i
export const isReversed = (text: string): boolean => REVERSED.test(text)
/** It tells in which order clips are to come, and not which of them. */
const ORDERING =
  /\b(?:first|last|then|start\w*|begin\w*|open\w*|end(?:s|ing)?|finish\w*|before|after)\b/i
/** "And the third one, too" */
const ADDING = /\b(?:and|also|too|as well|add)\b/i
const OUT = new RegExp(String.raw`\b(?:without|not|leav\w+ out|skip\w*|${EXCEPTING})\W+$`, 'i')
const OUT_BEHIND = /^ (?:out|away)\b/i
const AT_END = /^[^,.;:!?]*\b(?:last|end|bottom)\b/i
const ENDING = /\b(?:end|finish|clos)\w* (?:it )?(?:with|on)(?: the| my)?\W+$/i
const AT_START =
  /^[^\p{L}\d.,;:!?]*(?:(?:is|goes|comes|should|to|be|come|go|as well|too|right|very|at|in|the)[ ,]+)*(?:first|start|beginning|front|top)\b/iu
const STARTING = /\b(?:start|begin|open)\w* (?:it )?(?:with|on)(?: the| my)?\W+$/i
/** "Put the ring one onto the end of the roof one" */
const BEHIND =
  /^\W*to\W*$|\b(?:to|at) the (?:very )?(?:end|back) of\b|\b(?:onto|behind|after)\b(?! the (?:start|beginning|front))/i

const unique = (places: number[]): number[] => [...new Set(places)]

/** The clips that some words name, in the order in which they do */
function placesInTurn(words: string, clips: NamedClips): number[] {
  const places = words
    .split(NEXT)
    .filter(Boolean)
    .map((name) => placesNamed(name, clips))
  const isOfEach = places.length > 1 && places.every(({ length }) => length > 0)
  return isOfEach ? unique(places.flat()) : placesNamed(words, clips)
}

/** Whether a text names a clip only to tell where it comes, "ring last" */
function isPlaced({ start, text: { length } }: Name, text: string): boolean {
  const [before = ''] = /[^.,;:!?]*$/.exec(text.slice(0, start)) ?? []
  const [behind = ''] = /^[^.,;:!?]*/.exec(text.slice(start + length)) ?? []
  return tellsPlace(`${before} X ${behind}`)
}

/** What is left of a text around its names, each of which leaves its room */
export const around = (text: string, names: Pick<MarkedPassage, 'start' | 'text'>[]): string =>
  names.reduce((left, { start, text: { length } }) => {
    return left.slice(0, start) + ' '.repeat(length) + left.slice(start + length)
  }, text)

/** Those first that a text brings to the front, and those last that it brings to the end; `rest` is what it says around names */
export function inOrderSaid(places: number[], names: Name[], rest: string): number[] {
  const placesThat = (isSo: (before: string, behind: string) => boolean): number[] =>
    names.flatMap(({ start, text: { length }, places: own }) =>
      isSo(rest.slice(0, start), rest.slice(start + length)) ? own : [],
    )
  const first = placesThat((before, behind) => STARTING.test(before) || AT_START.test(behind))
  const last = placesThat((before, behind) => ENDING.test(before) || AT_END.test(behind)).filter(
    (at) => !first.includes(at),
  )
  return unique([...first, ...places.filter((at) => !last.includes(at)), ...last])
}

/** What several names mean, in the order in which a text counts them, or else names them */
export const placesInOrder = (text: string, names: Name[]): number[] =>
  inOrderSaid(unique(names.flatMap(({ places }) => places)), names, around(text, names))

/** With two of them in the place of each other */
const withSwapped = (places: number[], [one, other]: number[]): number[] =>
  places.map((at) => (at === one ? other! : at === other ? one! : at))

/** "The joined one", which nothing marks beside another name */
export const CLIP = /\b(?:the|that|my) (?:[\p{L}\d'’-]+ ){1,3}?(?:one|clip)(?<several>s)?\b/giu

/** "The first three in one, keep the rest", "the dog one stays": what puts none of these with them */
const isLeft = (said: string, { start, text: { length } }: MarkedPassage): boolean =>
  /\b(?:keep|leave) $/i.test(said.slice(0, start)) ||
  /^ (?:stays?|remains?|can stay)\b/i.test(said.slice(start + length))

/** What a message names, as far as that may be clips */
function namesIn({ text: said, passages }: Reading, clips: NamedClips): Name[] {
  const marked = passages.flatMap((each): Name | [] => {
    if (!/^(?:results|kept|wanted|unwanted)$/.test(each.mark) || namesNone(each.text)) return []
    const places = placesInTurn(each.text, clips)
    const isOther = each.mark.endsWith('wanted') || POINTING.test(each.text)
    return places.length === 0 && isOther ? [] : { ...each, places }
  })
  const called = [...around(said, marked).matchAll(CLIP)].flatMap((found): Name[] => {
    const { 0: text, index, groups } = found
    const places = placesNamed(text, clips)
    const name = { mark: 'results', text, start: index, likelihood: 1, contrary: 0 } as const
    const isMeant = groups!.several ? places.length > 1 : places.length === 1
    return isMeant ? [{ ...name, places }] : []
  })
  const own = marked.filter((each) => !isLeft(said, each))
  const telling = own.length > 0 ? own : marked
  const named = telling.length < 2 ? [...telling, ...called] : telling
  return [...named, ...namesInOrder(said, named, clips)].toSorted(
    (one, other) => one.start - other.start,
  )
}

/** What a message surely names clips by, though nobody can tell which */
export const unknownIn = (said: Reading, { names }: Joinable): string[] =>
  namesIn(said, names).flatMap(({ places, text }) => (places.length === 0 ? text : []))

/** "The storm, and then the dog": what is marked may not be all that a text names. */
function placesNamedIn(text: string, inside: Name[], clips: NamedClips): number[] {
  const marked = unique(inside.flatMap(({ places }) => places))
  const mentioned = unique(placesMentioned(text, clips) ?? [])
  const isMore = mentioned.length > marked.length && marked.every((at) => mentioned.includes(at))
  return isMore ? mentioned : marked
}

/**
 * The places of the clips that a message wants one after the other, in that order: those that it names, or else all. None
 * where nobody can tell which it names.
 */
export function placesTogether(
  said: Reading,
  { names: clips, usual }: Pick<Joinable, 'names' | 'usual'>,
  isAmended: boolean,
): number[] {
  const { text } = said
  const listed = numbersInOrder(text, clips)
  if (listed) return listed
  const names = namesIn(said, clips)
  const rest = around(text, names)
  const isOut = (each: Name): boolean =>
    each.mark === 'unwanted' ||
    OUT.test(rest.slice(0, each.start)) ||
    OUT_BEHIND.test(rest.slice(each.start + each.text.length)) ||
    (each.mark !== 'kept' && isKept(said, each))
  const out = names.filter(isOut)
  const [one, other, ...others] = names.filter((each) => !out.includes(each))
  const isBehind = one && other && BEHIND.test(rest.slice(one.start + one.text.length, other.start))
  const inside = isBehind ? [other, one, ...others] : names.filter((each) => !out.includes(each))
  const isOfMarked = isBehind || out.length > 0 || said.passages.some((each) => isLeft(text, each))
  const named = isOfMarked
    ? unique(inside.flatMap(({ places }) => places))
    : placesNamedIn(text, inside, clips)
  const [counted] = COUNTED.exec(rest) ?? []
  const ofCount = counted ? placesNamed(counted, clips) : usual
  // "I need it wide and square, both" counts no clips.
  const group = isAmended && ofCount.length === 0 ? usual : ofCount
  const isOfAll = isAmended || ALL.test(rest)
  // "The first two … put those together, the goat first"
  const isOnlyPlaced = names.every((each) => isPlaced(each, text))
  const isOfGroup =
    named.length === 0 ||
    EACH_OF_ALL.test(rest) ||
    (isOfAll && (isAmended ? ORDERING.test(rest) : isOnlyPlaced))
  const isUnknown = names.some(({ places }) => places.length === 0)
  if (isUnknown || (isOfGroup && group.length === 0)) return []
  const isAdded = isAmended && ADDING.test(rest)
  const ofAll = isOfGroup ? [...named, ...group] : isAdded ? [...usual, ...named] : named
  const swapped = unique(
    inside.flatMap((each) => (SWAPPING.test(rest.slice(0, each.start)) ? each.places : [])),
  )
  const places =
    swapped.length === 2
      ? withSwapped(isAmended ? usual : unique(isOfGroup ? group : ofAll), swapped)
      : isBehind
        ? unique(ofAll)
        : inOrderSaid(unique(ofAll), inside, rest)
  const left = places.filter((at) => !out.some((each) => each.places.includes(at)))
  return REVERSED.test(rest) ? left.toReversed() : left
}
