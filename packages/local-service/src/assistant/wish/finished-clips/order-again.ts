import { wordsIn } from '../../../english/words.ts'
import {
  countNamed,
  type MarkedPassage,
  messageLineOf,
  type Reading,
  readingOf,
  shapeIn,
} from '../../../requests/index.ts'
import { clipsThat } from '../../../runs/brief.ts'
import { filled, REPLIES } from '../../replies.ts'
import { arranged } from '../clip-set/arranged.ts'
import { wantsAsBefore } from '../clip-set/called-back.ts'
import { setAfter } from '../clip-set/clip-set.ts'
import { REST } from '../clips-spoken-of/clips-meant.ts'
import { presentOf, type PresentPlan } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { namesNone, placesNamed } from '../named-clips/named-clips.ts'
import { changesPlan, type Wish } from '../wish.ts'
import { wishOfResults } from './results-wish.ts'

const ADDING = /\b(?:and|too|also|as well|likewise|same|ditto)\b/i
const CORRECTING = /\b(?:no|nope|not|only|just|sorry|wait|actually|keep)\b/i
const KEEPING_IT = /\bkeep (?:it|that|this|them|those|these)(?: ones?)?\W*$/i
const NOT = /\b(?:not|except|but|without)\b/i
/** What holds such a message together, and names nothing itself */
const LINKS = new RegExp(
  String.raw`${ADDING.source}|${CORRECTING.source}|${NOT.source}|` +
    String.raw`\b(?:do(?: (?:that|this|it))?|i (?:mean|meant)|after all|for|with|to|then|now|oh|ok(?:ay)?|hm+|yes|please|pls|good|great|super|lovely|perfect|thanks)\b`,
  'gi',
)
/** "The last one", "number 2", "both others" */
const PLACE =
  /^(?:the|that|this|of|them|those|these|clips?|ones?|number|nr|all|both|rest|others?|first|last|middle|final|newest|second|third|fourth|fifth|sixth|seventh|eighth|ninth|tenth|two|three|four|five|six|seven|eight|nine|ten|\d+(?:st|nd|rd|th)?)$/i

/** "Just the first one, the second is fine as it is" */
const STAYING =
  /[,.;]?\s*(?:and |but )?\bthe [^,.;]+? (?:is|are) (?:fine|good|great|perfect|ok(?:ay)?)(?: as (?:it|they) (?:is|are))?\b/gi

