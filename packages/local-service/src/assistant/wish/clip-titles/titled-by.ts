import type { GivenName } from '../../../requests/index.ts'
import { clipsThat } from '../../../runs/brief.ts'
import { uncounted } from '../../../runs/clips/counted-titles.ts'
import type { Facts, Results } from '../facts.ts'
import { clipsWanted } from '../measures/own-looks.ts'
import { withNames } from '../named-clips/clip-names.ts'
import { NEW } from '../named-clips/clips-grouped.ts'
import { placesMentioned } from '../named-clips/clips-mentioned.ts'
import { namesPlace } from '../named-clips/named-clips.ts'
import type { Wish } from '../wish.ts'
import { IT, ofName, placesCalled, placesGiven, THEM } from './places-titled.ts'
import type { GivenTitle, Titled } from './titled.ts'

/** How many clips a plan makes that are no other ones */
export const comingIn = (plan: Wish): number =>
  (plan.isDone ? [] : clipsWanted(plan)).filter(
    ({ becomes }) => becomes === 'new' || becomes === 'joined',
  ).length

export const NOTHING: Titled = { titles: [], ofUnknown: [], ofPlanned: [], isOnly: true }

/** Those names of a message that are given to clips which are still to be made */
function givenToNew(given: GivenName[], plan: Wish | undefined, isCounted: boolean): GivenName[] {
  const count = plan && !plan.isDone ? comingIn(plan) : 0
  if (count === 0) return []
  const isOne = clipsThat(plan!, 'changed').length === 0
  const places = given.filter(({ clip }) => namesPlace(clip))
  // "Two others: call the first one Salt and the second one Pepper"
  const areAll = count > 1 && (isCounted || places.length === count)
  return given.filter(
    ({ clip }) =>
      NEW.test(clip) ||
      (isOne && (IT.test(clip) || THEM.test(clip))) ||
      (areAll && namesPlace(clip)),
  )
}

/** The places of the clips that a message changes, where these are called alike: "it" is that. */
function changedIn(next: Wish | undefined, { projectIds, titles }: Results): number[] {
  if (!next || next.isDone || comingIn(next) > 0) return []
  const places = [...new Set(clipsThat(next, 'changed'))].map((id) => projectIds.indexOf(id))
  const names = new Set(places.map((at) => uncounted(titles[at])))
  return names.size === 1 ? places : []
}

/** A message, also without the names that it gives, and what that leads to, if anything */
export type Beside = { text: string; rest: string; next?: Wish; isOfThere: boolean }

/** Also what is put together of clips that are named */
const BRINGING =
  /\b(?:one|two|three|\d) (?:more|about|with|on)\b|\b(?:add|another|new|together|join|combine|merge|glue)\b|\b(?:into|as|in) (?:one|a single)\b/i

/** "Move the goat down one, rename it “Salt”, and one more": the clip that was named before "it", unless others were ordered there */
function placeBefore({ name }: GivenName, { text }: Beside, there: Wish, facts: Facts): number[] {
  const before = text.slice(0, text.indexOf(name))
  const places = BRINGING.test(before)
    ? []
    : (placesMentioned(before, withNames(there.results!, facts)) ?? [])
  return places.slice(-1)
}

/** "It" is a clip that was named before, the one that the message changes if that is among these. */
function placesOfIt({ name }: GivenName, { text, next }: Beside, there: Wish, facts: Facts) {
  const changed = changedIn(next, there.results!)
  const called = placesCalled(text.slice(0, text.indexOf(name)), there, facts)
  const isOfThese = called.length === 0 || changed.some((at) => called.includes(at))
  return isOfThese ? changed : called.slice(-1)
}

/** Which clips get the names that a message gives: finished ones at once, and new ones with the plan that makes them */
export function titledBy(
  given: GivenName[],
  beside: Beside,
  earlier: Wish,
  there: Wish | undefined,
  facts: Facts,
): Titled {
  const { rest, next, isOfThere } = beside
  const isOnly = next === undefined
  const nothing = { ...NOTHING, isOnly }
  if (!there) return { ...nothing, ofPlanned: given }
  const plan = next ?? earlier
  // "The title of the first one is odd", where nothing was planned yet, is that of a finished clip.
  const open = given.filter(({ isTitled }) => !(isTitled && earlier.isDone))
  const ofNew = givenToNew(open, plan, !isOnly && !isOfThere)
  return given.reduce<Titled>((titled, each) => {
    const before = IT.test(each.clip) ? placeBefore(each, beside, there, facts) : []
    const isOfThat = ofNew.includes(each) && before.length > 0
    const own = isOfThat ? before : IT.test(each.clip) ? placesOfIt(each, beside, there, facts) : []
    const called = own.length > 0 ? own : placesGiven(each.clip, rest, there, facts)
    const places = each.isNew ? [] : ofName(each, called)
    const isUnknown = places.length === 0
    if ((ofNew.includes(each) && !isOfThat) || (isUnknown && !plan.isDone && comingIn(plan) > 0))
      return { ...titled, ofPlanned: [...titled.ofPlanned, each] }
    if (isUnknown) return { ...titled, ofUnknown: [...titled.ofUnknown, each.name] }
    const titles = places.map((at): GivenTitle => {
      return { projectId: there.results!.projectIds[at]!, title: each.name }
    })
    return { ...titled, titles: [...titled.titles, ...titles] }
  }, nothing)
}
