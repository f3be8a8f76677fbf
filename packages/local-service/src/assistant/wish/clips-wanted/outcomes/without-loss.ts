import type { ClipsAfter, Outcome } from '@kavrix/request-reader'

import { namesPartOfClip } from '../../../../requests/index.ts'
import { type Latest, wantsOthers } from '../../wish.ts'
import { asPlanned, isAsBefore } from '../there/as-it-is.ts'
import type { Story } from '../there/stories-known.ts'

const takesOut = ({ stories: after }: Outcome, stories: Story[]): boolean =>
  stories.some(({ clips }, at) => clips.length > 0 && after[at]!.shapes.length === 0)

/** "That sentence should be in it again" speaks of what a clip says: none goes for it, whatever else it may mean. */
export function withoutLoss(after: ClipsAfter, latest: Latest, stories: Story[]): ClipsAfter {
  const { subjects, text } = latest.said
  const isOfSentences =
    (subjects.includes('cut') || namesPartOfClip(text)) && !subjects.includes('delete')
  if (!isOfSentences || wantsOthers(latest)) return after
  const others = after.others.filter((each) => !takesOut(each, stories))
  if (!takesOut(after, stories)) return { ...after, others }
  const other = others.find((each) => !isAsBefore(each, stories))
  return other
    ? { ...other, others: others.filter((each) => each !== other) }
    : { ...asPlanned(stories), others }
}
