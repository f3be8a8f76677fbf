import { shapeIn, shapeOfUse } from '../../../requests/index.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { numbered } from './names.ts'

const SAME =
  /(?<=^|[.,;:!?]\s*|\b(?:and|then|now|but|please)\s)(?:(?:the|do|make|can (?:i|you|we) (?:have|get|do|make)) )*same (?:again|clips?|ones?|two|three|four|five|\d)(?: again)?,?(?: please| pls)?(?: but| just| only)?(?= (?:[\p{L}\d:]+\b,? ?){1,4})/iu
const CLAUSE = /^[^.;!?]*?(?=[.;!?]|,? (?:and|plus|&) |$)/i

/** "The same again but square": whatever was made last comes in that shape, too. */
export function withSameAgainTold(text: string, { newest }: PresentPlan): string {
  const found = SAME.exec(text)
  if (!found) return text
  const [before, behind] = [text.slice(0, found.index), text.slice(found.index + found[0].length)]
  const [look = ''] = CLAUSE.exec(behind) ?? []
  if (!(shapeIn(look) ?? shapeOfUse(look))) return text
  const clips = newest.length > 0 ? numbered(newest) : 'all of them'
  return `${before}${clips} also${behind}`
}
