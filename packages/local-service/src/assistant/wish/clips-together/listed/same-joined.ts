import type { Facts } from '../../facts.ts'
import type { Wish } from '../../wish.ts'
import { isPutTogether } from '../put-together.ts'

/** "Now the same for the two from the talk" */
const SAME =
  /(?<=^|[.,;:!?]\s*|\b(?:and|then|now|but|please) )(?:(?:the|do|can (?:you|u)) )*same (?:again )?(?:for|with) (?<those>(?:the|those|my) (?:other )?(?:two|three|four|five|\d)\b(?:(?! (?:and|please|pls|then|too|as well|in|but)\b)[^.,;:!?])*)/iu

const LIKE = String.raw`\b(?:one|another|an? (?:second|third|2nd|3rd))(?: more)?(?: (?:mix|one|video|reel))? (?:just )?like (?:this|that|it|the (?:last|other) (?:ones?|two))\b`
/** "One more like this, upright: the choir, the tea, the silence" */
const ONE_LIKE = new RegExp(String.raw`${LIKE}(?<look>,[^:.!?;]*)?: (?<list>[^.!?;]+)`, 'iu')
/** "One more mix like the other two, but with 3 moving stories" */
const ONE_WITH = new RegExp(String.raw`${LIKE},? (?:but |only )?(?:with|of) `, 'iu')

/** Right after some clips were put together, who wants "the same for" others has these put together, too, and so is one more like these. */
export function withSameJoined(message: string, there: Wish, facts: Facts): string {
  const { isDone, newest = [], successors = {} } = there
  const areJoined = newest.length > 0 && newest.every((id) => isPutTogether(id, facts))
  if (!isDone || !areJoined) return message
  const told = message
    .replace(ONE_LIKE, (...all) => {
      const { list, look = '' } = all.at(-1) as Record<string, string | undefined>
      return `one video of ${list}${look}`
    })
    .replace(ONE_WITH, 'one video put together of ')
  // What was only changed since tells of another order.
  if (newest.some((id) => Object.values(successors).includes(id))) return told
  return told.replace(SAME, (...all) => {
    const { those } = all.at(-1) as Record<string, string>
    return `put ${those} together in one clip`
  })
}
