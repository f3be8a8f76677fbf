import { isPutTogether } from '../clips-together/put-together.ts'
import type { Facts } from '../facts.ts'
import { joinedIn } from '../joined-clips/joined-known.ts'
import { joinedNamedIn } from '../joined-clips/joined-named.ts'
import { clipsNumbered } from '../named-clips/clips-described.ts'
import type { Wish } from '../wish.ts'
import { knownByName } from './clips-named.ts'
import type { Meant } from './ordered-parts.ts'
import { wordsBringing } from './placing.ts'
import { type Known, type Sequence, sequenceIn } from './sequence-in.ts'
import type { StandingClip } from './standing-clips.ts'

/** Beside one that a plan puts together, any other name may mean what that shows: "the long one last" */
export function knownAsWhole(plan: Wish, clips: StandingClip[], facts: Facts): Known {
  const standing = clips.map(({ id }) => id)
  const together = standing.filter((id) => id.startsWith('joined'))
  const isNamed = (words: string): boolean =>
    joinedNamedIn(words, joinedIn(plan, facts), plan, facts).length > 0
  const named = (words: string): Meant | undefined =>
    together.length === 1 && isNamed(words) ? { clips: together, isPiece: false } : undefined
  return { all: standing, named }
}

/** "The film", where only one clip was put together of others */
const THE_FILM =
  /\b(?:the|this|that|my) (?:(?:whole|long|joint|big) )?(?:film|reel|compilation)\b/gi

/** "In the order 2, 1, 3" and "put the goat into clip 5, first" may speak of what a clip shows. */
const OF_SHOWN =
  /(?<!\bclips? )\b\d+\b(?! ?(?:s|secs?|seconds?|min\w*)\b)|\b(?:in|into|inside|within) clip \d/i

/**
 * Beside a finished clip that was put together, the name of a story may mean what that shows. Only what calls a clip by its
 * number tells surely of the order of all.
 */
export function orderOfNumbered(
  line: string,
  clips: StandingClip[],
  counted: string[],
  facts: Facts,
): Sequence | undefined {
  const [joined, ...others] = counted.flatMap((id, at) => (isPutTogether(id, facts) ? at : []))
  const text = others.length > 0 ? line : line.replaceAll(THE_FILM, clipsNumbered([joined!]))
  if (OF_SHOWN.test(text)) return undefined
  const { all, named } = knownByName(clips, facts, counted)
  const sequence = sequenceIn(text, {
    all,
    named: (words, isCalled, beside) =>
      /^clip \d+$/i.test(words) ? named(words, isCalled, beside) : undefined,
  })
  const isSure = sequence?.placings.every(
    (each) => !('clips' in each) || each.clips.every((id) => wordsBringing(id) === undefined),
  )
  return isSure ? sequence : undefined
}
