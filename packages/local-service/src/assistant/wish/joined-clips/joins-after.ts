import type { JoinedClip } from '../../../runs/brief.ts'
import { type Clause, clausesSaid } from '../clips-together/clauses-said.ts'
import { eachOnce } from '../clips-together/stories-found.ts'
import type { Facts } from '../facts.ts'
import { withStoriesInFull } from './in-full.ts'
import { anyOf, othersBetween, withOtherStories } from './other-stories.ts'
import { onlyOfContent, piecesAfter } from './pieces-after.ts'
import type { Pieces } from './pieces-known.ts'
import { partedBySentences, withSentencesCut } from './sentences-cut.ts'
import { withStoriesSaid } from './stories-said.ts'

/** What brings something in, whatever else it says */
const ADDING = /\b(?:add|put|include|insert|need\w*|want|with|also|too|as well|plus|for|by)\b/i

/** What of a text may name a story that no clip shows yet: "the roof out, the van instead" */
function addingIn(inside: string): string {
  const clauses = clausesSaid(inside)
  const isExchanged = clauses.some(({ role }) => role === 'out' || role === 'not')
  const isAdding = ({ role, text }: Clause): boolean =>
    role !== 'out' && (ADDING.test(text) || (role === 'open' ? isExchanged : role !== 'not'))
  return clauses.flatMap((clause) => (isAdding(clause) ? clause.text : [])).join(', ')
}

/**
 * What a clip shows that is put together, once a text has told that, and how its sentences are told that go; `unknown`
 * where nobody says these. Nothing where it tells none of that.
 */
export function joinsAfter(
  text: string,
  known: Pieces,
  facts: Facts,
): { joins: JoinedClip[]; told?: string } | 'unknown' | undefined {
  const { count, left: inside } = othersBetween(text)
  if (count > 0) {
    const told = joinsAfter(inside, known, facts)
    const joins =
      told && told !== 'unknown' ? told.joins : known.usual.map((at) => known.joins[at]!)
    return { joins: joins.toSpliced(-1, 0, anyOf(count, joins)) }
  }
  const { left, ofSentences } = partedBySentences(inside)
  const all = withStoriesSaid(known, addingIn(onlyOfContent(left)), facts)
  const pieces = { ...known, ...all, names: { ...all.names, topics: known.names.topics } }
  const others = withOtherStories(inside, pieces)
  if (others) return { joins: others }
  const places = piecesAfter(left, pieces)
  const whole = withStoriesInFull(inside, places ?? pieces.usual, pieces, facts)
  if (whole) return { joins: whole }
  const spoken = ofSentences && withSentencesCut(ofSentences, places ?? pieces.usual, pieces, facts)
  if (spoken) return spoken
  if (ofSentences && !places) return 'unknown'
  return places && { joins: eachOnce(places.map((at) => pieces.joins[at]!)) }
}
