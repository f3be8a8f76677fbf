import { type MarkedPassage, messageLineOf } from '../../../requests/index.ts'
import { clipsThat } from '../../../runs/brief.ts'
import { uncounted } from '../../../runs/clips/counted-titles.ts'
import { standingIn } from '../clips-spoken-of/clip-standing.ts'
import { REST, speaksOfAll } from '../clips-spoken-of/clips-meant.ts'
import { isKept } from '../clips-spoken-of/clips-spoken-of.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { namesSaidIn } from '../clips-wanted/named/names-said.ts'
import { THEM } from '../clips-wanted/named/orders-named.ts'
import type { Said } from '../clips-wanted/named/parts-said.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { newIn, planWithout, touchedIn } from '../open-plan/open-plan.ts'
import { clausesIn } from '../open-plan/spared-clips.ts'
import { wantsOthers, type Wish } from '../wish.ts'

/** "One more with an animal" and "that's lovely" change no clip that is there. */
const mayChange = ({ read: { acts } }: Said): boolean =>
  !acts.includes('more') && !acts.every((act) => act === 'chat')

/** Where each order names its clips, a plan changes none but these, and other versions of them. */
export function withUnspokenUnchanged(
  there: Wish,
  next: Wish,
  written: string,
  facts: Facts,
): Wish {
  const { isDone, results } = there
  if (!isDone || !results || next.isArranged || !next.clips || !next.latest) return next
  const changed = clipsThat(next, 'changed').filter((id) => results.projectIds.includes(id))
  const text = messageLineOf(written)
  // "Everything else stays" changes none of these.
  const ordering = clausesIn(text).filter((clause) => standingIn(clause)?.is !== 'left')
  const isOfOthers = ordering.some((clause) => speaksOfAll(clause) || REST.test(clause))
  if (changed.length === 0 || isOfOthers) return next
  const { said } = changedWish(there, text, facts).latest!
  const { parts, places } = namesSaidIn(said, presentOf(there, facts))
  // "Something funnier in its place, | square"
  const isOfNew = ({ read, names, besides }: Said, at: number): boolean =>
    at > 0 &&
    wantsOthers(parts[at - 1]!.read) &&
    names.length + besides.length === 0 &&
    read.looks.aspect !== undefined &&
    !THEM.test(read.text)
  // "The first one square, leave the others"
  const isLeft = (each: MarkedPassage): boolean => isKept(said, each) && REST.test(each.text)
  const orders = parts
    .filter((part, at) => mayChange(part) && !isOfNew(part, at))
    .filter(({ names }) => names.length === 0 || !names.every(isLeft))
    .map(({ names }) => names.filter((each) => !isLeft(each)))
    .filter((names) => !names.some((each) => isKept(said, each)))
    .map((names) => names.map((each) => places.get(each)!))
  const isOfAny = orders.some(
    (named) => named.length === 0 || named.some((own) => own.length === 0),
  )
  if (orders.length === 0 || isOfAny) return next
  const titleOf = (at: number) => uncounted(results.titles[at]!)
  const named = new Set(orders.flat(2).map(titleOf))
  const left = changed.filter((id) => !named.has(titleOf(results.projectIds.indexOf(id))))
  const plan = left.length > 0 ? planWithout(next, left, newIn(next)) : next
  return touchedIn(plan).length + newIn(plan) > 0 ? plan : next
}
