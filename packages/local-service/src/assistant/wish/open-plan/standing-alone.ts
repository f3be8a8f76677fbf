import { clipsThat } from '../../../runs/brief.ts'
import { unchanged } from '../clips-wanted/plan-wanted.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { withNames } from '../named-clips/clip-names.ts'
import { placesAbout } from '../named-clips/clips-about.ts'
import type { Wish } from '../wish.ts'
import { asChange } from './open-plan.ts'

/** "The interview on its own", "the finger one stays alone" */
const ALONE =
  /^\W*(?:(?:and|but|with)\b\W*)?(?<name>(?:(?:the|my|our) )?(?:[\p{L}'’-]+ ){0,2}[\p{L}'’-]+) (?:(?:stays?|staying|remains?|is|(?:should|can) (?:stay|be)|as an?) )?(?:on (?:its|his|her) own|alone|by itself|separate|(?:a )?single(?: clip| one)?)\W*$/iu

/** Whoever wants a clip on its own that is there so, or comes back so, wants nothing of it to change. */
export function wishOfAlone(wish: Wish, text: string, facts: Facts): Wish | undefined {
  const there = thereIn(wish)
  const { name } = ALONE.exec(text)?.groups ?? {}
  if (!name || !there) return undefined
  const planned = wish.isDone ? [] : (wish.clips ?? [])
  const back = planned.flatMap(({ isBack, projectId }) => (isBack && projectId) || [])
  const clips = withNames(facts.resultsOf([...there.results!.projectIds, ...back]), facts)
  const gone = clipsThat({ clips: planned }, 'replaced')
  const places = placesAbout(name, clips)
  const isAlone = (at: number): boolean =>
    !clips.together?.includes(at) && !gone.includes(clips.projectIds[at]!)
  if (places.length === 0 || !places.every(isAlone)) return undefined
  const latest = changedWish(there, text, facts).latest!
  return wish.isDone
    ? unchanged(wish, latest)
    : { ...wish, latest: { ...asChange(latest), isOfPlanned: true } }
}
