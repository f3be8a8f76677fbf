import type { Facts } from '../facts.ts'
import { joinedIn } from '../joined-clips/joined-known.ts'
import { joinedToldIn } from '../joined-clips/joined-named.ts'
import type { Wish } from '../wish.ts'
import { clipsNumbered } from './clips-described.ts'

/** "The two old reels" are clips like all others. */
const REELS =
  /(?<=\b(?:the|my|our|all|both|these|those|other|old|first|last|new|two|three|four|five|\d) )(?:reels|vids|edits)\b/gi

/** A message with finished clips by their numbers that it tells by several of their stories: "take the mix of the goat and the flood out" */
export function withJoinedNumbered(text: string, there: Wish, facts: Facts): string {
  const { projectIds } = there.results!
  const told = joinedToldIn(text, joinedIn(there, facts), there, facts)
  return told
    .toReversed()
    .reduce((left, { text: words, start, ids }) => {
      const places = ids.map((id) => projectIds.indexOf(id))
      return left.slice(0, start) + clipsNumbered(places) + left.slice(start + words.length)
    }, text)
    .replaceAll(REELS, 'clips')
}
