import { firstOrderOf } from '../../../requests/index.ts'
import type { JoinedClip } from '../../../runs/brief.ts'
import type { Facts } from '../facts.ts'
import { isOfSeveral } from '../named-clips/clips-about.ts'
import type { Wish } from '../wish.ts'
import { compilationMeant, compiledOf, type Together } from './compilations-ordered.ts'
import { compilationIn, type CompilationOrdered, isTeaser } from './compilations.ts'
import type { Joinable } from './joinable-clips.ts'
import { strongestCounted } from './listed/names-listed.ts'
import { eachOnce, joinsNamed } from './stories-found.ts'
import { storyNamesIn, wantsStoriesTogether } from './stories-ordered.ts'

const isSought = ({ sought }: JoinedClip): boolean => sought !== undefined

/** "One video of the best moments" */
const STRONGEST: CompilationOrdered = { kind: 'bestOf', count: 1, isFurther: false, behind: '' }

/** "One long clip out of the 3 best stories" */
export function strongestIn(order: string): Together | undefined {
  const count = strongestCounted(order)
  const joins: JoinedClip[] = [{ title: '', parts: [], sought: count }]
  return count ? { order, joins, isNamed: false, compilation: STRONGEST } : undefined
}

/**
 * What an order puts together of stories that no clip shows yet: the best of them, or those that a first message names.
 * Nothing where it wants something else.
 */
export function togetherIn(
  order: string,
  known: Joinable,
  plan: Wish,
  facts: Facts,
): Together | Together[] | undefined {
  const compilation = compilationMeant(order, plan, facts)
  const compiled = compilation && compiledOf(order, compilation, known, plan, facts)
  if (compiled || (compilation && isTeaser(compilation))) return compiled
  if (!wantsStoriesTogether(order)) return undefined
  // "The best of the bee lady" is whatever she tells.
  const { about, form } = firstOrderOf(order)
  const names = about.length === 0 ? [] : storyNamesIn(order)
  if (names.length === 0 && form !== 'summary') return undefined
  // Beside clips, "3 sad stories in a row" are others than these.
  if (plan.goal && !(names.length > 0 && names.every(({ text }) => isOfSeveral(text))))
    return undefined
  const joins = eachOnce(joinsNamed(order, names, known, facts))
  const isNamed = names.length > 0
  const kind = compilationIn(order) ?? (isNamed ? undefined : STRONGEST)
  return joins.some(isSought) ? { order, joins, isNamed, compilation: kind } : undefined
}
