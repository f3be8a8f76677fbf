import { arranged } from '../clip-set/arranged.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import type { Latest, Wish } from '../wish.ts'
import { partsSaidIn } from './named/parts-said.ts'

const THOSE = /^(?:it|that|this|them|those|these|both|all(?: of (?:it|them|those))?)$/i
const SEVERAL = /\b(?:them|those|these|all|both|clips|every\w*)\b/i

/** "Please bring them back", right after some were taken out, wants all of these. */
export function withAllBack(there: Wish, latest: Latest, facts: Facts): Wish | undefined {
  const { made = [], sets = [] } = there
  const before = sets.at(-1) ?? []
  const { text, subjects, passages, looks } = latest.said
  const isOnlyBack =
    subjects.join() === 'back' &&
    passages.every((each) => THOSE.test(each.text)) &&
    (looks.aspect ?? looks.length) === undefined
  const isSmaller = made.length < before.length && made.every((id) => before.includes(id))
  const isOfAll = before.length - made.length === 1 || SEVERAL.test(text)
  if (!isOnlyBack || !isSmaller || !isOfAll) return undefined
  return {
    ...arranged(there, before, facts),
    latest: { ...latest, acts: ['tool'], isChange: false },
  }
}

/** "The first two square, the upright ones can go": where clips would only go, what was ordered of others is lost. */
export function losesShape(there: Wish, { said }: Latest, facts: Facts): boolean {
  const parts = partsSaidIn(said, said.passages, presentOf(there, facts))
  return (
    parts.some(({ read }) => read.subjects.includes('delete')) &&
    parts.some(({ read }) => read.looks.aspect && !read.subjects.includes('delete'))
  )
}
