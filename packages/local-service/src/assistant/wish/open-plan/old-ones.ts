import { clipsThat, isMade, type PlannedClip } from '../../../runs/brief.ts'
import { filled, REPLIES } from '../../replies.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { resultIn } from '../finished-clips/clips-there.ts'
import { isKeepingOld, withoutAsWell } from '../finished-clips/versions-kept.ts'
import { changedWish } from '../message/changed-wish.ts'
import { placesAbout } from '../named-clips/clips-about.ts'
import type { Offer } from '../offer.ts'
import { formOf, type Wish } from '../wish.ts'
import { asChange } from './open-plan.ts'

const { ways } = REPLIES.buttons
const MOST_TITLES = 3

const isInPlace = ({ becomes, isBeside }: PlannedClip): boolean =>
  becomes === 'changed' && !isBeside

/** The clips that would stay as well, or else go, if a plan did the opposite with those that it changes */
function turnedIn({ clips = [] }: Pick<Wish, 'clips'>): { ids: string[]; isBeside: boolean } {
  const inPlace = clips.filter(isInPlace)
  const ids =
    inPlace.length > 0 ? inPlace.map((each) => each.projectId!) : clipsThat({ clips }, 'changed')
  return { ids: [...new Set(ids)], isBeside: inPlace.length > 0 }
}

/** What a button says that turns this: a plan for finished clips either keeps the old ones, or doesn't. */
export function oldOnesOffer(plan: Pick<Wish, 'clips'>, wish: Wish): Offer | undefined {
  const { ids, isBeside } = turnedIn(plan)
  const titles = [...new Set(ids.map((id) => resultIn(wish, id)?.title ?? ''))]
  if (ids.length === 0 || titles.includes('')) return undefined
  const names =
    ids.length > MOST_TITLES
      ? ways.ones
      : new Intl.ListFormat('en').format(titles.map((title) => `“${title}”`))
  const label = filled(isBeside ? ways.beside : ways.instead, { titles: names })
  return { label, reply: label, way: 'old' }
}

function withTurned(
  plan: Wish,
  ids: string[],
  isBeside: boolean,
  text: string,
  facts: Facts,
): Wish {
  const clips = plan.clips!.map((clip) =>
    isMade(clip) && ids.includes(clip.projectId!)
      ? { ...clip, isBeside: isBeside || undefined }
      : clip,
  )
  const read = asChange(changedWish(plan.before!, text, facts).latest!)
  const said = {
    ...read.said,
    subjects: [],
    passages: [],
    looks: { ...read.said.looks, aspect: undefined, length: undefined },
  }
  return { ...plan, clips, latest: { ...read, said, isOfPlanned: true } }
}

const isOpen = ({ isDone, before, clips }: Wish): boolean =>
  !isDone && before?.isDone === true && turnedIn({ clips }).ids.length > 0

/** A plan that keeps the old ones where it did not, or the other way round */
export function withOldTurned(plan: Wish, text: string, facts: Facts): Wish | undefined {
  const { ids, isBeside } = turnedIn(plan)
  return isOpen(plan) ? withTurned(plan, ids, isBeside, text, facts) : undefined
}

/** "Please keep the old version as well": whatever a plan changes comes beside what it is made of. */
export function withOldKept(plan: Wish, text: string, facts: Facts): Wish | undefined {
  if (!isOpen(plan) || formOf(plan) !== 'clips' || !isKeepingOld(text)) return undefined
  const { ids, isBeside } = turnedIn(plan)
  if (!isBeside) return undefined
  const { projectIds } = plan.before!.results!
  const named = placesAbout(withoutAsWell(text), presentOf(plan.before!, facts)).map(
    (at) => projectIds[at]!,
  )
  const meant = ids.filter((id) => named.includes(id))
  return withTurned(plan, meant.length > 0 ? meant : ids, true, text, facts)
}