/** "…, he is still upright": why somebody wants it */
const REASON = /,\s*(?:because|since|he|she|it|they|that['’]?s)\b[^,.!?]*/gi

/** The places of the clips that a message names, where it does nothing else: "and the cheese too". */
function onlyNamed(text: string, plan: PresentPlan): number[] {
  const { acts, subjects, passages, looks } = readingOf(text, plan.present)
  // "Keep 5" of five clips counts none.
  const isMeasure = ({ mark, text: words }: MarkedPassage): boolean =>
    mark === 'count'
      ? countNamed(words) !== plan.present.count
      : /^(?:length|least|most|other)$/.test(mark)
  const isTalk = acts.includes('chat') && subjects.length > 0
  // "One more about the cheese" is no clip that is there.
  const isNew = ['further', 'wanted'].every((kind) => passages.some(({ mark }) => mark === kind))
  // "And the first one last" is an order of its own.
  const isPlaced = subjects.includes('sequence')
  if (
    isTalk ||
    isPlaced ||
    isNew ||
    passages.some(isMeasure) ||
    (looks.aspect ?? looks.length ?? looks.level)
  )
    return []
  const name = text.replaceAll(LINKS, ',')
  const words = name.match(/[\p{L}\p{N}'’]+/gu) ?? []
  if ((name === text && !namesNone(text)) || words.length === 0) return []
  // "And bin the last one" orders something of its own.
  const names = [...plan.titles, ...passages.map((each) => each.text)].map((each) =>
    wordsIn(each.toLowerCase()),
  )
  const isName = (word: string): boolean =>
    PLACE.test(word) || names.some((each) => each.includes(word.toLowerCase()))
  // "The sad one" is only known by what is meant.
  const isClip = passages.some(({ mark }) => mark === 'results')
  const known = isClip ? plan : { ...plan, meant: undefined }
  return words.every(isName) ? placesNamed(name, known) : []
}

/** An order, as if it had been given for these clips. */
function orderFor(order: Reading, places: number[]): Reading {
  const isClip = ({ mark }: MarkedPassage): boolean => /^(?:results|kept|some)$/.test(mark)
  const name = places.map((at) => filled(REPLIES.which.name, { number: at + 1 })).join(' and ')
  // What stands elsewhere keeps its place.
  const left = order.passages.filter(isClip).reduce((text, { start, text: words }) => {
    const end = start + words.length
    return text.slice(0, start) + ' '.repeat(words.length) + text.slice(end)
  }, order.text)
  const start = left.length + 2
  const clips = { mark: 'results', text: name, start, likelihood: 1, contrary: 0 } as const
  const passages = [...order.passages.filter((each) => !isClip(each)), clips]
  // "The square one out": what only told which clip is meant orders no shape.
  const isOfName = order.passages.some((each) => isClip(each) && shapeIn(each.text))
  const looks = isOfName && !shapeIn(left) ? { ...order.looks, aspect: undefined } : order.looks
  // Its name may have said that it takes the place of what came for it: "the old one back".
  const end = order.subjects.includes('back') && wantsAsBefore(order.text) ? ' instead' : ''
  return {
    ...order,
    text: `${left}, ${name}${end}`,
    passages,
    looks,
    ofSome: undefined,
    inDoubt: undefined,
  }
}

const isKept = ({ mark }: MarkedPassage): boolean => mark === 'kept'

const ordered = (there: Wish, said: Reading, facts: Facts): Wish =>
  wishOfResults(there, changedWish(there, said.text, facts, said), said.text, facts)

/** Whoever was asked which clips they mean gets what they had ordered for these. */
export function orderForChosen(asked: Wish, places: number[], facts: Facts): Wish | undefined {
  const there = asked.open ? asked.before : asked
  if (!asked.order || !there?.results) return undefined
  const next = ordered(there, orderFor(asked.order, places), facts)
  // A clip that went is counted behind those that are there, and in no doubt.
  return { ...next, latest: next.latest && { ...next.latest, doubted: [] } }
}

/** "Wait, keep 5", once it was taken out: clips that somebody names as they were counted then come back. */
function keptAgain(there: Wish, text: string, facts: Facts): Wish | undefined {
  const { order, sets = [], made = [], successors = {} } = there
  const isOut = order?.subjects.includes('delete') || order?.passages.every(isKept)
  // "Drop 2", and then "the first too", but "keep 1 and 3", and then "the second too"
  if (!order || !isOut || !(CORRECTING.test(text) || order.passages.some(isKept))) return undefined
  const before = facts.resultsOf(sets.at(-1) ?? [])
  const { present } = presentOf(there, facts)
  const plan = { ...presentOf({ ...there, results: before }, facts), present }
  // "Actually no, keep it"
  const ids = KEEPING_IT.test(text)
    ? before.projectIds.filter((id) => !made.includes(id))
    : onlyNamed(text, plan).flatMap((at) => before.projectIds[at] ?? [])
  if (ids.length === 0 || ids.some((id) => made.includes(id))) return undefined
  return arranged(there, setAfter([...sets, made], successors, { back: ids }), facts)
}

/**
 * "And the cheese too", "no, only the first": whoever only names clips wants what the last order did for
 * these. Beside a plan for some, those that are added to it are meant together with them.
 */
export function orderAgain(wish: Wish, message: string, facts: Facts): Wish | undefined {
  const { order, isDone, before } = wish
  const there = isDone ? wish : before
  if (!order || !there?.results) return undefined
  // "Lovely! And the cheese, too"
  const sentences = messageLineOf(message).split(/(?<=[.!?])\s+/)
  const text = sentences.pop()!.replaceAll(STAYING, '').replaceAll(REASON, '')
  const { acts } = readingOf(sentences.join(' '), presentOf(there, facts).present)
  if (changesPlan(acts) || acts.includes('tool')) return undefined
  const back = isDone && keptAgain(there, text, facts)
  if (back) return { ...back, latest: changedWish(there, text, facts).latest }
  if (/\bkeep\b/i.test(text)) return undefined
  const { projectIds } = there.results
  const planned = isDone
    ? []
    : ['changed', 'replaced'].flatMap((end) =>
        clipsThat(wish, end as 'changed').map((id) => projectIds.indexOf(id)),
      )
  const plan = presentOf(there, facts)
  const named = onlyNamed(text, isDone ? plan : { ...plan, spokenOf: planned })
  const isAdded = ADDING.test(text) || REST.test(text)
  const places = NOT.test(text)
    ? planned.filter((at) => !named.includes(at))
    : [...(isAdded ? planned : []), ...named]
  if (named.length === 0 || places.length === 0) return undefined
  const said = orderFor(
    order,
    [...new Set(places)].toSorted((a, b) => a - b),
  )
  return ordered(there, said, facts)
}
