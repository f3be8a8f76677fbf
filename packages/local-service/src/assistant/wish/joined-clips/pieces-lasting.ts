import { partsTogether } from '@kavrix/service-records'

import { lengthOf, partsShowing, placesWithin } from '../../../choosing/index.ts'
import { lengthToldIn } from '../../../requests/index.ts'
import type { JoinedClip } from '../../../runs/brief.ts'
import { type ShownPart, toldPartsOf } from '../../../runs/record/taken.ts'
import { around, clausesSaid } from '../clips-together/clauses-said.ts'
import { lengthIn, lengthWanted } from '../clips-together/length-wanted.ts'
import { namesSaidIn } from '../clips-together/names-said.ts'
import { tellsPlace } from '../clips-together/place-told.ts'
import { isSame } from '../clips-together/stories-found.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import type { Wish } from '../wish.ts'
import { wholeOf } from './in-full.ts'
import type { Pieces } from './pieces-known.ts'

const SHORTER = /\b(?:short(?:er|en)?|tighter|trim)\b/i
const LONGER = /\blonger\b/i

/** How long some of the stories are to be that a clip shows, and what else is said of it */
type PiecesLasting = { lasting: Map<JoinedClip, string>; left: string }

/** "The goat half shorter", "the roof part in 10 seconds": what is said of the length of some stories alone */
export function piecesLastingIn(
  inside: string,
  { joins, names, usual }: Pieces,
  wish: Wish,
  facts: Facts,
): PiecesLasting {
  const lasting = new Map<JoinedClip, string>()
  const clauses = clausesSaid(inside).filter((clause) => {
    const { text, role } = clause
    const isOfLength = SHORTER.test(text) || LONGER.test(text) || lengthIn(text) !== undefined
    if (!isOfLength || role === 'out' || role === 'not' || tellsPlace(text)) return false
    const places = namesSaidIn(clause, names)
      .flatMap((name) => placesNamed(name.text, { ...names, meant: undefined }))
      .filter((at) => usual.includes(at))
    if (places.length === 0 || new Set(places).size === usual.length) return false
    const { said } = changedWish(wish, text, facts).latest!
    const wanted = places.map((at) => {
      const join = joins[at]!
      const length = LONGER.test(text) ? 'longer' : lengthWanted(said, [join], wish, facts)
      if (length) lasting.set(join, length)
      return length
    })
    return wanted.some(Boolean)
  })
  return { lasting, left: around(inside, clauses) }
}

/** What a clip shows of a story that is to last so long */
function lastingFor(join: JoinedClip, phrase: string, facts: Facts): JoinedClip {
  if (phrase === 'longer') return wholeOf(join, facts)
  const wanted = lengthToldIn(phrase)
  const spoken = join.parts.length > 0 ? facts.spokenAround(toldPartsOf(join.parts)) : undefined
  const sentences = (spoken ?? []).filter(({ isBeyond }) => !isBeyond)
  const shown = sentences.flatMap(({ isShown }, at) => (isShown ? at : []))
  if (!wanted || shown.length === 0) return join
  const [{ mediaId } = { mediaId: '' }] = join.parts
  const parts = partsShowing(sentences, placesWithin(sentences, shown, [], wanted))
  const shownMs = parts.reduce((sum, part) => sum + lengthOf(part), 0)
  if (shownMs === 0) return join
  const { sought: _found, ...own } = join
  return { ...own, parts: partsTogether([parts.map((part): ShownPart => ({ mediaId, ...part }))]) }
}

/** What a clip shows once some of its stories are as long as a message wants these */
export const withPiecesLasting = (
  joins: JoinedClip[],
  { lasting }: PiecesLasting,
  facts: Facts,
): JoinedClip[] =>
  joins.map((join) => {
    const [, phrase] = [...lasting].find(([each]) => isSame(each, join)) ?? []
    return phrase ? lastingFor(join, phrase, facts) : join
  })
