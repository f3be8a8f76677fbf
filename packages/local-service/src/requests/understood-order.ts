import type { Understanding } from '@kavrix/request-reader'

import { numberOf } from '../english/grammar.ts'
import type { Form } from './asked-form.ts'
import type { GrammarReading } from './grammar-reading.ts'

/** Below this, what the grammar has read counts, or else the assistant asks. */
const SURE = 0.8
/** From here on it knows better than the grammar. */
const CERTAIN = 0.9
const LIKELY = 0.5

const AMOUNTS: [RegExp, number][] = [
  [/\bhalf a dozen\b/i, 6],
  [/\bdozen\b/i, 12],
  [/\b(?:couple|pair|both)\b/i, 2],
  [/\b(?:few|trio)\b/i, 3],
]

/** "3", "a couple", "another" */
const amountIn = (text: string): number =>
  AMOUNTS.find(([words]) => words.test(text))?.[1] ?? numberOf(text) ?? 1

/** "A clip for every section": nobody knows how many these are. */
const OF_EACH = /\b(?:per|each|every)\b/i
/** Who names one thing and none of these wants one clip. */
const SEVERAL =
  /\b(?:clips|shorts|reels|videos|vids|films|tiktoks|posts|moments|highlights|parts|bits|stories|quotes|snippets|scenes|pieces|ones|some|few|several|all|any\w*|every\w*|each|whatever)\b/i

/** "Four, two about bread and two about people" are four. */
function totalOf(amounts: number[]): number {
  const sum = amounts.reduce((total, amount) => total + amount, 0)
  const most = Math.max(...amounts)
  return amounts.length > 2 && most * 2 === sum ? most : sum
}

/** How many videos are wanted; unknown where both readers count differently. */
export function countTold(
  text: string,
  { passages, form }: Understanding,
  { count: counted }: GrammarReading,
  about: number,
): number | undefined {
  const counts = passages.filter(({ part }) => part === 'count')
  const amounts = counts.map((passage) => amountIn(passage.text))
  const count = totalOf(amounts)
  if (count === 1 && OF_EACH.test(text)) return counted
  const isOfOne = form === 'clips' && about === 1 && !SEVERAL.test(text)
  // "The goat story, the wasps and the one with the dog"
  const isMiscounted = counted !== undefined && counted > 1 && about > counted
  if (counts.length === 0) return isMiscounted ? undefined : (counted ?? (isOfOne ? 1 : undefined))
  const sum = amounts.reduce((total, amount) => total + amount, 0)
  const isSure = counts.every(({ likelihood }) => likelihood >= SURE)
  const isAgreed = counted === undefined ? isSure : counted === count || counted === sum
  return isAgreed ? count : undefined
}

/** What is to be made, where that is clear without being named, or named in another sense. */
export function formTold(
  { form, formLikelihood }: Understanding,
  named: GrammarReading,
  about: number,
): { form?: Form; impliedForm?: Form } {
  const { form: byGrammar, impliedForm, looks } = named
  // "Make this a Reel" may mean all of it, or a moment.
  const isVague = !byGrammar && !impliedForm && looks.aspect === '9:16' && about === 0
  const isOpen = form === 'nothing' || form === 'unsaid' || isVague
  // Who wants to see one thing of a video wants a clip of it.
  const isLikely = formLikelihood >= (form === 'clips' && about > 0 ? LIKELY : SURE)
  if (isOpen || !isLikely) return { form: byGrammar, impliedForm }
  const isImplied = impliedForm !== undefined && (impliedForm === form || formLikelihood < SURE)
  if (byGrammar === undefined) return { form: isImplied ? undefined : form, impliedForm }
  const isOther = formLikelihood >= (byGrammar === 'clips' ? CERTAIN : SURE)
  return { form: isOther ? form : byGrammar, impliedForm }
}

/** Whether something is surely to be made, whatever the sentence looks like. */
export const isOrder = ({ form, formLikelihood }: Understanding): boolean =>
  form !== 'nothing' && form !== 'unsaid' && formLikelihood >= SURE
