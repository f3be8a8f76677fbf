import { isDeepStrictEqual } from 'node:util'

import type { PlannedClip } from '../../../runs/brief.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'
import { namedIn } from './compilation-planned.ts'
import { wishCorrected } from './corrected-wish.ts'

/** Whether they show the same, perhaps in two shapes */
const isSame = (one: PlannedClip, other: PlannedClip): boolean =>
  one.compilation === other.compilation && isDeepStrictEqual(one.joins, other.joins)

/** What a message corrects of a clip that a plan puts together: "without the van in the teaser" leaves the best-of as it is. */
export function wishOfOneCorrected(plan: Wish, line: string, facts: Facts): Wish | undefined {
  const joined = plan.isDone ? [] : (plan.clips ?? []).filter(({ joins }) => joins)
  const { places, said } = namedIn(
    line,
    joined.map(({ compilation }) => compilation),
  )
  const own = joined[places[0] ?? 0]
  const others = joined.filter((clip) => !isSame(clip, own!))
  const alone = {
    ...plan,
    clips: plan.clips?.filter((clip) => !others.includes(clip)),
    count: plan.count && plan.count - others.length,
  }
  const next = wishCorrected(others.length > 0 ? alone : plan, said, facts)
  if (!next || others.length === 0) return next
  return {
    ...next,
    clips: [...(next.clips ?? []), ...others],
    count: (next.count ?? 0) + others.length,
  }
}
