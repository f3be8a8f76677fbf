import type { Reading } from '../../../../requests/index.ts'
import { presentOf } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import { placesNamed } from '../../named-clips/named-clips.ts'
import type { Wish } from '../../wish.ts'
import { namesSaidIn } from '../named/names-said.ts'
import type { Said } from '../named/parts-said.ts'
import { ITS_PLACE } from '../named/sure-changes.ts'
import type { Back } from './version-meant.ts'

const INSTEAD_OF = /\b(?:instead of|in place of|rather than) $/i
/** What is only said of a place may name a clip that isn't marked. */
const GIVING = /\b(?:instead of|in place of) ([^,.;!?]+)/i
const NEXT_TO = /\b(?:besides?|next to|alongside|in addition to|on top of) (?:(?:the|my|our) )?$/i

/** "Put that back instead of the goat": whether a name is that of a clip which gives its place */
const isGivingPlace = (text: string, start: number): boolean =>
  INSTEAD_OF.test(text.slice(0, start))

/** "Could it come back beside the square one?": whether a name is that of another clip than the one that comes back */
export const isOfOther = (text: string, start: number): boolean =>
  isGivingPlace(text, start) || NEXT_TO.test(text.slice(0, start))

/** "I want the van back. Put it in instead of the goat": what is only said of the place of one that comes back */
export const tellsPlace = ({ read: { text }, besides }: Said): boolean =>
  besides.length === 0 &&
  /\b(?:it|that|him|her) (?:(?:back|in|there) )*(?:instead of|in place of)\b/i.test(text)

/** With each clip that comes back in the place of the one that a message names for that, and of no other */
export function withPlacesGiven(back: Back[], there: Wish, said: Reading, facts: Facts): Back[] {
  const present = presentOf(there, facts)
  const { parts, places } = namesSaidIn(said, present)
  // "Another one instead of the goat, and the van back" gives the van's place to none.
  const wanted = parts.filter((part) => part.read.subjects.includes('back') || tellsPlace(part))
  const given = wanted.flatMap(({ read, names }) => {
    const isOfPlace = ITS_PLACE.test(read.text)
    const giving = names.filter(({ start }) => isGivingPlace(said.text, start) || isOfPlace)
    const [, words = ''] = GIVING.exec(read.text) ?? []
    return giving.length > 0 || !words
      ? giving.flatMap((each) => places.get(each)!)
      : placesNamed(words, present)
  })
  const ids = [...new Set(given)].map((at) => there.results!.projectIds[at]!)
  return ids.length === 0 ? back : back.map(({ id }, at) => ({ id, now: ids[at] }))
}
