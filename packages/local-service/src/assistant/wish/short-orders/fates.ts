import { countNamed, shapeIn } from '../../../requests/index.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { BEFORE, isName, isMissed, NAME, numbered, placeAbout, placesCalled } from './names.ts'

/** "Both versions", "none of them" */
export const EACH = String.raw`(?:both|neither|none|all)(?: (?:of (?:them|those|these)|(?:versions|formats|shapes|clips)))?`

const told = (pattern: string): RegExp =>
  new RegExp(`^${BEFORE}${pattern}(?: (?:please|pls|now|then))?(?<all>,? ${EACH})?$`, 'iu')

/** "Teeth out", "how to putt goes" */
const OUT = told(`${NAME} (?:out|goes|(?:can|must|should) go)`)
/** "No more wedding", but "drop the bishop" may want somebody out of a clip who is only seen there. */
const DROPPED = told(`(?:no more|lose|drop|ditch|bin|scrap|delete|remove) ${NAME}`)
/** "The storm in" */
const IN = told(`${NAME} in`)

/** All clips that are about what a name says, and not those that only mention it */
const placesOfAll = (name: string, clips: PresentPlan): number[] =>
  placesNamed(`the ${name} clips`, clips)

const KEPT = new RegExp(
  String.raw`^${BEFORE}keep (?:only |just )?(?:the |my )?(?<which>(?:\p{L}+ )?(?:two|three|four|five|\d)) of (?:the |my )?${NAME}$`,
  'iu',
)

/** "Keep the best two of Zadie", of three: the other one goes. */
export function withSomeKeptTold(order: string, clips: PresentPlan): string {
  const { which = '', name = '' } = KEPT.exec(order)?.groups ?? {}
  if (!isName(name)) return order
  const all = placesOfAll(name, clips)
  const staying = placesOfAll(`${which} ${name}`, clips)
  const out = all.filter((at) => !staying.includes(at))
  const isKnown = staying.length === countNamed(which) && staying.every((at) => all.includes(at))
  return isKnown && out.length > 0 ? `delete ${numbered(out)}` : order
}

/** "No more bull, neither of them", "the bull can go, both versions" */
function eachOut(order: string, clips: PresentPlan): number[] {
  const { name = '', all } = (OUT.exec(order) ?? DROPPED.exec(order))?.groups ?? {}
  return all && isName(name) ? placesOfAll(name, clips) : []
}

/** The places of the clips that go by a short order */
function placesOut(order: string, clips: PresentPlan): number[] {
  const out = OUT.exec(order)?.groups
  const { name = '' } = out ?? DROPPED.exec(order)?.groups ?? {}
  const places = placesCalled(name, clips)
  const isSure = out !== undefined || (places.length === 1 && placeAbout(name, clips) === places[0])
  return isSure ? places : []
}

/** Whether no clip tells all that a name says */
function isUnshown(name: string, { titles, said = () => [] }: PresentPlan): boolean {
  const heard = said()
  return titles.every((title, at) => {
    const own = tellingIn(`${title} ${heard[at] ?? ''}`)
    return !tellingIn(name).every((stem) => own.includes(stem))
  })
}

/** An order that says in a word whether a clip goes, or comes, as anybody would write it out */
export function withFateTold(order: string, clips: PresentPlan): string {
  const each = eachOut(order, clips)
  if (each.length > 0) return `delete ${numbered(each)}`
  const out = placesOut(order, clips)
  if (out.length > 0) return isMissed(order, clips, 'delete') ? `delete ${numbered(out)}` : order
  const { name } = IN.exec(order)?.groups ?? {}
  const isNew = name && isName(name) && !shapeIn(name) && isUnshown(name, clips)
  return isNew && isMissed(order, clips) ? `one more about ${name}` : order
}
