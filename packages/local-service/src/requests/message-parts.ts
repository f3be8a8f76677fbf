import type { Act, MarkedPassage, Present } from '@kavrix/request-reader'

import { clausesIn } from './clauses.ts'
import { readingOf } from './read-message.ts'
import type { Reading } from './reading.ts'

/** Who corrects himself orders only one of both: "not 3, I mean 2". */
const CORRECTION = /\b(?:i mean|i meant|rather|sorry|oops)\b/i
/** "Two more, the same size as the first", "the last three can go, except the second" */
const BELONGING =
  /(?<!(?:['’]d|would|\bi) )\b(?:like|same|as)\b(?! (?:a|an)\b)|^\W*(?:instead of|in place of|rather than|except|apart from|not)\b/i
const REST = /\b(?:others?|rest)\b/i
const ALL = /\b(?:all|every(?:thing|one)|both)\b/i
/** "Two more, both wide" */
const NEW_ONES = /^\W*(?:both|all|each)\b(?! of\b)/i
/** "1 and 2 belong together, make one out of them" */
const THOSE = /\b(?:it|them|these|those)\b/i
const SEVERAL = /\b(?:all|every(?:thing|one)|both|them|they|these|those)\b/i
/** "The last one makes no sense. Bin that one" */
const THAT = /^(?:that|this|it|those|these)\b/i
const STAYING = /\b(?:leave|keep|stays?)\b/i

const has = ({ passages }: Reading, ...marks: MarkedPassage['mark'][]): boolean =>
  passages.some(({ mark }) => marks.includes(mark))

const ORDERS = new Set<Act>(['change', 'more', 'others', 'tool'])
const isOrder = ({ acts }: Reading): boolean => acts.some((act) => ORDERS.has(act))

/** Whether it gives all clips another look: "make them wide", but not "upright looks silly there". */
const isLookOfAll = ({ text, acts, looks, passages }: Reading): boolean =>
  acts.includes('change') &&
  looks.aspect !== undefined &&
  passages.length === 0 &&
  SEVERAL.test(text)

type Standing = 'order' | 'nothing' | 'part'

/** Whether words that follow others are an order of their own, want nothing, or belong to those. */
function standingOf(part: Reading, before: Reading, whole: Reading): Standing {
  const { text, acts, subjects, looks, passages } = part
  // "I deleted the wrong one. Can I have the third back?"
  if (!isOrder(part) || !isOrder(before) || subjects.includes('back')) return 'part'
  const isOfClips = has(before, 'results', 'some')
  // "The first one wide, and leave the second", but "wide, and keep the upright version"
  if (STAYING.test(text)) return isOfClips && has(part, 'results', 'kept') ? 'nothing' : 'part'
  if (BELONGING.test(text)) return 'part'
  const isNew = acts.includes('more') || acts.includes('others')
  const isTold = isNew || looks.aspect !== undefined || looks.length !== undefined
  // "Keep the first one, and redo the others", "the rest is fine"
  if (REST.test(text)) return isOfClips && isTold && !has(whole, 'kept') ? 'order' : 'part'
  // "Make one of them square, and one shorter", "the sheep square, the proposal shorter"
  const isOfLook = (looks.aspect ?? looks.length) !== undefined
  if (has(part, 'results') || (isOfLook && has(part, 'some', 'count', 'wanted'))) return 'order'
  if (has(part, 'further'))
    return isNew && (isOfClips || isLookOfAll(before)) && !THOSE.test(text) ? 'order' : 'part'
  // "One more, and then everything in square", "the second one square and wide"
  const isShaped = looks.aspect !== undefined && passages.every(({ mark }) => mark === 'wanted')
  // What is said behind a further one is said of that one, unless it is said of all.
  const isOfAll = ALL.test(text)
  const isOther = before.acts.includes('more')
    ? isOfAll && !NEW_ONES.test(text)
    : isOfAll || before.looks.aspect
  return isShaped && isOther ? 'order' : 'part'
}

const ALL_SHAPES =
  /\b(?:all|every|each)(?: of the)?(?: possible| available)?(?: three| 3)? (?:shape|format|size|aspect ratio)s?\b/i

/** The orders of a message about finished clips, each as if somebody had sent it by itself. */
export function partsOf(text: string, present: Present): string[] {
  if (present.state !== 'made' || present.form !== 'clips' || CORRECTION.test(text)) return [text]
  const [all] = ALL_SHAPES.exec(text) ?? []
  if (all) return [text.replace(all, 'square'), 'wide', 'upright']
  const clauses = clausesIn(text)
  if (clauses.length < 2) return [text]
  const read = (part: string): Reading => readingOf(part, present)
  const whole = read(text)
  const parts: { start: number; end: number }[] = []
  for (const clause of clauses) {
    const before = parts.at(-1)
    const part = read(text.slice(clause.start, clause.end))
    const earlier = before && read(text.slice(before.start, before.end))
    // "The first one is great, the second one should be wide"
    const isTalk =
      earlier?.acts.every((act) => act === 'chat') &&
      part.passages.some(({ mark, text: words }) => mark === 'results' && !THAT.test(words)) &&
      !part.subjects.includes('back')
    if (isTalk) parts.pop()
    const standing = earlier && !isTalk ? standingOf(part, earlier, whole) : 'order'
    if (standing === 'order') parts.push({ ...clause })
    else if (standing === 'part') before!.end = clause.end
  }
  return parts.map(({ start, end }) => text.slice(start, end))
}
