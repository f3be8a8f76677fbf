import { firstOrderOf, shapeOfPlace } from '../../requests/index.ts'
import type { PlannedClip } from '../../runs/brief.ts'
import type { Facts } from './facts.ts'
import { USUAL_TEASER } from './named-clips/teasers-ordered.ts'
import { joinedPlans } from './open-plan/joined-plans.ts'
import type { Wish } from './wish.ts'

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
