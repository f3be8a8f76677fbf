import { SHAPE } from '../../../requests/index.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { BEFORE, isMissed, NAME, numbered, placesCalled } from './names.ts'

const WANTING = String.raw`(?:make |(?:can|could) (?:i|we|you) (?:have|get|make) |(?:i|we)(?: need| want|['’]d like) )?`
/** "Make Zadie wide like them", "Zadie upright again" */
const SHAPED = new RegExp(
  String.raw`^(?<before>${BEFORE}${WANTING})${NAME}(?<look> (?:in |gets |goes )?${SHAPE})(?! (?:ones?|clips?|versions?)\b)(?<again> again)?(?<behind>\b.*)$`,
  'iu',
)
/** "Wide too, like the bull" likens a clip to others, and wants none twice. */
const LIKENED = /^(?: too)?,? (?:just )?like .*$/i

/** "In square besides the upright one" */
const BESIDE = new RegExp(
  String.raw` (?:besides|on top of|next to|alongside|in addition to) (?:the|my|our) ${SHAPE} (?:one|version)\b`,
  'i',
)

export const withBesideTold = (text: string): string => text.replace(BESIDE, ' as well')

const SAME = new RegExp(
  String.raw`\b(?:the|that) same (?:one|clip|video)\b(?! (?:about|with|where|of)\b)(?=[^.,;!?]*\b${SHAPE}\b)`,
  'i',
)

/** "The same one in wide as well": the only one that came last, or that there is */
export function withSameTold(text: string, { titles, newest, spokenOf = [] }: PresentPlan): string {
  const all = [...titles.keys()]
  const [meant] = [spokenOf, newest, all].filter(({ length }) => length === 1)
  return meant ? text.replace(SAME, numbered(meant)) : text
}

/** An order for the shape of a clip, which it calls by its number where its own name may be missed */
export function withShapeTold(order: string, clips: PresentPlan): string {
  const { before = '', name, look, again, behind = '' } = SHAPED.exec(order)?.groups ?? {}
  const places = name ? placesCalled(name, clips) : []
  if (places.length !== 1) return order
  const isLikened = LIKENED.test(behind)
  if (!again && !isLikened && !isMissed(order, clips)) return order
  return `${before}${numbered(places)}${look}${isLikened ? '' : behind}`
}
