import type { Outcome } from '@kavrix/request-reader'

import { isLength, lengthNamed, namesPartOfClip, readingOf } from '../../../requests/index.ts'
import type { ToldStory } from '../../../runs/brief.ts'
import { ofUnknown } from '../clip-set/arranged.ts'
import { earlierIn } from '../clip-set/clips-gone.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { asChange } from '../open-plan/open-plan.ts'
import { withOthersFor } from '../told-stories/told-clips.ts'
import { formOf, type Latest, type Wish } from '../wish.ts'
import { withBackPlanned } from './back/with-back-planned.ts'
import { withClipsBack } from './back/with-clips-back.ts'
import { goneAskedFor } from './gone-asked.ts'
import { namedThere } from './named/named-there.ts'
import { lengthsOfNew } from './named/parts-said.ts'
import { asAsked, isOnlyInquiry } from './only-inquiry.ts'
import { withOnlyKept } from './only-kept.ts'
import { withOnlyThose } from './only-those.ts'
import { afterMessage } from './outcomes/after-message.ts'
import { comingIn } from './outcomes/as-counted.ts'
import { inEachShape, shapesOfNew } from './outcomes/each-shape.ts'
import { otherWaysOf } from './outcomes/other-ways.ts'
import { inPlace, unchanged, wishWith } from './plan-wanted.ts'
import { changingBy } from './shown/changes-wanted.ts'
import { kindLikened, withoutLikened } from './shown/kind-likened.ts'
import { withLengthOfAll } from './shown/length-of-all.ts'
import { lengthOfNext } from './shown/length-of-next.ts'
import { isPlanned, withLookOfPlan } from './shown/look-of-plan.ts'
import { asLooking, withLooksSaid } from './shown/looks-said.ts'
import { newStories, withNames } from './shown/new-stories.ts'
import { type PartsApart, partsApart, withoutTold } from './shown/parts-apart.ts'
import { secondVersions } from './shown/second-versions.ts'
import { withShapeOfNew } from './shown/shape-of-new.ts'
import { losesShape } from './taken-out.ts'
import { asPlanned, isAsBefore, withThere } from './there/as-it-is.ts'
import { entriesFor, type Entry, isOfExtent, newInShapes } from './there/planned-clips.ts'
import { isTold, type Planned } from './there/planned.ts'
import { isUntold, storiesKnown, type Story, thereIn } from './there/stories-known.ts'
import {
  isOfNoneGoing,
  isOfUnknownGoing,
  isOfUnknownOne,
  isOfUnknownOthers,
  isOfUnknownPerson,
  isOfUnknownPlace,
  orderLeft,
} from './unknown-clips.ts'

/** Said of a plan or of clips, and of none of them */
const OTHER_FORMS = new Set(['summary', 'teaser', 'edit'])

const BY_HAND = /^(?:captions|given|sound|title|frame)$/

/** What is said of anything else than which clips there are, and what they show */
const isOfOtherKind = ({ said }: Latest): boolean => {
  const { level, family, color, wantsColor, aspect, length } = said.looks
  const isByHand =
    said.subjects.length > 0 &&
    said.subjects.every((subject) => BY_HAND.test(subject)) &&
    said.acts.every((act) => act === 'tool') &&
    (aspect ?? length) === undefined
  return (
    isByHand ||
    said.subjects.some((subject) => subject === 'sequence' || subject === 'join') ||
    [level, family, color, wantsColor, said.credits].some(Boolean)
  )
}

const isUnseen = ({ told }: Planned): boolean => told !== undefined && !isTold(told)

/** A message, what there was when it was written, and the parts of stories that it wants as clips of their own */
type Said = { wish: Wish; there?: Wish; text: string; apart?: ToldStory[] }

const SENTENCES = /(?<=[.!?]\s+)(?=\S)/

