import {
  type Act,
  askedOf,
  type PlanLine,
  type Present,
  type Reading,
} from '../../../requests/index.ts'
import { markedIn } from '../marked.ts'
import { furtherIn } from '../measures/clip-count.ts'

/** Further clips beside those that there are, others in the place of some, or the same, made differently. */
export function momentsIn(said: Reading, { state }: Present) {
  const does = (act: Act): boolean => said.acts.includes(act)
  const isMore = furtherIn(markedIn(said)) !== undefined || does('more')
  const isOthers = does('others')
  return { isMore, isOthers, isOfNewClips: state === 'made' && (isMore || isOthers) }
}

/** Whether moments are wanted that were not shown, or the same again. */
export function momentLinesOf(request: string, isMade: boolean, isNew: boolean): PlanLine[] {
  if (isNew) return [['Moments', 'others']]
  return isMade && askedOf(request).isMore ? [['Moments', 'the same']] : []
}
