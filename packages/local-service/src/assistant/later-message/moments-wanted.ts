import {
  type Act,
  askedOf,
  type MarkedPassage,
  type PlanLine,
  type Present,
  type Reading,
} from '../../requests/index.ts'
import { furtherIn } from './clip-count.ts'
import { markedIn } from './marked.ts'

/** "And the layoff one", where one clip is planned, about something else */
function wantsClipBeside(
  { text, passages, struck }: Reading,
  request: string,
  { state, count }: Present,
) {
  const isNamed = askedOf(request).wanted.length > 0 && struck.length === 0
  const isClip = (each: MarkedPassage): boolean =>
    each.mark === 'wanted' &&
    (/^the one\b/i.test(each.text) || /^ ones?\b/i.test(text.slice(each.start + each.text.length)))
  return state === 'plan' && count === 1 && isNamed && passages.some(isClip)
}

/** Further clips beside those that there are, others in the place of some, or the same, made differently. */
export function momentsIn(said: Reading, request: string, present: Present) {
  const does = (act: Act): boolean => said.acts.includes(act)
  // "More about the failures, less about the money" wants as many.
  const isMore =
    furtherIn(markedIn(said)) !== undefined ||
    (does('more') && !does('change')) ||
    wantsClipBeside(said, request, present)
  const isOthers = does('others')
  return { isMore, isOthers, isOfNewClips: present.state === 'made' && (isMore || isOthers) }
}

/** Whether moments are wanted that were not shown, or the same again. */
export function momentLinesOf(request: string, isMade: boolean, isNew: boolean): PlanLine[] {
  if (isNew) return [['Moments', 'others']]
  return isMade && askedOf(request).isMore ? [['Moments', 'the same']] : []
}
