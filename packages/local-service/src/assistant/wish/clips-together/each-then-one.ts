import type { WishAfter } from '../each-order.ts'
import type { Wish } from '../wish.ts'

/** "A trailer for each film, the tour one should begin with the goat" */
const ONE_OF_EACH =
  /^(?<each>.*\b(?:for|of|from|per) (?:each|every) (?:of the )?(?:films?|videos?|talks?|interviews?|recordings?|episodes?)\b[^.!?;]*?)[,.;] (?:and )?(?<own>the [\p{L}\d ]{2,30}? (?:one|trailer|teaser|clip|reel) (?:should|must|has to|needs to|can) (?:begin|start|open|end|close|finish) [^.!?;]+)[.!]*$/iu

/** What a message orders of each film. What it says of a single one has to wait until these are found, and whoever said it is told so. */
export function wishOfEachThenOne(
  given: Wish,
  message: string,
  wishAfter: WishAfter,
): Wish | undefined {
  const { each, own } = ONE_OF_EACH.exec(message)?.groups ?? {}
  if (!each || !own) return undefined
  const plan = wishAfter(given, each)
  return plan.isDone || plan.open === 'asked' || !plan.latest
    ? undefined
    : { ...plan, latest: { ...plan.latest, undone: [own] } }
}
