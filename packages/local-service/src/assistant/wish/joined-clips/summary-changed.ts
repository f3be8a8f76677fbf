import { isDeepStrictEqual } from 'node:util'

import type { JoinedClip } from '../../../runs/brief.ts'
import { asClips } from '../clips-first.ts'
import { clipSummingUp } from '../clips-together/beside-summary.ts'
import { entriesOf } from '../clips-together/planned-entries.ts'
import { unchanged, wishWith } from '../clips-wanted/plan-wanted.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { WishAfter } from '../each-order.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { formOf, type Wish } from '../wish.ts'
import { wishOfJoinedChanged } from './joined-changed.ts'
import { partedBySentences } from './sentences-cut.ts'

/** A summary or a teaser as a clip that is put together of what it shows, planned or finished */
function asPutTogether(summary: Wish, message: string, facts: Facts): Wish | undefined {
  const form = formOf(summary)
  if ((form !== 'summary' && form !== 'teaser') || summary.baseProject) return undefined
  if (summary.isDone) return summary.results && asClips(summary)
  const clip = clipSummingUp(summary, facts)
  if (!clip) return undefined
  const there = thereIn(summary)
  const { links, level, family, color } = summary
  const base: Wish = there
    ? asClips(there)
    : { request: '1 clip', goal: 'CLIPS', links, level, family, color }
  const { latest } = changedWish(summary, message, facts)
  return wishWith(base, [...(there ? entriesOf(base) : []), clip], [], latest!, facts)
}

const joinsOf = ({ clips = [] }: Wish): JoinedClip[] => clips.flatMap(({ joins = [] }) => joins)

/**
 * What a message makes of a summary or a teaser that says which of its stories or sentences are to be shown, and in which
 * order: whatever else that shows stays. Nothing where it may be any others.
 */
export function wishOfSummaryChanged(
  given: Wish,
  message: string,
  facts: Facts,
  wishAfter: WishAfter,
): Wish | undefined {
  const plan = asPutTogether(given, message, facts)
  const next = plan && wishOfJoinedChanged(plan, message, facts, wishAfter)
  if (!next) return undefined
  const joins = joinsOf(next)
  const isChanged = joins.length > 0 && !isDeepStrictEqual(joins, joinsOf(plan))
  if (isChanged || next.clips?.some(({ cut }) => cut)) return next
  // "The first sentence must stay in", where it is
  const isSaid = partedBySentences(message).ofSentences !== '' && !next.latest?.undone
  return isSaid && !given.isDone ? unchanged(given, next.latest!) : undefined
}
