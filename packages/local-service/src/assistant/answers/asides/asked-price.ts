import { countNamed } from '../../../requests/index.ts'
import { countFor } from '../../wish/measures/count-of-all.ts'
import type { Wish } from '../../wish/wish.ts'

/** "How much would 5 clips cost?" */
const OF_CLIPS =
  /\b(\w+(?:-\w+)?) (?:(?!min|sec|hour|euro|dollar|pound|credit)\p{L}+ )?(?:clips?|shorts?|reels?|videos?|more|of (?:them|these|those))\b/iu

/** "The fast one", "10 credits" and "10 for each" count no clips. */
const NO_COUNT = /\bthe \w+ one\b|\b\d+ (?:credits?|(?:per|each|for (?:the|all|each|every))\b)/gi

/** Whoever asks what another number costs: "and for half that?", "what would 3 be?" */
export function countAskedIn({ latest, count, level, isDone }: Wish): number | undefined {
  const { text = '', said } = latest ?? {}
  const counting = text.replace(NO_COUNT, '')
  const ofClips = countNamed(OF_CLIPS.exec(counting)?.[1] ?? '')
  const isOfHalf = said?.subjects.includes('half')
  const ofOthers = ofClips ?? (isOfHalf ? countNamed(counting, count) : undefined)
  // "What do I get for 20 credits?"
  return ofOthers ?? (isDone ? undefined : countFor(said?.credits, level))
}
