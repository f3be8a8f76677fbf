import { isDeepStrictEqual } from 'node:util'

import type { PlannedClip } from '../../../runs/brief.ts'
import type { WishAfter } from '../each-order.ts'
import type { Facts } from '../facts.ts'
import { formOf, type Wish } from '../wish.ts'
import { isOfLook, namedIn } from './compilation-planned.ts'
import { isTeaser } from './compilations.ts'
import { wishCorrected } from './corrected-wish.ts'
import { joinsShownIn, plannedTogether } from './put-together.ts'

/** Whether they show the same, perhaps in two shapes */
const isSame = (one: PlannedClip, other: PlannedClip): boolean =>
  one.compilation === other.compilation && isDeepStrictEqual(one.joins, other.joins)

/** It speaks of what such a clip shows. */
const OF_CONTENT = /\b(?:without|start\w*|begin\w*|end\w*|(?:of|from|in|into|to) it)\b/i

/** "The summary without the first story", once it is made: the plan for another one in its place, as if that were still open */
function reopened(
  there: Wish,
  line: string,
  facts: Facts,
): { plan: Wish; said: string } | undefined {
  const { results, compilations = {} } = there
  if (!there.isDone || !results || formOf(there) !== 'clips') return undefined
  const kinds = results.projectIds.map((id) => compilations[id])
  const { places, said } = namedIn(line, kinds)
  const [place, other] = places
  if (place === undefined || other !== undefined) return undefined
  if (!OF_CONTENT.test(said) || isOfLook(said, there, facts)) return undefined
  const own = results.projectIds[place]!
  const kind = kinds[place]
  const seconds = Math.round((results.lengthsMs?.[place] ?? 0) / 1_000)
  const clips = results.projectIds.map((projectId): PlannedClip => {
    return { projectId, becomes: projectId === own ? 'replaced' : 'kept' }
  })
  const clip: PlannedClip = {
    becomes: 'joined',
    joins: joinsShownIn(facts.shownIn(own), facts),
    aspect: results.shapes[place],
    compilation: kind,
    ...(isTeaser({ kind }) ? { lasting: `about ${seconds} seconds` } : { isAsLong: true }),
  }
  const plan = { ...there, isDone: undefined, before: there, clips: [...clips, clip], count: 1 }
  return { plan, said }
}

/** What a message corrects of what a finished one shows, where that is all it does */
function wishOfFinished(
  there: Wish,
  line: string,
  facts: Facts,
  wishAfter: WishAfter,
): Wish | undefined {
  const open = reopened(there, line, facts)
  if (!open) return undefined
  const { plan, said } = open
  const next = wishCorrected(plan, said, facts) ?? wishAfter(plan, said)
  const [before] = plannedTogether(plan)
  const [own, other] = plannedTogether(next)
  const isOnly = next.count === 1 && own !== undefined && other === undefined
  return isOnly && !isDeepStrictEqual(own.joins, before!.joins) ? next : undefined
}

/** What a message corrects of a clip that is put together: "without the van in the teaser" leaves the best-of as it is. */
export function wishOfOneCorrected(
  plan: Wish,
  line: string,
  facts: Facts,
  wishAfter: WishAfter,
): Wish | undefined {
  const finished = wishOfFinished(plan, line, facts, wishAfter)
  if (finished) return finished
  const joined = plannedTogether(plan)
  const { places, said } = namedIn(
    line,
    joined.map(({ compilation }) => compilation),
  )
  const own = joined[places[0] ?? 0]
  const others = joined.filter((clip) => !isSame(clip, own!))
  if (others.length === 0) return wishCorrected(plan, said, facts)
  const alone = {
    ...plan,
    clips: plan.clips!.filter((clip) => !others.includes(clip)),
    count: plan.count! - others.length,
  }
  const next = wishCorrected(alone, said, facts)
  return (
    next && {
      ...next,
      clips: [...(next.clips ?? []), ...others],
      count: (next.count ?? 0) + others.length,
    }
  )
}
