import { readingOf } from '../../../requests/index.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { withCountedNamed } from './counted-out.ts'
import { EACH, withFateTold, withSomeKeptTold } from './fates.ts'
import { BEFORE, NAME, numbered } from './names.ts'
import { withFaultTold, withLikedLeft } from './remarks.ts'
import { withShapesPointedAt } from './shapes-pointed-at.ts'
import { withBesideTold, withSameTold, withShapeTold } from './shapes.ts'
import { withNextFirst, withVersionTold } from './versions.ts'

/** What parts the orders of a message, but not "no more bull, neither of them" and "wide, like the bull" */
const BETWEEN = new RegExp(
  String.raw`([.,;:!?…]+(?!\s*(?:${EACH}(?=\W*$|[.,;:!?])|like\s))\s*|\s+(?=and\s))`,
  'iu',
)

const INSTEAD = /^\W*(?:the|my|our|his|her) [^.,;:!?]+ instead(?=(?: please| pls)?\W*$)/i

/** "The proposal instead" takes the place of the only clip that came last. */
function withNewestReplaced(text: string, { newest, present }: PresentPlan): string {
  if (newest.length !== 1 || !INSTEAD.test(text)) return text
  const isNamed = readingOf(text, present).passages.some(({ mark }) => mark === 'results')
  return !isNamed ? text.replace(INSTEAD, (order) => `${order} of ${numbered(newest)}`) : text
}

const ONLY_NAME = new RegExp(`^${BEFORE}${NAME}$`, 'iu')

/**
 * "Uncle Lorenz in, night golf out, and Zadie wide like them": a message about finished clips that names each and says
 * in a word what becomes of it, written out. Those that are there are called by their numbers.
 */
export function withShortOrdersTold(text: string, clips: PresentPlan): string {
  const named = withSameTold(
    withShapesPointedAt(withNextFirst(withVersionTold(withCountedNamed(text))), clips),
    clips,
  )
  const parts = withBesideTold(named).split(BETWEEN)
  // A single order is read as it is.
  const isOfSeveral = parts.filter((part, at) => at % 2 === 0 && part.trim()).length > 1
  const told = parts.map((part, at) => {
    // "The dog and the strike out" is a single order.
    const isJoined = at > 1 && !parts[at - 1]!.trim() && ONLY_NAME.test(parts[at - 2]!)
    if (at % 2 === 1 || isJoined) return part
    const kept = withSomeKeptTold(part, clips)
    if (kept !== part) return kept
    if (!isOfSeveral) return withShapeTold(part, clips)
    const said = withLikedLeft(withFaultTold(part))
    return said === part ? withShapeTold(withFateTold(part, clips), clips) : said
  })
  return withNewestReplaced(told.join(''), clips)
}
