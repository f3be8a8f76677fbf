import { countNamed } from '../../../requests/index.ts'
import type { JoinedClip } from '../../../runs/brief.ts'
import { clausesSaid } from '../clips-together/clauses-said.ts'
import { namesSaidIn } from '../clips-together/names-said.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import type { Pieces } from './pieces-known.ts'

/** "The trailer is boring, take other stories" */
const OTHERS = /\b(?:other|different|new) (?:stories|moments|scenes|lines|bits|parts)\b/i
const INSTEAD = /\b(?:instead of|in place of|rather than) (?:the|my)\b/i
/** "Something else for the goat", "one more story" */
const ANOTHER =
  /\b(?:something|anything) (?:else|different|\p{L}+er)\b|\b(?:another|one more|a (?:different|new|further)) (?:story|moment|scene|bit|part)\b/iu

/** "And have 2 or 3 others between them" */
const BETWEEN =
  /,?(?: and)?(?: have| with| put)? (?<count>\d|one|two|three|four|some)(?: (?:or|to) (?:\d|two|three|four))? (?:others?|more)(?: (?:stories|ones))? (?:in )?between(?: them)?/iu

/** How many others a text wants between those that a clip shows, and what else it says */
export function othersBetween(text: string): { count: number; left: string } {
  const { 0: words = '', groups } = BETWEEN.exec(text) ?? {}
  const count = groups ? (countNamed(groups.count!) ?? 1) : 0
  return { count, left: text.replace(words, ' '.repeat(words.length)) }
}

/** As many stories that nobody has named, and none of those that were to be shown */
export const anyOf = (sought: number, joins: JoinedClip[]): JoinedClip => ({
  title: '',
  parts: [],
  sought,
  without: joins.flatMap(({ parts, without = [] }) => [...without, ...parts]),
})

/** What a clip shows once a text wants stories there without saying which; nothing where it doesn't */
export function withOtherStories(text: string, pieces: Pieces): JoinedClip[] | undefined {
  const { usual, names } = pieces
  const joins = usual.map((at) => pieces.joins[at]!)
  // "Other stories: the dog instead of the cheese" tells which.
  if (OTHERS.test(text) && !INSTEAD.test(text)) {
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
