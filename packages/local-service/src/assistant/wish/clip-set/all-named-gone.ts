import { messageLineOf, type Reading } from '../../../requests/index.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { namesSaidIn } from '../clips-wanted/named/names-said.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import type { Wish } from '../wish.ts'
import { arranged } from './arranged.ts'
import { goingIn } from './clips-staying.ts'

const JOINT = /^(?:,|,? ?(?:and|n|plus|&|\+)) $/i

/** Whether a message names clips in a row: "the piano one and the father one" */
const isList = ({ text, passages }: Reading): boolean =>
  passages.slice(1).every(({ start }, at) => {
    const before = passages[at]!
    return JOINT.test(text.slice(before.start + before.text.length, start))
  })

/** "Get rid of the piano one and the father one": whoever only takes out clips loses all that they list, and not just the surest. */
export function withAllNamedGone(there: Wish, next: Wish, written: string, facts: Facts): Wish {
  if (!there.isDone || !there.results || !next.isArranged || !next.latest) return next
  const { said } = changedWish(there, messageLineOf(written), facts).latest!
  const isOnlyOut =
    said.subjects.every((each) => each === 'delete') &&
    said.subjects.length > 0 &&
    said.passages.every(({ mark }) => mark === 'results')
  const { places } = namesSaidIn(said, presentOf(there, facts))
  const named = [...places.values()]
  if (!isOnlyOut || !isList(said) || named.some(({ length }) => length !== 1)) return next
  const ids = named.flat().map((at) => there.results!.projectIds[at]!)
  const gone = goingIn(there, next)
  const isSome = gone.length > 0 && gone.length < new Set(ids).size
  if (!isSome || !gone.every((id) => ids.includes(id))) return next
  const left = there.made!.filter((id) => !ids.includes(id))
  return left.length > 0 ? { ...arranged(there, left, facts), latest: next.latest } : next
}
