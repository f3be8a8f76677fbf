import {
  type GivenName,
  type IsClip,
  messageLineOf,
  namesGivenIn,
  readingOf,
} from '../../../requests/index.ts'
import { clipsThat } from '../../../runs/brief.ts'
import { uncounted } from '../../../runs/clips/counted-titles.ts'
import { PROJECT_HEADER } from '../../conversation/latest-text.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts, Results } from '../facts.ts'
import { clipsWanted } from '../measures/own-looks.ts'
import { withNames } from '../named-clips/clip-names.ts'
import { aboutIn } from '../named-clips/clips-about.ts'
import { NEW } from '../named-clips/clips-grouped.ts'
import { namesPlace } from '../named-clips/named-clips.ts'
import { presentIn } from '../order-wish.ts'
import { changesPlan, type Wish } from '../wish.ts'
import { IT, ofName, placesCalled, placesGiven, THEM } from './places-titled.ts'
import type { GivenTitle, Titled } from './titled.ts'
import { titlesFound } from './titles-found.ts'

/** "No, …" before a title refuses the last one, and nothing of a plan. */
const ONLY_REFUSING = /^\W*(?:(?:no+|nope|oh|wait|sorry|wrong)\b\W*)+$/i

/** "Undo that", as the button says that takes a title back */
const UNDOING =
  /^\W*(?:(?:no|oh|please|ok|can you)\W+)*(?:undo|revert)(?: (?:that|it|this|the title))?(?: (?:again|please))?\W*$/i

/** How many clips a plan makes that are no other ones */
const comingIn = (plan: Wish): number =>
  clipsWanted(plan).filter(({ becomes }) => becomes === 'new' || becomes === 'joined').length

const NOTHING: Titled = { titles: [], ofUnknown: [], ofPlanned: [], isOnly: true }

/** "The title of the second one is dull": the clip of whose title a message speaks that says nothing else */
function clipTitledIn(text: string, there: Wish, facts: Facts): string | undefined {
  if (!/\btitles?\b/i.test(text)) return undefined
  const { acts, subjects, passages } = readingOf(text, presentIn(there, facts))
  const isOfClause = !/[,;.]\s|\band (?!\d)/i.test(text)
  const isOnly = acts.every((act) => act === 'tool' || (act === 'change' && isOfClause))
  if (!isOnly || subjects.join() !== 'title') return undefined
  const [clip, ...others] = passages.filter(({ mark }) => mark === 'results')
  return others.length === 0 ? (clip?.text ?? 'it') : undefined
}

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
type Beside = { text: string; rest: string; next?: Wish; isOfThere: boolean }

/** "It" is a clip that was named before, the one that the message changes if that is among these. */
function placesOfIt({ name }: GivenName, { text, next }: Beside, there: Wish, facts: Facts) {
  const changed = changedIn(next, there.results!)
  const called = placesCalled(text.slice(0, text.indexOf(name)), there, facts)
  const isOfThese = called.length === 0 || changed.some((at) => called.includes(at))
  return isOfThese ? changed : called.slice(-1)
}

/** Which clips get the names that a message gives: finished ones at once, and new ones with the plan that makes them */
function titledBy(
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
    const own = IT.test(each.clip) ? placesOfIt(each, beside, there, facts) : []
    const called = own.length > 0 ? own : placesGiven(each.clip, rest, there, facts)
    const places = each.isNew ? [] : ofName(each, called)
    const isUnknown = places.length === 0
    if (ofNew.includes(each) || (isUnknown && !plan.isDone && comingIn(plan) > 0))
      return { ...titled, ofPlanned: [...titled.ofPlanned, each] }
    if (isUnknown) return { ...titled, ofUnknown: [...titled.ofUnknown, each.name] }
    const titles = places.map((at): GivenTitle => {
      return { projectId: there.results!.projectIds[at]!, title: each.name }
    })
    return { ...titled, titles: [...titled.titles, ...titles] }
  }, nothing)
}

/** "The goat last, and the ring one needs a better title": whoever is told its number counts the clips as they stand then. */
function placesAfter(places: number[], there?: Wish, next?: Wish): number[] {
  if (!there || !next?.isArranged) return places
  const ids = places.map((at) => there.results!.projectIds[at]!)
  return ids.map((id) => next.made!.indexOf(id)).filter((at) => at >= 0)
}

/** What the rest of a message leads to, which may speak of what it has called something */
type WishAfter = (rest: string, spokenOf?: number[]) => Wish

/** "…, and put it first" */
const GOING_ON =
  /^\W*(?:(?:and|then|also|but|please)\W+)*[\p{L}]+ (?:it|them|that|those|these|this)\b/iu

/** The clips that got a name last, where the rest of the message goes on with these */
function calledIn(
  given: GivenName[],
  rest: string,
  there: Wish,
  facts: Facts,
): number[] | undefined {
  if (!GOING_ON.test(rest)) return undefined
  const clips = given.flatMap(({ clip, isNew }) => (isNew ? [] : clip))
  return clips
    .map((clip) => placesGiven(clip, rest, there, facts))
    .findLast(({ length }) => length > 0)
}