/** A plan for what a message makes of the clips */
function planFor(
  wanted: Outcome,
  stories: Story[],
  latest: Latest,
  said: Said,
  facts: Facts,
): Wish {
  const { wish, there, text, apart = [] } = said
  const { present } = presentOf(there ?? wish, facts)
  // Of a first plan, too, an order that names its clips tells by itself how these are to look.
  const isKnown = there !== undefined || namedThere(wish, latest, facts)?.isAll === true
  const sentences = isKnown ? [] : text.split(SENTENCES).map((each) => readingOf(each, present))
  const found = isKnown ? wanted : asLooking(wanted, stories, sentences)
  // "Another version of the ring one, 15 seconds": of finished clips, its own words tell more.
  const isOfMore =
    wish.isDone === true &&
    apart.length + comingIn(found, stories) === 0 &&
    !namesPartOfClip(text) &&
    readingOf(latest.said.text, present).acts.includes('more')
  const changing = { ...changingBy(latest, text, wish, there ?? wish, facts), isOfMore }
  const likened = there && kindLikened(latest.said, there, facts)
  const message = likened ? withoutLikened(latest.said) : latest.said
  const named = withNames(message, found, stories, facts)
  const { after } = named
  const entries = named.stories.flatMap((story, at) =>
    entriesFor(story, after.stories[at]!, changing),
  )
  const { known, aspect } = withShapeOfNew(entries, { latest, wish, there }, facts)
  // Where nobody can tell what is to be cut, that is done by hand.
  const isIdle =
    after.added + apart.length === 0 &&
    after.stories.some(isOfExtent) &&
    known.every(({ becomes }) => becomes === 'kept')
  if (isIdle) return unchanged(wish, { ...latest, acts: ['tool'], isByHand: true })
  const shapes = shapesOfNew(wish, latest, stories, facts)
  const isShaped = shapes.length > 0
  const lasting =
    there &&
    (lengthNamed(lengthsOfNew(latest.said).filter(isLength))?.phrase ??
      lengthOfNext(latest, found, stories, there, facts))
  const news = [
    ...newStories(named.left, after, stories, message, likened).map((told) => ({
      told,
      lasting,
    })),
    ...apart.map((told) => ({ told, isAsLong: true })),
  ].flatMap((each) => newInShapes({ becomes: 'new', aspect, isShaped, ...each }, shapes))
  const isAdded = (entry: Entry): boolean => !isPlanned(entry, wish)
  const all = [...inPlace(known, there), ...news]
  const ofPlan = wish.isDone ? all : withLookOfPlan(all, wish)
  const looking = isKnown ? ofPlan : withLooksSaid(ofPlan, sentences, { wish, isAdded, facts })
  const planned = withLengthOfAll(wish, looking)
  const next = wishWith(planned.wish, planned.entries, stories, latest, facts)
  return next.isArranged && losesShape(wish, latest, facts) ? ofUnknown(wish, latest) : next
}

/** What becomes of all others where a message wants parts of some stories as clips of their own */
function besideParts(rest: string, latest: Latest, stories: Story[], said: Said, facts: Facts) {
  const { wish, there } = said
  const { passages, subjects } = latest.said
  if (!rest || passages.length + subjects.length === 0) return asPlanned(stories)
  // "Leave the first one as it is" speaks of that one, or else of all.
  if (subjects.length === 0 && passages.every(({ mark }) => mark === 'kept')) {
    const { places } = latest.spoken
    const ids = there?.results?.projectIds ?? []
    return withThere(
      stories,
      ({ projectId }) => places.length === 0 || places.includes(ids.indexOf(projectId)),
    )
  }
  return afterMessage(wish, latest, stories, facts) ?? asPlanned(stories)
}

function withParts({ told, rest }: PartsApart, stories: Story[], said: Said, facts: Facts): Wish {
  const latest = changedWish(said.there ?? said.wish, rest, facts).latest!
  const others = besideParts(rest, latest, stories, said, facts)
  const after = withoutTold(others, stories, told)
  return planFor(after, stories, latest, { ...said, text: rest, apart: told }, facts)
}

/**
 * What a message makes of clips that are there or planned: a network tells of each story in which shapes it is to
 * be shown from then on, and how many others there are to be. Nothing where it speaks of anything else. Of
 * several ways to take it, somebody may have chosen one.
 */
