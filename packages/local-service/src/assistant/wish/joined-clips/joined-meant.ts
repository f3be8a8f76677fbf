import { clausesSaid } from '../clips-together/clauses-said.ts'
import { isJoining } from '../clips-together/listed/joining-said.ts'
import { namesSaidIn } from '../clips-together/names-said.ts'
import type { Facts } from '../facts.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import type { Wish } from '../wish.ts'
import { type Joined, piecesOf } from './joined-known.ts'

const SEVERAL_CLIPS =
  /(?<!\b(?:the|my|our|their|its|these|those|all|both|from|of) )\b(?:two|three|four|five|six|\d+) (?:separate |single )?(?:clips|videos|vids)\b(?! (?:in|into|together)\b)/i
const EACH = /\b(?:both|all|each|every)\b/i

/** How many of the stories that a text names such a clip shows */
function countNamed(text: string, joined: Joined, plan: Wish, facts: Facts): number {
  const { names, usual } = piecesOf(joined, plan, facts)
  const places = clausesSaid(text)
    .flatMap((clause) => namesSaidIn(clause, names))
    .flatMap((name) => placesNamed(name.text, names))
  return new Set(places.filter((at) => usual.includes(at))).size
}

/**
 * Of the clips that a plan makes, those that a text means which names none of them: the only one, each of "both wide", or
 * the one whose stories it names.
 */
export function joinedMeant(text: string, planned: Joined[], plan: Wish, facts: Facts): Joined[] {
  const finished = planned.filter(({ isFinished }) => isFinished)
  if (finished.length > 0) return finished
  // "I said 3 clips" speaks of all that is planned.
  if (SEVERAL_CLIPS.test(text)) return []
  if (planned.length < 2) return planned
  // "No, all in one" puts together anew.
  if (isJoining(text)) return []
  if (EACH.test(text)) return planned
  const counts = planned.map((each) => countNamed(text, each, plan, facts))
  return [planned[counts.indexOf(Math.max(...counts))]!]
}
