import { readingOf, SHAPE, shapeIn } from '../../../requests/index.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { formOf, type Wish } from '../wish.ts'
import { withNewShaped } from './new-shaped.ts'
import { newIn } from './open-plan.ts'

/** "The guinea pig upright", "monkeys wide", but not "one upright" */
const SHAPED = new RegExp(
  String.raw`(?<=[,.;:!?]\s+|[,.;:!?]\s+and\s|\band\s)(?<name>(?:the )?(?!(?:one|two|the other|all|both|them)\b)[\p{L}'’-]+(?: [\p{L}'’-]+){0,3}?)(?<look> (?:(?:in|as|is|should be|an?) )*${SHAPE}(?: please| pls)?)(?=\W*$|[,.;!?]| and\b)`,
  'giu',
)

/** "But make the new ones square", "the new one should be 20 seconds" */
const OF_NEW =
  /(?:(?<=[.,;:!?]\s+)|(?<=\s)(?=(?:but|and)\b))(?:(?:but|and|oh|please)\s+)*(?:(?:make|have|give|do|get|put|cut)\s+)?(?:the|those|these|both|all)(?: the)?(?: two| three)? new (?:ones?|clips?|two|three)\b[^.!?;]*/i

/** Behind an order for further clips, "the new ones" are those, and none that came last: a correction of the plan for them */
export function wishOfNewLater(
  there: Wish,
  text: string,
  facts: Facts,
  wishAfter: (there: Wish, order: string) => Wish,
): Wish | undefined {
  const { 0: words, index = 0 } = (there.isDone && OF_NEW.exec(text)) || {}
  const before = text.slice(0, index)
  if (!words || !readingOf(before, presentOf(there, facts).present).acts.includes('more'))
    return undefined
  const left = before.replace(/[\s,;:]+$/, '') + text.slice(index + words.length)
  const plan = wishAfter(there, left)
  if (plan.isDone || newIn(plan) === 0) return undefined
  const shown = { ...plan, open: undefined, talk: { texts: [left], from: there.made ?? [] } }
  const next = wishAfter(shown, words.replace(/^(?:(?:but|and|oh|please)\s+)+/i, ''))
  return next.isDone || newIn(next) < newIn(plan) ? undefined : { ...next, latest: plan.latest }
}

/**
 * "Add the guinea pig and the monkeys. Guinea pig upright, monkeys wide": new clips are planned by what else a message says,
 * and then each gets its shape. Nothing where that is said of any others.
 */
export function wishOfNewShapes(
  there: Wish,
  text: string,
  facts: Facts,
  wishAfter: (there: Wish, order: string) => Wish,
): Wish | undefined {
  const said = there.isDone && formOf(there) === 'clips' ? [...text.matchAll(SHAPED)] : []
  if (new Set(said.map(({ groups }) => shapeIn(groups!.look!))).size < 2) return undefined
  const left = said.reduceRight((rest, { 0: words, index, groups }) => {
    const before = tellingIn(text.slice(0, index))
    const isTold = tellingIn(groups!.name!).every((stem) => before.includes(stem))
    return rest.slice(0, index) + (isTold ? '' : groups!.name!) + rest.slice(index + words.length)
  }, text)
  const plan = wishAfter(there, left.replace(/[\s,;](?:[\s,;]*and)?[\s,;.]*$/, ''))
  if (plan.isDone || newIn(plan) < 2) return undefined
  const shaped = said.reduce<Wish | undefined>(
    (next, { 0: words }) => next && withNewShaped(next, words, facts),
    plan,
  )
  return shaped && { ...shaped, latest: plan.latest }
}
