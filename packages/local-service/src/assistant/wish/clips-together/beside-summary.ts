import type { Compilation } from '@kavrix/service-records'

import { firstOrderOf, type Form } from '../../../requests/index.ts'
import type { PlannedClip } from '../../../runs/brief.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { formOf, type Wish } from '../wish.ts'
import { compilationIn, isTeaser, teaserCount, USUAL_TEASER } from './compilations.ts'
import type { JoinOrder } from './listed/join-order.ts'
import { namesListedIn } from './listed/names-listed.ts'
import { ordersCut } from './listed/orders-cut.ts'
import { joinsShownIn } from './put-together.ts'
import { wantsOwnClip } from './stories-ordered.ts'

/** What an open plan shows that sums up its film, or makes a teaser of it, as a clip that is put together of that */
export function clipSummingUp(plan: Wish, facts: Facts): PlannedClip | undefined {
  const [shown, other] = plan.foreseen ?? []
  if (!shown || other) return undefined
  const joins = joinsShownIn(shown.parts, facts)
  if (joins.length < 2) return undefined
  const compilation = compilationIn(plan.request)?.kind ?? (formOf(plan) as Compilation)
  const phrase = firstOrderOf(plan.request).length?.phrase
  // Without one of its stories, it is no shorter than somebody has wanted.
  const isLasting = phrase && (isTeaser({ kind: compilation }) || phrase.startsWith('up to'))
  const look = isLasting ? { lasting: phrase } : { isAsLong: true }
  return { becomes: 'joined', joins, aspect: shown.aspect, compilation, ...look }
}

/** "And a teaser, too", beside a summary */
function wantsOtherKind(line: string, form: Form): boolean {
  const ordered = compilationIn(line)
  return ordered !== undefined && isTeaser(ordered) !== (form === 'teaser')
}

/**
 * A plan that sums up its film, or makes a teaser of it, once a message wants something beside that, or names the stories
 * that it is to show: what it makes is one of its clips.
 */
export function besideSummary(plan: Wish, line: string, facts: Facts): Wish | undefined {
  const [shown] = plan.foreseen ?? []
  const form = formOf(plan)
  const isOfFilm = form === 'summary' || form === 'teaser'
  if (plan.isDone || !shown || !isOfFilm || thereIn(plan)) return undefined
  const { links, aspect, level, family, color } = plan
  const start: Wish = { request: '', links, aspect, level, family, color }
  const isListed = ({ text }: JoinOrder): boolean => namesListedIn(text).length > 1
  if (ordersCut(line).joined.some(isListed)) return { ...start, off: plan }
  const isOfClip = wantsOwnClip(line) && firstOrderOf(line).form === 'clips'
  if (!isOfClip && !wantsOtherKind(line, form)) return undefined
  const own = clipSummingUp(plan, facts)
  const base: Wish = { ...start, request: '1 clip', goal: 'CLIPS', count: 1 }
  const { about, length } = firstOrderOf(plan.request)
  // A teaser about one story is a short clip of that, and any other one shows several beside clips.
  if (!own && about.length > 0)
    return {
      ...base,
      shows: plan.shows?.map((each) => ({ ...each, isExact: true, isMeant: true })),
    }
  const strongest: PlannedClip = {
    becomes: 'joined',
    joins: [{ title: '', parts: [], sought: teaserCount(length?.bestMs) }],
    lasting: length?.phrase ?? USUAL_TEASER,
    aspect: shown.aspect,
    compilation: compilationIn(plan.request)?.kind ?? form,
  }
  return { ...base, clips: [own ?? strongest] }
}