export function wishOfClips(
  wish: Wish,
  text: string,
  facts: Facts,
  chosen?: Outcome,
): Wish | undefined {
  const there = thereIn(wish)
  if (formOf(wish) !== 'clips' || (there && formOf(there) !== 'clips')) return undefined
  const stories = storiesKnown(wish, facts)
  // Of a film in which nobody speaks, and of a plan that nobody has looked up, only titles and topics are known.
  const isKnown = stories.some((story) => story.isHeard && !isUntold(story))
  if (!isKnown || (!there && stories.some(({ planned }) => planned.some(isUnseen))))
    return undefined
  const latest = changedWish(there ?? wish, text, facts).latest!
  const gone = goneAskedFor(wish, latest.said.text, facts)
  if (gone)
    return { ...wish, latest: { ...latest, acts: ['chat'], isChange: false, askedFor: gone } }
  const isOfUnknown = [
    isOfUnknownPerson,
    isOfUnknownOthers,
    isOfUnknownGoing,
    isOfNoneGoing,
    isOfUnknownOne,
    isOfUnknownPlace,
  ].some((isSo) => isSo(wish, latest, facts))
  if (wish.isDone && isOfUnknown)
    return { ...ofUnknown(wish, latest), order: orderLeft(latest.said) }
  const withRest = (earlier: Wish, rest: string) => wishOfClips(earlier, rest, facts)
  const back = wish.isDone
    ? (withClipsBack(wish, latest, facts, withRest) ?? withOnlyKept(wish, latest, facts))
    : withBackPlanned(wish, latest, facts, withRest)
  if (back) return back
  if (isOfOtherKind(latest)) return undefined
  // "A short version of it, too" is no summary of the film.
  const second = isOnlyInquiry(wish, latest, facts)
    ? undefined
    : secondVersions(wish, latest, stories, facts)
  if (second) return wishWith(wish, inPlace(second, there), stories, asChange(latest), facts)
  if (latest.acts.some((act) => OTHER_FORMS.has(act))) return undefined
  if (isOnlyInquiry(wish, latest, facts)) return unchanged(wish, asAsked(latest))
  const apart = partsApart(latest, wish, stories, facts)
  if (apart) {
    const next = withParts(apart, stories, { wish, there, text }, facts)
    return { ...next, ways: { from: wish, text, others: [] } }
  }
  const only = withOnlyThose(wish, latest.said.text, facts)
  if (only) return wishWith(wish, only, stories, asChange(latest), facts)
  const refused = withOthersFor(wish, text, facts)
  if (refused) return refused
  const found = afterMessage(wish, latest, stories, facts)
  // Whoever asks again when that is known gets the answer.
  if (!found) return unchanged(wish, latest)
  const likeliest = inEachShape(found, wish, latest, stories, facts)
  // A clip may have been deleted since it was offered.
  const isChosen = chosen?.stories.length === stories.length
  const after = isChosen ? chosen : likeliest
  const others = isChosen ? [] : otherWaysOf(likeliest, stories, facts)
  const next = isAsBefore(after, stories)
    ? unchanged(wish, latest)
    : planFor(after, stories, latest, { wish, there, text }, facts)
  return { ...next, ways: { from: wish, text, others } }
}

/** The clips that somebody has chosen of those that went, and all else that they had ordered when they were asked which */
export function wishOfChosenBack(asked: Wish, places: number[], facts: Facts): Wish | undefined {
  const there = thereIn(asked)
  if (!asked.order || !there) return undefined
  const { length } = there.results!.projectIds
  // They are counted behind those that are there.
  const chosen = earlierIn(there).filter((_, at) => places.includes(length + at))
  if (chosen.length < places.length) return undefined
  const latest = { ...changedWish(there, asked.order.text, facts).latest!, said: asked.order }
  return withClipsBack(
    there,
    latest,
    facts,
    (earlier, rest) => wishOfClips(earlier, rest, facts),
    chosen,
  )
}
