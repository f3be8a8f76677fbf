import { wordsWithTagsIn } from '../../../english/grammar.ts'
import { SHAPE } from '../../../requests/index.ts'
import { isMade } from '../../../runs/brief.ts'
import { standingIn } from '../clips-spoken-of/clip-standing.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { namesNone, placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { newIn, touchedIn } from '../open-plan/open-plan.ts'
import type { Wish } from '../wish.ts'
import { NEEDLESS } from './named/taken-back.ts'
import type { Entry } from './there/planned-clips.ts'
import { plannedBy } from './there/planned.ts'
import { thereIn } from './there/stories-known.ts'

/** Whoever says so corrects which clips are meant. */
const CORRECTING = /^\W*(?:no+|nope|not)\b|\b(?:only|just|meant?)\b/i
const BEGINNING =
  /^\W*(?:(?:no+|nope|sorry|oh|ah|only|just|so|(?:i|we) meant?|it['’]s|and|please)\b\W*)+/i
const REFUSING = /^\W*(?:(?:no+|nope|sorry|oh|but)\b\W*)*(?:not|without)\b/i
/** "The others don't need one", "the rest is fine": what is said of clips that stay names none that is meant. */
const isStaying = (piece: string): boolean =>
  NEEDLESS.test(piece) || /^(?:left|fine)$/.test(standingIn(piece)?.is ?? '')

/** "The ring one square", but not "the square ring one" */
const LOOKING = new RegExp(
  String.raw`\b(?:ones?|clips?|videos?) (?:in |as )?(?:an? )?(?:${SHAPE}|(?:a bit |a little |much )?(?:shorter|longer)|\d+ ?s)|\bonly (?:in |as )(?:an? )?${SHAPE}\b`,
  'i',
)

const PIECES = /[.!?;:,]+\s*/
/** "It was the upright one that I meant", "I meant the wide one": whatever else is said only tells why. */
const MEANT =
  /\bit was ([^.!?;,]+?) (?:that |which )?(?:i|we) meant\b|\b(?:i|we) meant ([^.!?;,]+)|([^.!?;,]+) (?:is|was|are|were) the only (?:ones?|clips?)\b/i

/** The places of the clips that a message names, where it says nothing else */
export function placesNamedAlone(
  there: Wish,
  text: string,
  near: number[],
  facts: Facts,
): number[] {
  if (!CORRECTING.test(text)) return []
  const clips = { ...presentOf(there, facts), spokenOf: near }
  const [, late, early, only] = MEANT.exec(text) ?? []
  const names = (late ?? early ?? only ?? text)
    .split(PIECES)
    .filter((piece) => !REFUSING.test(piece) && !isStaying(piece))
    .map((piece) => piece.replace(BEGINNING, '').trim())
    .filter(Boolean)
  const isOrder = names.some(
    (name) => LOOKING.test(name) || wordsWithTagsIn(name).some(({ is }) => is('Verb')),
  )
  if (isOrder || names.every(namesNone)) return []
  const places = names.map((name) => placesNamed(name, clips))
  // "The two upright ones, the cat and the goat": the former tells which of all that show these.
  const group = names.findIndex(
    (name, at) => tellingIn(name).length === 0 && places[at]!.length > 0,
  )
  if (group >= 0) return places[group]!
  return places.every(({ length }) => length > 0) ? [...new Set(places.flat())] : []
}

/** "I meant the wide one": what a plan does with one version of a clip, it does with the other one instead. */
function withOtherVersion(there: Wish, entries: Entry[], text: string, facts: Facts) {
  if (!MEANT.test(text)) return undefined
  const { titles, shapes } = there.results!
  const isTouched = (at: number): boolean => entries[at]!.becomes !== 'kept'
  const all = [...entries.keys()]
  const versionOf = (at: number): number | undefined =>
    all.find((each) => each !== at && titles[each] === titles[at] && isTouched(each))
  const others = all.filter((at) => !isTouched(at) && versionOf(at) !== undefined)
  const [meant, ...more] = placesNamedAlone(there, text, others, facts)
  if (meant === undefined || more.length > 0 || !others.includes(meant)) return undefined
  const version = versionOf(meant)!
  const like = entries[version]!
  const aspect = like.aspect === shapes[version] ? shapes[meant] : like.aspect
  return entries.map((own, at): Entry => {
    const { projectId } = own
    if (at === version) return { projectId, becomes: 'kept' }
    return at === meant ? { ...like, projectId, aspect } : own
  })
}

/** "No, the two upright ones": a plan does the same as before, and with none but these. */
export function withOnlyThose(plan: Wish, text: string, facts: Facts): Entry[] | undefined {
  const there = thereIn(plan)
  if (plan.isDone || !there || !plan.clips || newIn(plan) > 0) return undefined
  const { projectIds, shapes } = there.results!
  const planned = plannedBy(plan).map(({ clip }): Entry => clip)
  const ofPlan = plan.aspect === 'own' ? undefined : plan.aspect
  const entries = projectIds.map((projectId, at): Entry => {
    const own = planned.find((each) => each.projectId === projectId)
    if (!own) return { projectId, becomes: 'kept' }
    return isMade(own) ? { ...own, aspect: own.aspect ?? ofPlan ?? shapes[at] } : own
  })
  const other = withOtherVersion(there, entries, text, facts)
  if (other) return other
  // "Only the upright one" is one of those that the plan touches.
  const near = touchedIn(plan).map((id) => projectIds.indexOf(id))
  const places = placesNamedAlone(there, text, near, facts)
  if (places.length === 0) return undefined
  const meant = places.map((at) => projectIds[at]!)
  const changed = entries.filter(isMade)
  const [like] = changed
  // Each clip is cut in its own way, and what goes does so whatever is changed.
  if (!like || changed.some(({ cut }) => cut)) return undefined
  if (entries.some((each) => each.becomes === 'replaced' && meant.includes(each.projectId!)))
    return undefined
  const shapeOf = (id: string) => shapes[projectIds.indexOf(id)]!
  const isOfShape = changed.some(({ projectId, aspect }) => aspect !== shapeOf(projectId!))
  return entries.map((own): Entry => {
    const { projectId } = own
    if (meant.includes(projectId!)) {
      const aspect = isOfShape ? like.aspect : shapeOf(projectId!)
      return { ...like, projectId, aspect }
    }
    return isMade(own) ? { projectId, becomes: 'kept' } : own
  })
}
