import type { JoinedClip } from '../../../runs/brief.ts'
import { clausesSaid } from '../clips-together/clauses-said.ts'
import { namesSaidIn } from '../clips-together/names-said.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import type { Pieces } from './pieces-known.ts'

/** "The trailer is boring, take other stories" */
const OTHERS = /\b(?:other|different|new) (?:stories|moments|scenes|lines|bits|parts)\b/i
/** "Something else for the goat", "one more story" */
const ANOTHER =
  /\b(?:something|anything) (?:else|different|\p{L}+er)\b|\b(?:another|one more|a (?:different|new|further)) (?:story|moment|scene|bit|part)\b/iu

/** As many stories that nobody has named, and none of those that were to be shown */
const anyOf = (sought: number, joins: JoinedClip[]): JoinedClip => ({
  title: '',
  parts: [],
  sought,
  without: joins.flatMap(({ parts, without = [] }) => [...without, ...parts]),
})

/** What a clip shows once a text wants stories there without saying which; nothing where it doesn't */
export function withOtherStories(text: string, pieces: Pieces): JoinedClip[] | undefined {
  const { usual, names } = pieces
  const joins = usual.map((at) => pieces.joins[at]!)
  if (OTHERS.test(text)) {
    const count = joins.reduce((sum, { sought = 1 }) => sum + sought, 0)
    return [anyOf(count, joins)]
  }
  if (!ANOTHER.test(text)) return undefined
  const named = clausesSaid(text)
    .flatMap((clause) => namesSaidIn(clause, names))
    .flatMap((name) => placesNamed(name.text, names))
  const [place, other] = new Set(named)
  const another = anyOf(1, joins)
  if (place === undefined) return [...joins, another]
  const isShown = other === undefined && usual.includes(place)
  return isShown ? usual.map((at, n) => (at === place ? another : joins[n]!)) : undefined
}
