import { setsIn } from '@kavrix/service-records'

import { withPlanLines } from '../../../requests/index.ts'
import type { Brief, PlannedClip } from '../../../runs/brief.ts'
import type { Foreseen } from '../../../runs/foresight/fitted-plan.ts'
import type { StoredConversation } from '../../conversation/conversation-shelf.ts'
import { REPLIES } from '../../replies.ts'
import { areAlike } from '../../wish/clip-set/arranged.ts'
import type { Facts } from '../../wish/facts.ts'
import { formOf, type Wish } from '../../wish/wish.ts'
import type { Draft } from '../reply.ts'
import { briefOf } from './brief-writing.ts'
import { formerTold } from './former-told.ts'
import type { PricedPlans } from './priced-plans.ts'

/** A plan that leaves all clips as they are, for somebody to choose on its card what is to become of them */
function emptyPlanOf(
  there: Wish,
  { media, present }: { media: string[]; present: string[] },
  language: string,
): Brief {
  const { request, results } = there
  const shapes = results?.shapes ?? []
  const own = there.aspect === 'own' ? undefined : there.aspect
  const wish = {
    ...there,
    // Whatever comes in beside a summary, or a whole video, is a clip that tells a story.
    request:
      formOf(there) === 'clips'
        ? request
        : withPlanLines(request, [
            ['As', 'clips'],
            ['About', 'anything'],
          ]),
    aspect: areAlike(shapes) ? (shapes[0] ?? own) : own,
    count: 0,
    isCountOpen: undefined,
    clips: present.map((projectId): PlannedClip => ({ projectId, becomes: 'kept' })),
    shows: undefined,
    refused: undefined,
    baseProject: undefined,
  }
  return briefOf(wish, 'CLIPS', { media }, language)
}

/** Its card, with all that there is to choose from once that was looked up */
export function planToChoose(
  conversation: StoredConversation,
  there: Wish,
  { media, language, foreseen }: { media: string[]; language: string; foreseen?: Foreseen },
  facts: Facts,
  { propose }: Pick<PricedPlans, 'propose'>,
): Draft {
  const present = setsIn(conversation.messages).at(-1) ?? []
  const former = formerTold(conversation, facts)
  const empty = { ...emptyPlanOf(there, { media, present }, language), former }
  const words = { told: [REPLIES.steps.choose] }
  return {
    ...propose(conversation.userId, foreseen?.brief ?? empty, '', words),
    price: undefined,
    planned: { brief: empty, named: { topic: true, place: true } },
  }
}
