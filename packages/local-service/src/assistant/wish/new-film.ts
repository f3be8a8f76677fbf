import { askedOf, type MarkedPassage, type PlanLine, withPlanLines } from '../../requests/index.ts'
import type { PlannedClip } from '../../runs/brief.ts'
import { keepingOf } from './clip-set/arranged.ts'
import { presentOf } from './clips-spoken-of/present.ts'
import type { Facts } from './facts.ts'
import { changedWish } from './message/changed-wish.ts'
import { firstWishOf } from './message/first-wish.ts'
import { placesNamed } from './named-clips/named-clips.ts'
import { changesPlan, formOf, type Latest, type Wish } from './wish.ts'

/** "The same for this one" points at the film that has just come. */
const THIS_FILM = /\bthis (?:one|film|video)\b/i
const SAME = /\b(?:same|likewise|ditto|again|too|as well|also)\b/i

/** A plan for a film of which there is nothing yet: all clips that are there stay. */
function besideAll(there: Wish, plan: Wish): Wish {
  const isOfClips = formOf(plan) === 'clips' && formOf(there) === 'clips'
  const kept = there.made?.map((projectId): PlannedClip => ({ projectId, becomes: 'kept' }))
  return {
    ...plan,
    ...keepingOf(there),
    newFilms: there.newFilms,
    clips: isOfClips ? kept : undefined,
    before: there,
    isDone: true,
    open: 'changed',
  }
}

/** What was ordered last, of another film: as many, and alike, but no story that only the first one tells. */
export function sameOfNewFilm(there: Wish, latest?: Latest): Wish {
  const { wanted, places } = askedOf(there.request)
  const stories = [...wanted.filter(({ like }) => !like), ...places]
  const ends = stories.map(({ phrase }): PlanLine => ['Ending', phrase])
  const { aspect = there.aspect, level = there.level } = latest?.said.looks ?? {}
  const request = withPlanLines(there.request, ends)
  return besideAll(there, { ...there, request, aspect, level, latest })
}

/** Who says nothing of it wants clips as long and as tight as the others. */
function asBefore(request: string, there: Wish): string {
  const [asked, before] = [askedOf(request), askedOf(there.request)]
  const isAsLong = before.length && !asked.length && !asked.isSummary && !before.isSummary
  return withPlanLines(request, [
    ...(isAsLong ? [['Lasting', before.length!.phrase] satisfies PlanLine] : []),
    ...(before.isPauseless ? [['Taking out', 'pauses'] satisfies PlanLine] : []),
  ])
}

/** Whether a message speaks of clips that are there. */
function namesClips(there: Wish, { said }: Latest, facts: Facts): boolean {
  const clips = presentOf(there, facts)
  const isClip = ({ mark, text }: MarkedPassage): boolean =>
    (mark === 'results' || mark === 'kept') &&
    !THIS_FILM.test(text) &&
    placesNamed(text, clips).length > 0
  return said.passages.some(isClip)
}

/**
 * What is ordered once a further film has come is ordered of that one, as if there was nothing else, unless
 * it speaks of clips that are there.
 */
export function wishOfNewFilm(there: Wish, text: string, facts: Facts): Wish | undefined {
  const latest = changedWish(there, text, facts).latest!
  if (namesClips(there, latest, facts)) return undefined
  const { level, family, color } = there
  // Where one of several clips was made square, a new film has nothing to do with that.
  const aspect = new Set(there.results?.shapes).size > 1 ? undefined : there.aspect
  const first = firstWishOf({ request: '', links: [], aspect, level, family, color }, text, facts)
  const { acts, passages } = first.latest!.said
  const isOrder = first.goal !== undefined && changesPlan(acts) && passages.length > 0
  if (isOrder) return besideAll(there, { ...first, request: asBefore(first.request, there) })
  const isSame = changesPlan(latest.acts) && passages.length === 0 && SAME.test(text)
  return isSame ? sameOfNewFilm(there, { ...latest, acts: ['more'], isByHand: false }) : undefined
}
