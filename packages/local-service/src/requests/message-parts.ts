import type { Act, MarkedPassage, Present } from '@kavrix/request-reader'

import { clausesIn, type Span } from './clauses.ts'
import { furtherNamed } from './marked/counts.ts'
import { isLength } from './marked/lengths.ts'
import { readingOf } from './read-message.ts'
import type { Reading } from './reading.ts'

/** Who corrects himself orders only one of both: "not 3, I mean 2". */
const CORRECTION = /\b(?:i mean|i meant|rather|sorry|oops)\b/i
/** "The last three can go, except the second" */
const BELONGING =
  /^\W*(?:instead of|in place of|in addition to|rather than|except|apart from|not)\b/i
const OF_THEM = /\bof (?:them|these|those)\b/i
const REST = /\b(?:others?|rest)\b/i
const ALL = /\b(?:all|every(?:thing|one)|both)\b/i
/** "Two more, both wide" */
const NEW_ONES = /^\W*(?:both|all|each)\b(?! of\b)/i

const has = ({ passages }: Reading, ...marks: MarkedPassage['mark'][]): boolean =>
  passages.some(({ mark }) => marks.includes(mark))

const ORDERS = new Set<Act>(['change', 'more', 'others', 'tool'])
const isOrder = ({ acts }: Reading): boolean => acts.some((act) => ORDERS.has(act))

const isOfLook = ({ looks, passages }: Reading): boolean =>
  (looks.aspect ?? looks.length) !== undefined || passages.some(isLength)

/** Whether words that follow others are an order of their own, or belong to those. */
function isOwnOrder(part: Reading, before: Reading, whole: Reading): boolean {
  const { text, acts, subjects, looks, passages } = part
  // "I deleted the wrong one. Can I have the third back?"
  if (!isOrder(part) || !isOrder(before) || subjects.includes('back')) return false
  if (BELONGING.test(text)) return false
  // "Keep the first one, and redo the others": which these are, only both parts tell.
  if (REST.test(text) && has(whole, 'kept')) return false
  // "1 and 4 say the same, swap one of them"
  if (OF_THEM.test(text) && !isOfLook(part)) return false
  // "Two are enough, the ones with the pupils"
  const isCounted = has(before, 'count') && !isOfLook(before)
  if (isCounted && !has(part, 'further')) return false
  // "Make one of them square, and one shorter", "the sheep square, the proposal shorter"
  if (has(part, 'results') || (isOfLook(part) && has(part, 'some', 'count', 'wanted'))) return true
  if (acts.includes('more') || acts.includes('others')) {
    // "The second one is dull, get me another" wants one in its place.
    const further = passages.find(({ mark }) => mark === 'further')
    // "Make it shorter, and another one", but not "upright looks silly there, so a wide one"
    const isChanged =
      isOfLook(before) && (whole.acts.includes('change') || !whole.acts.includes('more'))
    const isBeside =
      further && (isChanged || whole.acts.includes('more') || furtherNamed(further.text) > 1)
    return isBeside === true && (has(before, 'results', 'some') || isChanged)
  }
  // "One more, and then everything in square", "the second one square and wide"
  const isShaped = looks.aspect !== undefined && passages.every(({ mark }) => mark === 'wanted')
  return isShaped && (before.looks.aspect !== undefined || (ALL.test(text) && !NEW_ONES.test(text)))
}

const ALL_SHAPES =
  /\b(?:all|every|each)(?: of the)?(?: possible| available)?(?: three| 3)? (?:shape|format|size|aspect ratio)s?\b/i

/** The orders of a message about finished clips, each as if somebody had sent it by itself. */
export function partsOf(text: string, present: Present): string[] {
  if (present.state !== 'made' || present.form !== 'clips' || CORRECTION.test(text)) return [text]
  const [all] = ALL_SHAPES.exec(text) ?? []
  if (all) return [text.replace(all, 'square'), 'wide', 'upright']
  const read = (part: string): Reading => readingOf(part, present)
  const whole = read(text)
  const clauses = clausesIn(text, whole.passages)
  const counts = ({ start, end }: Span, said: Reading): boolean =>
    isOfLook(said) || whole.passages.some((each) => each.start >= start && each.start < end)
  const parts: Span[] = []
  for (const clause of clauses) {
    const before = parts.at(-1)
    const earlier = before && read(text.slice(before.start, before.end))
    const part = read(text.slice(clause.start, clause.end))
    // "I only wanted four. The foggy one can go": the first of these orders nothing.
    const isTold =
      part.acts.every((act) => whole.acts.includes(act)) && earlier && !counts(before, earlier)
    if (!earlier || (!isTold && isOwnOrder(part, earlier, whole))) parts.push({ ...clause })
    else before!.end = clause.end
  }
  return parts.map(({ start, end }) => text.slice(start, end))
}
