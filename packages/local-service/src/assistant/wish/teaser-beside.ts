import { firstOrderOf, isLength, shapeOfPlace } from '../../requests/index.ts'
import type { PlannedClip } from '../../runs/brief.ts'
import type { Facts } from './facts.ts'
import { changedWish } from './message/changed-wish.ts'
import { USUAL_TEASER } from './named-clips/teasers-ordered.ts'
import { joinedPlans } from './open-plan/joined-plans.ts'
import { asChange } from './open-plan/open-plan.ts'
import { formOf, type Wish } from './wish.ts'

/** A plan for clips with a teaser among them: one more, that is short and may show anything. */
export function withTeaser(plan: Wish, order: string, facts: Facts): Wish {
  const { length, said } = firstOrderOf(order)
  const { aspect } = said.looks
  const teaser: PlannedClip = {
    becomes: 'new',
    aspect: (aspect === 'own' ? undefined : aspect) ?? shapeOfPlace(order),
    lasting: length?.phrase ?? USUAL_TEASER,
  }
  const alone = { ...plan, request: '1 clip', count: 1, clips: [teaser], shows: undefined }
  const { from, before, latest } = plan
  return { ...joinedPlans(plan, alone, facts), from, before, latest, teasersOrdered: 1 }
}

/** "And a short teaser for TikTok, too", beside a plan for clips: it has one more. Nothing where a message orders anything else. */
export function withTeaserAdded(plan: Wish, text: string, facts: Facts): Wish | undefined {
  if (plan.isDone || plan.open === 'asked' || formOf(plan) !== 'clips') return undefined
  const latest = changedWish(plan, text, facts).latest!
  const { acts, passages } = latest.said
  const isAdded = acts.includes('more') && acts.includes('teaser') && passages.every(isLength)
  if (!isAdded) return undefined
  const said = { ...latest.said, acts: ['change' as const], subjects: [], passages: [] }
  return {
    ...withTeaser(plan, text, facts),
    latest: { ...asChange(latest), said, beside: undefined, isOfPlanned: true },
    last: { ...plan, last: undefined },
  }
}
