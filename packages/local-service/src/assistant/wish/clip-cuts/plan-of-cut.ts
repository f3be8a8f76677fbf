import { tellingStemsIn } from '../../../english/words.ts'
import {
  askedOf,
  type MarkedPassage,
  type PlanLine,
  type Reading,
  withPlanLines,
} from '../../../requests/index.ts'
import type { PlannedClip } from '../../../runs/brief.ts'
import { filled, REPLIES } from '../../replies.ts'
import type { Facts } from '../facts.ts'
import { onlyThose, planFor } from '../finished-clips/plan-for-some.ts'
import type { Latest, Wish } from '../wish.ts'
import type { ClipCut } from './cut-told.ts'

const clipNamed = (place: number): MarkedPassage => {
  const text = filled(REPLIES.which.name, { number: place + 1 })
  return { mark: 'results', text, start: 0, likelihood: 1, contrary: 0 }
}

/** One clip with what somebody wants to hear in it, and the others as they are */
export function planOfCut(
  there: Wish,
  { projectId, cut, added }: ClipCut,
  latest: Latest,
  facts: Facts,
) {
  const place = there.results!.projectIds.indexOf(projectId)
  const looks = { ...latest.said.looks, aspect: undefined, length: undefined, count: undefined }
  const said: Reading = {
    ...latest.said,
    acts: ['change'],
    subjects: [],
    passages: [clipNamed(place)],
    struck: [],
    looks,
  }
  const own: Latest = {
    ...latest,
    acts: said.acts,
    said,
    spoken: { isOfSome: true, places: [place], count: 1 },
    isChange: true,
    isByHand: false,
    missed: undefined,
    inDoubt: undefined,
    doubted: [],
  }
  const meant = onlyThose(there, [projectId], own, facts)
  // Whoever wants it in there wants to hear it, whatever was to stay out, and wherever it is said.
  const named = tellingStemsIn(added)
  const { barred, places } = askedOf(meant.request)
  const letIn = [
    ...barred.filter(({ stems }) => stems.some((stem) => named.includes(stem))),
    ...places.filter(({ isOut }) => !isOut),
  ].map(({ phrase }): PlanLine => ['Ending', phrase])
  const changed = { ...meant, request: withPlanLines(meant.request, letIn), latest: own }
  const plan = planFor(there, meant, [projectId], changed, own)
  const clips = plan.clips?.map((each): PlannedClip =>
    each.becomes === 'changed' ? { ...each, cut } : each,
  )
  return { ...plan, clips, spokenOf: [place] }
}
