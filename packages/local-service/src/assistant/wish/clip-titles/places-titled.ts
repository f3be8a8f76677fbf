import { type GivenName, shapeIn } from '../../../requests/index.ts'
import { uncounted } from '../../../runs/clips/counted-titles.ts'
import { newestOf } from '../clips-spoken-of/present.ts'
import { isSameStory } from '../clips-wanted/there/story-groups.ts'
import type { Facts, Results } from '../facts.ts'
import { withNames } from '../named-clips/clip-names.ts'
import { aboutIn } from '../named-clips/clips-about.ts'
import { NEW, OLD } from '../named-clips/clips-grouped.ts'
import { placesMentioned } from '../named-clips/clips-mentioned.ts'
import { namesPlace, placesNamed } from '../named-clips/named-clips.ts'
import type { Wish } from '../wish.ts'

/** "It" may be any. */
export const IT = /^(?:it|this|that)\b/i
export const THEM = /^(?:them|these|those|both)$/i

/** Those of several clips that get a name */
export const ofName = ({ nth }: GivenName, places: number[]): number[] =>
  nth === undefined ? places : places.slice(nth, nth + 1)

/** "The tomato one" is a story, whose clips are called alike; "the upright tomato one" is one of them. */
function withAlike(
  clip: string,
  places: number[],
  { titles, projectIds }: Results,
  facts: Facts,
): number[] {
  const [place, other] = places
  const isOfOne = namesPlace(clip) || NEW.test(clip) || OLD.test(clip) || shapeIn(clip)
  if (place === undefined || other !== undefined || isOfOne) return places
  const [own, ...others] = [place, ...titles.keys()].map((at) => projectIds[at]!)
  const isVersion = (id: string): boolean =>
    facts.saidIn(id) === facts.saidIn(own!) || isSameStory(facts.partsOf(id), facts.partsOf(own!))
  // Two stories may be called alike by mistake.
  return [...titles.keys()].filter(
    (at) => uncounted(titles[at]!) === uncounted(titles[place]!) && isVersion(others[at]!),
  )
}

/** The places of the finished clips that get a name: by what they are called, or those that were spoken of last */
export function placesGiven(clip: string, before: string, there: Wish, facts: Facts): number[] {
  const { titles } = there.results!
  if (titles.length === 1 && !namesPlace(clip)) return [0]
  const near = [there.spokenOf, newestOf(there)]
  const spokenOf = near.find((places) => places && places.length > 1)
  const clips = { ...withNames(there.results!, facts), spokenOf }
  if (IT.test(clip)) {
    const mentioned = placesMentioned(before, clips)?.slice(-1)
    return [mentioned, ...near].find((places) => places?.length === 1) ?? []
  }
  const named = placesNamed(clip, clips)
  if (named.length > 0) return withAlike(clip, named, there.results!, facts)
  const about = aboutIn(clip, [...titles.keys()], clips)
  const alike = withAlike(clip, about.slice(0, 1), there.results!, facts)
  return about.every((at) => alike.includes(at)) ? alike : []
}

const CLIP =
  /\b(?:the|my|that) (?:[\p{L}\d'’-]+ ){1,4}?(?:one|clip|video)\b|\b(?:clip|video|number) \d+\b/giu

/** The clips that a text names one by one, as they follow one another */
export function placesCalled(text: string, there: Wish, facts: Facts): number[] {
  const clips = withNames(there.results!, facts)
  return [...text.matchAll(CLIP)].flatMap(([words]) => {
    const places = placesNamed(words, clips)
    return places.length === 1 ? places : []
  })
}
