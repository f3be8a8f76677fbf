import { clipsAfter, kindsWanted } from '@kavrix/request-reader'

import {
  askedOf,
  isLength,
  kindAndSubjectIn,
  type MarkedPassage,
  namesPartOfClip,
  type Reading,
} from '../../../requests/index.ts'
import type { Facts } from '../facts.ts'
import { firstWishOf } from '../message/first-wish.ts'
import { formOf, type Wish } from '../wish.ts'
import {
  asCounted,
  asNamed,
  namedInTurn,
  withAllOrdered,
  withEachNamed,
} from './outcomes/as-counted.ts'
import { inEachShape, shapesOfNew } from './outcomes/each-shape.ts'
import { withoutRefused } from './outcomes/without-refused.ts'
import { wishWith } from './plan-wanted.ts'
import { changingBy } from './shown/changes-wanted.ts'
import { mostOf } from './shown/look-of-plan.ts'
import { asLooking, withLooksSaid } from './shown/looks-said.ts'
import { newStories, withNames } from './shown/new-stories.ts'
import { knownBy } from './there/known-stories.ts'
import { entriesFor, type Entry, newInShapes } from './there/planned-clips.ts'
import { storiesKnown } from './there/stories-known.ts'

/** What is said of all lengths stands in the order itself. */
const withoutLength = (said: Reading): Reading => ({
  ...said,
  looks: { ...said.looks, length: undefined },
  passages: said.passages.filter((each) => !isLength(each)),
})

/** "The crystal as a clip of its own" wants all of its story. */
const OF_ITS_OWN =
  / (?:as|in) (?:(?:an?|one) (?:clip|video|one) (?:of|on) its own|its own (?:clip|video)|a separate (?:clip|video))\b| on (?:its|their|his|her) own\b/gi

export const withoutOwnClips = (text: string): string =>
  namesPartOfClip(text) ? text : text.replaceAll(OF_ITS_OWN, '')

/** "Two funny ones", "4 clips, stuff that went wrong in the lab": whatever comes closest to that, no name tells */
const isOnlyOfKinds = ({ passages }: Reading, count = 1): boolean => {
  const wanted = passages.filter(({ mark }) => mark === 'wanted')
  const isKind = ({ text }: MarkedPassage): boolean =>
    kindsWanted(text).length > 0 || (count > wanted.length && kindAndSubjectIn(text) !== undefined)
  return wanted.length > 0 && wanted.every(isKind)
}

/**
 * What a first order wants of the stories that a film tells, once somebody has listened to it. Nothing where it
 * names none of them: then any will do.
 */
export function wishOfFirstClips(earlier: Wish, written: string, facts: Facts): Wish | undefined {
  const text = withoutOwnClips(written)
  const first = firstWishOf(earlier, text, facts)
  const { latest } = first
  if (!latest || (first.goal && formOf(first) !== 'clips')) return undefined
  if (isOnlyOfKinds(latest.said, first.count)) return undefined
  const wish: Wish = { ...first, goal: 'CLIPS' }
  // Nothing is planned yet.
  const all = storiesKnown({ ...wish, isDone: true }, facts).filter(({ isHeard }) => isHeard)
  if (all.length === 0) return undefined
  const known = knownBy(all, latest.text, [], facts)
  const found = known && clipsAfter(latest.text, [], known, false)
  const count = first.isCountOpen ? namedInTurn(latest.said) : first.count
  const counted = found && asNamed(asCounted(found, count, all), latest.said, all)
  const meant = counted && withEachNamed(counted, latest.said, all)
  const ofEach = shapesOfNew(wish, latest, all, facts)
  const isOfAny = meant?.stories.every(({ shapes }) => shapes.length === 0)
  if (!meant || (isOfAny && ofEach.length === 0)) return undefined
  const { said } = latest
  const wanted = inEachShape(withoutRefused(meant, all, said), wish, latest, all, facts)
  const outcome = withAllOrdered(asLooking(wanted, all, [said]), count, said, all)
  const { stories, after, left } = withNames(said, outcome, all, facts)
  const changing = changingBy(latest, text, wish, wish, facts)
  const entries = stories.flatMap((story, at) => entriesFor(story, after.stories[at]!, changing))
  // A length that the order wants of all clips is told once.
  const isOfAll = askedOf(wish.request).length !== undefined
  const ofAll = first.aspect === 'own' ? undefined : first.aspect
  const aspect = ofAll ?? mostOf(entries.flatMap((entry) => entry.aspect ?? []))
  const named = entries.map((entry): Entry => ({
    ...entry,
    aspect: entry.isShaped ? entry.aspect : aspect,
    lasting: isOfAll ? undefined : entry.lasting,
  }))
  const news = newStories(left, after, stories, said).flatMap((told) =>
    newInShapes({ becomes: 'new', aspect, told, isShaped: ofEach.length > 0 }, ofEach),
  )
  const plan = { wish, isAdded: () => true, facts }
  const planned = withLooksSaid([...named, ...news], [withoutLength(said)], plan)
  return {
    ...wishWith(wish, planned, stories, latest, facts),
    last: undefined,
    ways: { from: earlier, text, others: [] },
  }
}
