import { wordsWithTagsIn } from '../../english/grammar.ts'
import { isMade } from '../../runs/brief.ts'
import { presentOf } from '../later-message/present.ts'
import { namesNone, placesNamed, tellingIn } from '../named-clips.ts'
import { newIn, touchedIn } from '../open-plan.ts'
import type { Facts, Wish } from '../wish.ts'
import type { Entry } from './planned-clips.ts'
import { plannedBy } from './planned.ts'
import { thereIn } from './stories-known.ts'

/** Whoever says so corrects which clips are meant. */
const CORRECTING = /^\W*(?:no+|nope|not)\b|\b(?:only|just|meant?)\b/i
const BEGINNING =
  /^\W*(?:(?:no+|nope|sorry|oh|ah|only|just|so|(?:i|we) meant?|it['’]s|and|please)\b\W*)+/i
const REFUSING = /^\W*(?:(?:no+|nope|sorry|oh|but)\b\W*)*not\b/i
const PIECES = /[.!?;:,]+\s*/

/** The places of the clips that a message names, where it says nothing else */
function placesNamedAlone(plan: Wish, there: Wish, text: string, facts: Facts): number[] {
  if (!CORRECTING.test(text)) return []
  const ids = there.results!.projectIds
  // "Only the upright one" is one of those that the plan touches.
  const spokenOf = touchedIn(plan).map((id) => ids.indexOf(id))
  const clips = { ...presentOf(there, facts), spokenOf }
  const names = text
    .split(PIECES)
    .filter((piece) => !REFUSING.test(piece))
    .map((piece) => piece.replace(BEGINNING, '').trim())
    .filter(Boolean)
  const isOrder = names.some((name) => wordsWithTagsIn(name).some(({ is }) => is('Verb')))
  if (isOrder || names.every(namesNone)) return []
  const places = names.map((name) => placesNamed(name, clips))
  // "The two upright ones, the cat and the goat": the former tells which of all that show these.
  const group = names.findIndex(
    (name, at) => tellingIn(name).length === 0 && places[at]!.length > 0,
  )
  if (group >= 0) return places[group]!
  return places.every(({ length }) => length > 0) ? [...new Set(places.flat())] : []
}

/** "No, the two upright ones": a plan does the same as before, and with none but these. */
export function withOnlyThose(plan: Wish, text: string, facts: Facts): Entry[] | undefined {
  const there = thereIn(plan)
  if (plan.isDone || !there || !plan.clips || newIn(plan) > 0) return undefined
  const { projectIds, shapes } = there.results!
  const places = placesNamedAlone(plan, there, text, facts)
  if (places.length === 0) return undefined
  const meant = places.map((at) => projectIds[at]!)
  const entries = plannedBy(plan).map(({ clip }): Entry => clip)
  const changed = entries.filter(isMade)
  const [like] = changed
  // Each clip is cut in its own way, and what goes does so whatever is changed.
  if (!like || changed.some(({ cut }) => cut)) return undefined
  if (entries.some((each) => each.becomes === 'replaced' && meant.includes(each.projectId!)))
    return undefined
  const shapeOf = (id: string) => shapes[projectIds.indexOf(id)]!
  const ofPlan = plan.aspect === 'own' ? undefined : plan.aspect
  const aspectOf = ({ projectId, aspect = ofPlan }: Entry) => aspect ?? shapeOf(projectId!)
  const isOfShape = changed.some((each) => aspectOf(each) !== shapeOf(each.projectId!))
  return projectIds.map((projectId): Entry => {
    const own = entries.find((each) => each.projectId === projectId)
    if (meant.includes(projectId)) {
      const aspect = isOfShape ? aspectOf(like) : shapeOf(projectId)
      return { ...like, projectId, aspect }
    }
    return own && !isMade(own) ? own : { projectId, becomes: 'kept' }
  })
}
