import { SHAPE, shapeIn } from '../../../requests/index.ts'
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
  const plan = wishAfter(there, left.replace(/[\s,;]+(?:and\s*)?[\s,;.]*$/, ''))
  if (plan.isDone || newIn(plan) < 2) return undefined
  const shaped = said.reduce<Wish | undefined>(
    (next, { 0: words }) => next && withNewShaped(next, words, facts),
    plan,
  )
  return shaped && { ...shaped, latest: plan.latest }
}
