import type { PlannedClip } from '../../../runs/brief.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { isKeepingOld, withoutAsWell } from '../finished-clips/versions-kept.ts'
import { changedWish } from '../message/changed-wish.ts'
import { placesAbout } from '../named-clips/clips-about.ts'
import { formOf, type Wish } from '../wish.ts'
import { asChange } from './open-plan.ts'

const isInPlace = ({ becomes, isBeside }: PlannedClip): boolean =>
  becomes === 'changed' && !isBeside

function withOldOf(ids: string[], plan: Wish, text: string, facts: Facts): Wish {
  const clips = plan.clips!.map((clip) =>
    isInPlace(clip) && ids.includes(clip.projectId!) ? { ...clip, isBeside: true } : clip,
  )
  const read = asChange(changedWish(plan.before!, text, facts).latest!)
  const said = {
    ...read.said,
    subjects: [],
    passages: [],
    looks: { ...read.said.looks, aspect: undefined, length: undefined },
  }
  return { ...plan, clips, latest: { ...read, said, isOfPlanned: true, isOfOldOnes: true } }
}

/** "Please keep the old version as well": whatever a plan changes comes beside what it is made of. */
export function withOldKept(plan: Wish, text: string, facts: Facts): Wish | undefined {
  const { isDone, before, clips = [] } = plan
  const ids = clips.filter(isInPlace).map(({ projectId }) => projectId!)
  const isOpen = !isDone && before?.isDone === true && ids.length > 0
  if (!isOpen || formOf(plan) !== 'clips' || !isKeepingOld(text)) return undefined
  const { projectIds } = before.results!
  const named = placesAbout(withoutAsWell(text), presentOf(before, facts)).map(
    (at) => projectIds[at]!,
  )
  const meant = ids.filter((id) => named.includes(id))
  return withOldOf(meant.length > 0 ? meant : ids, plan, text, facts)
}
