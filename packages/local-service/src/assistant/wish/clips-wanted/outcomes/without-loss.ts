import type { ClipsAfter, Outcome } from '@kavrix/request-reader'

import { type Latest, wantsOthers } from '../../wish.ts'
import { asPlanned, isAsBefore } from '../there/as-it-is.ts'
import type { Story } from '../there/stories-known.ts'
import { insteadOf } from './as-counted.ts'

const takesOut = ({ stories: after }: Outcome, stories: Story[]): boolean =>
  stories.some(({ clips }, at) => clips.length > 0 && after[at]!.shapes.length === 0)

/** "That sentence should be in it again" speaks of what a clip says: none goes for it. */
export function withoutLoss(after: ClipsAfter, latest: Latest, stories: Story[]): ClipsAfter {
  const { subjects } = latest.said
  const isOfSentences = subjects.includes('cut') && !subjects.includes('delete')
  if (!isOfSentences || wantsOthers(latest) || !takesOut(after, stories)) return after
  const other = after.others.find((each) => !takesOut(each, stories) && !isAsBefore(each, stories))
  return other ? insteadOf(after, other) : { ...asPlanned(stories), others: after.others }
}
