import { clipsThat, type PlannedClip } from '../runs/brief.ts'
import { joinedPlans } from './joined-plans.ts'
import { changedWish } from './later-message/changed-wish.ts'
import { type Facts, wantsOthers, type Wish } from './wish.ts'

const isDeletion = ({ latest }: Wish): boolean =>
  latest!.acts.includes('tool') && latest!.said.subjects.includes('delete')

/** "Bin that one": nothing stands in its place but what comes next. */
function withoutThose(there: Wish, { latest }: Wish): Wish {
  const { projectIds } = there.results!
  const gone = latest!.spoken.places.map((at) => projectIds[at]!)
  const clips = there.made!.map((projectId): PlannedClip => {
    return { projectId, becomes: gone.includes(projectId) ? 'replaced' : 'kept' }
  })
  return { ...there, latest, clips, count: 0, before: there, from: there, open: 'changed' }
}

const withoutNew = (plan: Wish): Wish => ({
  ...plan,
  clips: plan.clips!.filter(({ becomes }) => becomes !== 'new'),
  count: clipsThat(plan, 'changed').length,
})

/** What an order does behind another one, where it names no clip itself. */
function behind(before: Wish, next: Wish): Wish {
  const { acts, said } = next.latest!
  // "And get me two new ones" leaves all others as they are.
  if (wantsOthers({ acts })) {
    const clips = next.clips!.map((clip): PlannedClip => ({ ...clip, becomes: 'kept' }))
    return { ...next, clips }
  }
  // "The second one square and wide"
  const { aspect } = said.looks
  if (!aspect || aspect === 'own') return next
  const clips = before.clips!.map((clip): PlannedClip => {
    return clip.becomes === 'changed' ? { ...clip, aspect, isBeside: true } : clip
  })
  return { ...before, clips, latest: next.latest }
}

/**
 * What several orders of one message do to finished clips, each read as if it had been sent alone.
 * Nothing where they lead to no plan together.
 */
export function wishOfOrders(
  there: Wish,
  text: string,
  orders: string[],
  facts: Facts,
  wishAfter: (earlier: Wish, order: string) => Wish,
): Wish | undefined {
  const read: Wish[] = []
  const plans: Wish[] = []
  for (const order of orders) {
    const spokenOf = plans.at(-1)?.latest?.spoken.places
    const wish = wishAfter({ ...there, spokenOf }, order)
    if (wish.again) return undefined
    read.push(wish)
    const own = isDeletion(wish) ? withoutThose(there, wish) : wish
    if (own.open !== 'changed' || !own.clips) continue
    const before = plans.at(-1)
    if (!before || own.latest!.spoken.isOfSome) plans.push(own)
    else {
      // "The third is dull, get me another"
      if (own.latest!.acts.includes('others')) plans.splice(-1, 1, withoutNew(before))
      plans.push(behind(before, own))
    }
  }
  if (plans.length === 0) return undefined
  const plan = plans.reduce((all, next) => joinedPlans(all, next, facts))
  const { latest } = changedWish(there, text, facts)
  const acts = [...new Set(read.flatMap((wish) => wish.latest!.acts))]
  const places = [...new Set(read.flatMap((wish) => wish.latest!.spoken.places))]
  return {
    ...plan,
    spokenOf: places,
    latest: {
      ...latest!,
      acts,
      said: { ...latest!.said, acts },
      spoken: { isOfSome: places.length > 0, places, count: places.length },
      isByHand: false,
      isChange: true,
      doubted: [],
      missed: undefined,
      inDoubt: undefined,
    },
  }
}
