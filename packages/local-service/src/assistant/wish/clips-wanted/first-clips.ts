import { clipsAfter } from '@kavrix/request-reader'

import { askedOf } from '../../../requests/index.ts'
import type { Facts } from '../facts.ts'
import { firstWishOf } from '../message/first-wish.ts'
import { formOf, type Wish } from '../wish.ts'
import { asCounted } from './outcomes/as-counted.ts'
import { wishWith } from './plan-wanted.ts'
import { changingBy } from './shown/changes-wanted.ts'
import { newStories, withNames } from './shown/new-stories.ts'
import { knownBy } from './there/known-stories.ts'
import { entriesFor, type Entry } from './there/planned-clips.ts'
import { storiesKnown } from './there/stories-known.ts'

/**
 * What a first order wants of the stories that a film tells, once somebody has listened to it. Nothing where it
 * names none of them: then any will do.
 */
export function wishOfFirstClips(earlier: Wish, text: string, facts: Facts): Wish | undefined {
  const first = firstWishOf(earlier, text, facts)
  const { latest } = first
  if (!latest || (first.goal && formOf(first) !== 'clips')) return undefined
  const wish: Wish = { ...first, goal: 'CLIPS' }
  // Nothing is planned yet.
  const all = storiesKnown({ ...wish, isDone: true }, facts).filter(({ isHeard }) => isHeard)
  if (all.length === 0) return undefined
  const known = knownBy(all, latest.text, [], facts)
  const found = known && clipsAfter(latest.text, [], known, false)
  const meant = found && asCounted(found, first.isCountOpen ? undefined : first.count, all)
  if (!meant || meant.stories.every(({ shapes }) => shapes.length === 0)) return undefined
  const { stories, after, left } = withNames(latest.said, meant, all, facts)
  const changing = changingBy(latest, text, wish, wish, facts)
  const entries = stories.flatMap((story, at) => entriesFor(story, after.stories[at]!, changing))
  // A length that the order wants of all clips is told once.
  const isOfAll = askedOf(wish.request).length !== undefined
  const named = isOfAll ? entries.map((entry) => ({ ...entry, lasting: undefined })) : entries
  const [{ aspect } = { aspect: undefined }] = named
  const news = newStories(left, after, stories).map((told): Entry => ({
    becomes: 'new',
    aspect,
    told,
  }))
  return {
    ...wishWith(wish, [...named, ...news], stories, latest, facts),
    last: undefined,
    ways: { from: earlier, text, others: [] },
  }
}
