import { isDeepStrictEqual } from 'node:util'

import { type ClipSet, successorIn } from '@kavrix/service-records'

import { isSmallWord, wordsIn } from '../../../english/words.ts'
import { inDigits, messageLineOf, ORDINALS, SHAPE_WORDS, shapeIn } from '../../../requests/index.ts'
import { PROJECT_HEADER } from '../../conversation/latest-text.ts'
import { presentOf, type PresentPlan } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { GOING } from '../message/planned-clips.ts'
import { placesTelling } from '../named-clips/clips-about.ts'
import { namesNone, namesPlace, placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { clipsChosen, withNumbers } from '../offers/chosen-clips.ts'
import type { Wish } from '../wish.ts'
import { BACK, INSTEAD } from './called-back.ts'

/** What says nothing of any clip, before an order or behind it */
const POLITE = String.raw`(?:ok(?:ay)?|hi|hey|yes|no|nah|hm+|oh|now|then|for me|and|so|just|actually|sorry|please|pls|thanks?|thank you|(?:can|could|would|will) you|you can|let['’]s)`
const BEFORE = new RegExp(String.raw`^(?:${POLITE}\b[\s,!.–-]*)+`, 'i')
const BEHIND = new RegExp(String.raw`(?:[\s,!.–-]+${POLITE})*[\s,!.–-]*$`, 'i')
const CLAUSES = /\s*[,;.!]\s*(?:(?:and|but) )?|\s+(?:and|but) (?=(?:the (?:rest|others?)|keep)\b)/i

/** Whole orders that take out the clips that they name */
const OUT = [
  /^(?:delete|remove|drop|scrap|lose|bin|ditch|kill|get rid of|(?:take|throw) (?:out|away)) (?<name>.+)$/i,
  /^(?:take|throw|leave) (?<name>.+) (?:out|away)$/i,
  /^(?<name>.+?) (?:(?:can|should|must|has to|have to) go|goes|out)$/i,
  /^i (?:don['’]?t|do not) (?:need|want) (?<name>.+?)(?: any ?more)?$/i,
]
const LEFT = [
  /^(?:i(?:['’]ll| will)? )?(?:(?:only|just) )?(?:keep|take|need|want) (?:only |just )?(?<name>.+)$/i,
  /^(?:only|just) (?<name>.+)$/i,
  /^(?<name>.+) stays?$/i,
]
const ONLY = /\b(?:only|just)\b/i
const OTHERS = /^(?:(?:the|all) )*(?:rest|others?|other (?:ones|clips))$/i

/** What stands in the name of a clip beside what it tells */
const NAMING = new Set([
  ...'one ones clip clips video videos number nr first middle last final plus n'.split(' '),
  ...ORDINALS,
  ...SHAPE_WORDS,
])
const EXCEPTING = /\b(?:not|but|without|except|if|too|more|most|out|still|again)\b/i
const POINTING = /^(?:it|(?:this|that)(?: (?:one|clip))?)$/i

/** The places of the clips that a name means of which every word tells which: "clip 2", "the goat one", "the last two" */
function placesOf(name: string, clips: PresentPlan, known?: number): number[] {
  if (known !== undefined && POINTING.test(name)) return [known]
  const places = placesNamed(name, clips)
  const telling = placesTelling(name, clips)
  const isOfShape = shapeIn(name) !== undefined
  const isTold = (word: string): boolean =>
    NAMING.has(word) ||
    isSmallWord(word) ||
    /^\d+$/.test(word) ||
    (tellingIn(word).length > 0 && placesTelling(word, clips).some((at) => places.includes(at)))
  const isOfAll = namesNone(name) && places.length === clips.titles.length
  const isNamed = telling.length > 0 || isOfShape || isOfAll || namesPlace(name)
  const isOfOthers = !isOfShape && telling.some((at) => !places.includes(at))
  const isPlain = isNamed && !isOfOthers && !EXCEPTING.test(name)
  return isPlain && wordsIn(inDigits(name)).every(isTold) ? places : []
}

/** The places of the clips that are left by orders that only take clips out; nothing where anything else is said */
function placesLeft(orders: string[], clips: PresentPlan, known?: number): number[] | undefined {
  const all = [...clips.titles.keys()]
  const namesIn = (some: string[], forms: RegExp[]): string[] =>
    some.flatMap((order) => forms.map((form) => form.exec(order)?.groups!.name).find(Boolean) ?? [])
  const out = namesIn(orders, OUT)
  const left = namesIn(
    orders.filter((order) => namesIn([order], OUT).length === 0),
    LEFT,
  )
  if (out.length + left.length < orders.length) return undefined
  const [gone, kept] = [out, left].map((names) =>
    names.filter((name) => !OTHERS.test(name)).map((name) => placesOf(name, clips, known)),
  ) as [number[][], number[][]]
  if ([...gone, ...kept].some((places) => places.length === 0)) return undefined
  // "Keep the goat one" alone throws no others away.
  const isOfOthers = out.length > gone.length || orders.some((order) => ONLY.test(order))
  if (gone.length === 0 && !isOfOthers) return undefined
  return gone.length > 0
    ? all.filter((at) => !gone.flat().includes(at))
    : all.filter((at) => kept.flat().includes(at))
}

/** What only says that something is to come back: "oh no, change it back", "I liked the first ones better" */
const OF_BACK = new RegExp(
  String.raw`${INSTEAD.source}|\b(?:[ao]h|nah|hm+|liked|(?:change|turn|switch)(?= (?:it|them|that|those|everything)\b))\b`,
  'gi',
)

/** "Back to how it was", "the old goat one again": whether clips only go for what they were before */
function isOnlyBack(text: string, there: Wish, set: ClipSet, facts: Facts): boolean {
  const { made = [], sets = [], successors = {} } = there
  if (GOING.test(text)) return false
  const back = set.filter((id) => !made.includes(id))
  const next = back.map((id) => successorIn(made, successors, id))
  const isOfVersions = back.length > 0 && made.every((id) => set.includes(id) || next.includes(id))
  const words = tellingIn(text.replaceAll(OF_BACK, ' '))
  if (words.length === 0) return isOfVersions || sets.some((each) => isDeepStrictEqual(each, set))
  const { titles } = facts.resultsOf(back)
  const told = tellingIn([...titles, ...back.map(facts.saidIn)].join(' '))
  const isBack = BACK.test(text) || INSTEAD.test(text)
  return isOfVersions && isBack && words.every((word) => told.includes(word))
}

/**
 * Clips go at once only where a message says nothing else, and names them beyond doubt, or where somebody has pressed a
 * button or answered which ones are meant: in all other cases there is a plan first.
 */
export function isPlainlySaid(
  { options = [] }: Wish,
  there: Wish,
  set: ClipSet,
  written: string,
  facts: Facts,
): boolean {
  const { projectIds } = there.results!
  const isAnswer =
    options.some(({ reply }) => reply === written) || clipsChosen(written, options).length > 0
  if (isAnswer || projectIds.every((id) => set.includes(id))) return true
  const [, project = ''] = PROJECT_HEADER.exec(written) ?? []
  const text = withNumbers(messageLineOf(written.replace(PROJECT_HEADER, '')), there.results!)
  if (isOnlyBack(text, there, set, facts)) return true
  const clips = { ...presentOf(there, facts), meant: undefined, spokenOf: undefined }
  const known = projectIds.length === 1 ? 0 : projectIds.indexOf(project)
  const plain = (order: string): string => order.replace(BEFORE, '').replace(BEHIND, '')
  const whole = plain(text)
  const clauses = whole.split(CLAUSES).map(plain).filter(Boolean)
  const left = [[whole], clauses]
    .map((orders) => placesLeft(orders, clips, known < 0 ? undefined : known))
    .find(Boolean)
  return (
    left !== undefined &&
    isDeepStrictEqual(
      left.map((at) => projectIds[at]),
      set,
    )
  )
}
