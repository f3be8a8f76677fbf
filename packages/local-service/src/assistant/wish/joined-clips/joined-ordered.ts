import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { placesTold } from '../sequence/order-told.ts'
import type { Wish } from '../wish.ts'
import { type Joined, piecesOf } from './joined-known.ts'
import { meantBy } from './joined-named.ts'

const OTHERS = /\b(?:singles?|own|new|separate\w*|another|more|clips|ones)\b/i

const FORGOTTEN =
  /^\W*(?:(?:no|hey|but|oh)\W+)*(?:you (?:forgot|missed)\b|add [^.!?]+ (?:second|third|fourth|after the|before the)\b)/i

/** "The goat part shorter" */
const PART =
  /\b(?:the|that|my) (?<name>(?!(?:first|last|second|next|other|best|same|new)\b)[\p{L}'’ -]{2,30}?) (?:part|half|section)\b/giu

/** "Goat first, then the roof": the clips that were put together of these, where no other shows them */
export function joinedOrdered(text: string, joined: Joined[], plan: Wish, facts: Facts): Joined[] {
  if (OTHERS.test(text)) return []
  const parts = [...text.matchAll(PART)].map(({ groups }) => groups!.name!)
  const ofParts = joined.filter((each) => {
    const { names, usual } = piecesOf(each, plan, facts)
    const places = parts.flatMap((name) => placesNamed(name, { ...names, meant: undefined }))
    return places.length > 0 && places.every((at) => usual.includes(at))
  })
  if (ofParts.length > 0)
    return ofParts.filter(({ id }) => meantBy('', ofParts, facts).includes(id))
  const own = joined.filter((each) => {
    const pieces = piecesOf(each, plan, facts)
    const ordered = pieces.own.length > 0 ? placesTold(text, pieces) : []
    const isShown = ordered.every((at) => pieces.usual.includes(at))
    // No other clip can be meant where one of them is only shown there.
    return ordered.length > 1 && isShown && ordered.some((at) => pieces.own.includes(at))
  })
  // "You forgot the loaf", right after only such a one was made
  const { newest = [] } = thereIn(plan) ?? {}
  const last = joined.filter(({ id }) => newest.length === 1 && newest.includes(id))
  if (own.length === 0 && FORGOTTEN.test(text)) return last
  const ids = own.length > 0 ? meantBy('', own, facts) : []
  return own.filter(({ id }) => ids.includes(id))
}