/** Whether words name one of these clips, also by what only comes close to what it tells */
function clipKnownIn(there: Results | undefined, facts: Facts): IsClip {
  if (!there) return () => false
  const clips = withNames(there, facts)
  return (words, isTitled) =>
    isTitled === true || aboutIn(words, [...clips.titles.keys()], clips).length > 0
}

/** With another title for clips that are to have one; nothing where none of their lines will do */
function withTitleFound(
  titled: Titled,
  wanted: Pick<GivenName, 'like'>,
  places: number[],
  { projectIds, titles }: Results,
  facts: Facts,
): Titled | undefined {
  const called = Map.groupBy(places, (at) => uncounted(titles[at]!))
  const found = [...called].map(([title, versions]) => {
    const ids = versions.map((at) => projectIds[at]!)
    return { ids, lines: titlesFound({ projectId: ids[0]!, title }, wanted, facts) }
  })
  if (found.length === 0 || found.some(({ lines }) => lines.length === 0)) return undefined
  const titlesIn = (nth: number): GivenTitle[] =>
    found.flatMap(({ ids, lines }) =>
      lines[nth] ? ids.map((projectId) => ({ projectId, title: lines[nth]!, isNamed: true })) : [],
    )
  const others = places.length === 1 ? [1, 2].flatMap(titlesIn) : undefined
  return { ...titled, titles: [...titled.titles, ...titlesIn(0)], others }
}

/**
 * What a message makes of clips once the titles that it gives them are taken out of it: whatever else reads it never
 * sees these words. Nothing where it gives none.
 */
export function withTitlesGiven(
  earlier: Wish,
  written: string,
  facts: Facts,
  wishAfter: WishAfter,
): Wish | undefined {
  const isUndoing = earlier.isDone && UNDOING.test(written)
  const back = earlier.options?.find(
    ({ reply, titles }) => reply === written || (isUndoing && titles),
  )?.titles
  if (back) return { ...earlier, titled: { ...NOTHING, titles: back, isBack: true } }
  // A clip that is open gets its name with its headline.
  if (PROJECT_HEADER.test(written)) return undefined
  const text = messageLineOf(written)
  const there = thereIn(earlier.baseProject ? (earlier.beside ?? earlier) : earlier)
  const { given, unnamed, rest } = namesGivenIn(text, clipKnownIn(there?.results, facts))
  if (given.length === 0 && unnamed.length === 0) {
    const clip = there && clipTitledIn(text, there, facts)
    if (!clip) return undefined
    const asking = placesGiven(clip, text, there, facts)
    const { titles = [], others = [] } =
      (asking.length === 1 &&
        withTitleFound(NOTHING, { like: text }, asking, there.results!, facts)) ||
      {}
    return { ...earlier, titled: { ...NOTHING, asking, others: [...titles, ...others] } }
  }
  const { acts, passages } = readingOf(rest, presentIn(earlier, facts))
  const isOnly =
    !/\p{L}/u.test(rest) ||
    ONLY_REFUSING.test(rest) ||
    // "The dress stays as it is, just call it …"
    (passages.every(({ mark }) => earlier.isDone && mark === 'kept') &&
      !changesPlan(acts) &&
      !acts.some((act) => /^(?:tool|ask|price|place|state)$/.test(act)))
  const next = isOnly ? undefined : wishAfter(rest, there && calledIn(given, rest, there, facts))
  // "Replace the second, and call the last one …" counts the clips that are there.
  const isOfThere = passages.some((each) => each.mark === 'results' && namesPlace(each.text))
  const titled = titledBy(given, { text, rest, next, isOfThere }, earlier, there, facts)
  const places = titled.titles.map(({ projectId }) => there!.results!.projectIds.indexOf(projectId))
  const spokenOf = places.length > 0 ? places : earlier.spokenOf
  return {
    ...(next ?? { ...earlier, spokenOf }),
    titled: unnamed.reduce<Titled>((all, each) => {
      const called = there && IT.test(each.clip) ? placesCalled(rest, there, facts).slice(-1) : []
      const own = there && !called.length ? placesGiven(each.clip, rest, there, facts) : called
      const found = there ? withTitleFound(all, each, own, there.results!, facts) : undefined
      return found ?? { ...all, asking: placesAfter(own, there, next) }
    }, titled),
  }
}

/** The same before anybody else reads the message, where it says how clips are to be called */
export function withNamesTaken(
  earlier: Wish,
  written: string,
  facts: Facts,
  wishAfter: WishAfter,
): Wish | undefined {
  const there = thereIn(earlier)
  if (!there?.results || PROJECT_HEADER.test(written)) return undefined
  const { given, unnamed } = namesGivenIn(messageLineOf(written), clipKnownIn(there.results, facts))
  return given.length + unnamed.length > 0
    ? withTitlesGiven(earlier, written, facts, wishAfter)
    : undefined
}
