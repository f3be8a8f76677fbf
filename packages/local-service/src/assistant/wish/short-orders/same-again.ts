import { shapesSaidIn } from '../../../requests/index.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { numbered } from './names.ts'

const SAME =
  /(?<=^|[.,;:!?]\s*|\b(?:and|then|now|but|please)\s)(?:(?:the|do|make|can (?:i|you|we) (?:have|get|do|make)) )*same(?:(?: (?:again|clips?|ones?|two|three|four|five|\d))+|(?=,? (?:for|in|as|but) )),?(?: please| pls)?(?: but| just| only)?(?= (?:[\p{L}\d:]+\b,? ?){1,4})/iu
const CLAUSE = /^[^.;!?]*?(?=[.;!?]|,? (?:and|plus|&) |$)/i

const NAMING = /\b(?:ones?|clips?|videos?|versions?|length|size|about|with|of)\b/i

/** "The same again but square": whatever was made last comes in that shape, too. */
export function withSameAgainTold(text: string, { newest }: PresentPlan): string {
  const found = SAME.exec(text)
  if (!found) return text
  const [before, behind] = [text.slice(0, found.index), text.slice(found.index + found[0].length)]
  const [look = ''] = CLAUSE.exec(behind) ?? []
  // "Same for the wide one" says it of a clip that is there.
  const isOfShape = shapesSaidIn(look).length > 0 && !NAMING.test(look)
  if (!isOfShape) return text
  const clips = newest.length > 0 ? numbered(newest) : 'all of them'
  return `${before}${clips} also${behind}`
}
