import { tellsPlace } from '../clips-together/place-told.ts'
import type { NamedClips } from './clip-names.ts'
import { placesCounted, placesNamed } from './named-clips.ts'
import { tellingIn } from './telling-words.ts'

/** "First", "number 2", "last", but not "the 20 second one" */
const PLACE =
  /(?<!\d[ -]?)\b(number (?:\d+|one|two|three|four|five|six)|first|second|third|fourth|fifth|last|\d+(?:st|nd|rd|th))\b/i

/** "Swap the hen for the fox. The carrot last" says more than where that one comes. */
const BEFORE = /^.*\p{L}.*[.!?;]\s+(?=\S)/su

/**
 * "The carrot one should be number 1, and the fox number 2": all clips in the order in which a text tells the place of
 * each that it names. Nothing where it tells that in another way.
 */
export function inPlacesWanted(
  text: string,
  clips: NamedClips,
): { order: number[]; isOfSeveral: boolean } | undefined {
  const all = [...clips.titles.keys()]
  const pieces = text.split(PLACE)
  const left = pieces.pop()!
  const wanted = new Map<number, number>()
  for (let at = 0; at < pieces.length; at += 2) {
    const piece = pieces[at]!
    if (tellingIn(BEFORE.exec(piece)?.[0] ?? '').length > 0) return undefined
    const [clip, other] = placesNamed(piece.trim(), clips)
    const [place] = placesCounted(pieces[at + 1]!, all.length)
    if (clip === undefined || other !== undefined || place === undefined) return undefined
    wanted.set(place, clip)
  }
  // "The goat first, then the ferry", "… and the ferry at the end"
  const isMore =
    tellingIn(left).length > 0 && (tellsPlace(left) || placesNamed(left.trim(), clips).length > 0)
  if (isMore || wanted.size === 0 || new Set(wanted.values()).size < pieces.length / 2)
    return undefined
  const named = new Set(wanted.values())
  const others = all.filter((at) => !named.has(at))
  const order = all.map((place) => wanted.get(place) ?? others.shift()!)
  return { order, isOfSeveral: wanted.size > 1 }
}
