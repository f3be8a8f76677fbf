import type { ClipsAfter, Outcome } from '@kavrix/request-reader'

import { countNamed } from '../../../../requests/index.ts'
import type { Latest } from '../../wish.ts'
import type { Story } from '../there/stories-known.ts'

/** What is less likely than that isn't meant, however many clips somebody has counted. */
export const MOST_LACK = 5

/** How many clips come beside those that are there */
export const comingIn = ({ stories: after, added }: Outcome, stories: Story[]): number =>
  after.reduce(
    (sum, { shapes }, at) => sum + Math.max(0, shapes.length - stories[at]!.clips.length),
    added,
  )

/** "Two more" */
export function furtherCounted({ said }: Latest): number | undefined {
  const [further, other] = said.passages.filter(({ mark }) => mark === 'further')
  return further && !other ? countNamed(further.text) : undefined
}

/** Whoever counts new clips gets so many: of all that a message may mean, the likeliest that has them */
export function asCounted(
  after: ClipsAfter,
  count: number | undefined,
  stories: Story[],
): ClipsAfter {
  if (!count || comingIn(after, stories) === count) return after
  const other = after.others.find(
    (each) => each.lack < MOST_LACK && comingIn(each, stories) === count,
  )
  return other ? insteadOf(after, other) : after
}

/** "Others, please": where all go and nobody has said how many come, as many do. */
export function asManyAsGo(
  after: ClipsAfter,
  { acts, said }: Latest,
  stories: Story[],
): ClipsAfter {
  const there = stories.reduce((sum, { clips }) => sum + clips.length, 0)
  const isAnyLeft = after.stories.some(
    ({ shapes }, at) => shapes.length > 0 && stories[at]!.clips.length > 0,
  )
  const isCounted = said.passages.some(({ mark }) => mark === 'further' || mark === 'count')
  if (!acts.includes('others') || after.added === 0 || isAnyLeft || isCounted) return after
  return { ...after, added: after.added + Math.max(0, there - comingIn(after, stories)) }
}

/** With another outcome in the place of the one that a message was taken for, which it may still mean */
export const insteadOf = (
  { others, ...taken }: ClipsAfter,
  other: ClipsAfter['others'][0],
): ClipsAfter => ({
  ...other,
  others: [{ ...taken, lack: 0 }, ...others.filter((each) => each !== other)],
})
