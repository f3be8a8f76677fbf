import type { Aspect } from '@kavrix/service-records'

import { messageLineOf, ordersSaidIn, readingOf, shapeIn } from '../../../requests/index.ts'
import { clipsThat, type PlannedClip } from '../../../runs/brief.ts'
import { uncounted } from '../../../runs/clips/counted-titles.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { withNewBeside } from '../each-order.ts'
import type { Facts } from '../facts.ts'
import { isNew } from '../measures/own-looks.ts'
import { EXCHANGING } from '../message/giving-way.ts'
import { namesPlace, placesNamed } from '../named-clips/named-clips.ts'
import type { Wish } from '../wish.ts'

/** "Swap one of the lighthouse ones", "replace the old version" */
const OF_ONE = /\bversions?\b|\bone of\b/i

/** The places of the clips that an order exchanges and calls by nothing but their story; nothing where it does anything else */
function placesExchanged(text: string, there: Wish, facts: Facts): number[] | undefined {
  const clips = presentOf(there, facts)
  const [order, ...others] = ordersSaidIn(text, clips.present).filter((each) =>
    EXCHANGING.test(each),
  )
  if (!order || others.length > 0 || OF_ONE.test(order) || shapeIn(order)) return undefined
  const names = readingOf(order, clips.present).passages.filter(({ mark }) => mark === 'results')
  return names.some((each) => namesPlace(each.text))
    ? undefined
    : names.flatMap((each) => placesNamed(each.text, clips))
}

/** "The flood instead of the lighthouse", which is there upright and wide: both go, and the new one comes in both shapes. */
export function withVersionsReplaced(there: Wish, next: Wish, written: string, facts: Facts): Wish {
  const { isDone, results } = there
  if (!isDone || !results || next.isArranged || next.clips?.filter(isNew).length !== 1) return next
  const { projectIds, titles, shapes } = results
  const titleOf = (id: string) => uncounted(titles[projectIds.indexOf(id)])
  const gone = clipsThat(next, 'replaced').filter((id) => projectIds.includes(id))
  const places = gone.length > 0 ? placesExchanged(messageLineOf(written), there, facts) : undefined
  const named = gone.filter((id) => places?.includes(projectIds.indexOf(id)))
  const stories = new Set((named.length > 0 ? named : places ? gone : []).map(titleOf))
  const ids = projectIds.filter((id) => stories.has(titleOf(id)))
  const own = new Set(ids.map((id): Aspect => shapes[projectIds.indexOf(id)]!))
  if (stories.size !== 1 || own.size !== ids.length || ids.length < 2) return next
  const [shape, ...others] = own
  const clips = next.clips.map((clip): PlannedClip => {
    if (isNew(clip)) return { ...clip, aspect: shape }
    const { projectId } = clip
    return projectId && ids.includes(projectId) ? { projectId, becomes: 'replaced' } : clip
  })
  return others.reduce(withNewBeside, { ...next, clips })
}
