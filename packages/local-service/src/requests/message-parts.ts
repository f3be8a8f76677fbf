import type { Act, MarkedPassage, Present } from '@kavrix/request-reader'

import { isSmallWord, wordsIn } from '../english/words.ts'
import { ORDINALS } from './marked/numbers.ts'
import { readingOf } from './read-message.ts'
import type { Reading } from './reading.ts'
import { looksIn, shapeIn } from './words/looks.ts'

/** Where one order may end and the next begin; most often it is only a list or a reason. */
const JOINT =
  /(?<=[.!?;\u23ce])\s+|,\s+(?:(?:and|but|then|plus|also)\s+)*|\s+(?:and|but|then|plus|&)\s+(?:(?:then|also)\s+)?/giu
const NAMING = String.raw`(?:${ORDINALS.join('|')}|last|newest|middle|ones?|clips?|others?|rest|more|another|new|two|three|four|five|number|\d+)`
const NAMES = new RegExp(String.raw`\b${NAMING}\b`, 'i')
/** "Make the first", "I want the second": what it is to become stands behind the next. */
const BARE = new RegExp(
  String.raw`^(?:${NAMING}|make|turn|put|do|give|get|want|need|have|like|show|please|pls|also|i'd)$`,
  'i',
)
const FURTHER = /\b(?:more|another|new)\b/i
/** "Two more, the same size as the first" */
const LIKENESS = /\b(?:like|same|as)\b(?! (?:a|an)\b)/i
const REST = /\b(?:others?|rest)\b/i
/** Nobody orders more than this at once. */
const MOST = 6

type Part = { text: string; isNaming: boolean; isBare: boolean }

function partOf(text: string): Part {
  const hasLook = shapeIn(text) !== undefined || looksIn(text).length !== undefined
  return {
    text,
    isNaming: NAMES.test(text) || hasLook,
    isBare:
      !hasLook &&
      !FURTHER.test(text) &&
      wordsIn(text).every((word) => isSmallWord(word.toLowerCase()) || BARE.test(word)),
  }
}

/** Who corrects himself orders only one of both: "not 3, I mean 2". */
const CORRECTION = /\b(?:i mean|i meant|rather|sorry|oops)\b/i

const has = ({ passages }: Reading, ...marks: MarkedPassage['mark'][]): boolean =>
  passages.some(({ mark }) => marks.includes(mark))

const ORDERS = new Set<Act>(['change', 'more', 'others', 'tool'])

/** Whether words that follow an order are one of their own. */
function isOrder(part: Reading, before: Reading, whole: Reading): boolean {
  const isOfBefore = has(before, 'results')
  if (![part, before].every(({ acts }) => acts.some((act) => ORDERS.has(act)))) return false
  // "I deleted the wrong one. Can I have the third back?"
  if (part.subjects.includes('back')) return false
  // "Keep the first one, and redo the others"
  if (REST.test(part.text) && (has(whole, 'kept') || !isOfBefore)) return false
  if (has(part, 'results')) return !LIKENESS.test(part.text)
  if (has(part, 'further')) return isOfBefore && wantsNew(part) && !THOSE.test(part.text)
  // "The second one square and wide"
  const isShaped = part.looks.aspect !== undefined && before.looks.aspect !== undefined
  return isShaped && !has(part, 'count', 'some')
}

/** "1 and 2 belong together, make one out of them" */
const THOSE = /\b(?:it|them|these|those)\b/i
const wantsNew = ({ acts }: Reading): boolean => acts.includes('more') || acts.includes('others')

const ALL_SHAPES =
  /\b(?:all|every|each)(?: of the)?(?: possible| available)?(?: three| 3)? (?:shape|format|size|aspect ratio)s?\b/i

/** The orders of a message about finished clips, each as if somebody had sent it by itself. */
export function partsOf(text: string, present: Present): string[] {
  const [all] = ALL_SHAPES.exec(text) ?? []
  return all && present.state === 'made'
    ? [text.replace(all, 'square'), 'wide', 'upright']
    : ordersIn(text, present)
}

function ordersIn(text: string, present: Present): string[] {
  if (present.state !== 'made' || present.form !== 'clips' || CORRECTION.test(text)) return [text]
  const joints = [...text.matchAll(JOINT)]
  if (joints.length === 0) return [text]
  const ends = [...joints.map(({ index }) => index), text.length]
  const starts = [0, ...joints.map(({ index, 0: joint }) => index + joint.length)]
  const partFrom = (first: number, last: number): Part =>
    partOf(text.slice(starts[first], ends[last]))
  // Words that name no clip belong to those before them.
  const spans: [number, number][] = []
  for (let at = 0; at < starts.length; at++) {
    const before = spans.at(-1)
    const isOpen = before && (partFrom(...before).isBare || !partFrom(...before).isNaming)
    if (before && (isOpen || !partFrom(at, at).isNaming)) before[1] = at
    else spans.push([at, at])
  }
  const last = spans.at(-1)!
  if (spans.length > 1 && partFrom(...last).isBare) spans.splice(-2, 2, [spans.at(-2)![0], last[1]])
  if (spans.length < 2 || spans.length > MOST) return [text]
  const textOf = ([first, end]: [number, number]): string => text.slice(starts[first], ends[end])
  const readingFor = (span: [number, number]): Reading => readingOf(textOf(span), present)
  const whole = readingOf(text, present)
  const parts = spans.reduce<[number, number][]>((all, span) => {
    const before = all.at(-1)
    if (!before) return [span]
    const isOwn = isOrder(readingFor(span), readingFor(before), whole)
    return isOwn ? [...all, span] : [...all.slice(0, -1), [before[0], span[1]]]
  }, [])
  return parts.map(textOf)
}
