/*
 * Brings back clips when a message regrets the removal just made. The name in the message is
 * looked up in the set before that change, the last of `sets`, and the clips found there are put
 * back through `setAfter` and `arranged`. Without such a message or a fresh removal it gives
 * undefined.
 */
import { presentOf } from '../clips-spoken-of/present.ts'
import { takenOutLast } from '../clips-wanted/taken-out.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import type { Wish } from '../wish.ts'
import { arranged } from './arranged.ts'
import { setAfter } from './clip-set.ts'

const REGRETTING = String.raw`(?:no+|nope|oo+ps|whoops|wait|sorry|stop|hey|oh|ah|hm+|actually)`
/**
 * A regretting word has to come first, so a bare "keep number 2" doesn't match. "Sorry, leave the
 * ring one in please" gives the name "the ring one".
 */
const KEPT = new RegExp(
  String.raw`^\W*(?:${REGRETTING}\b\W*)+(?:but )?(?:not|keep|leave|except(?: for)?) (?<name>[^.!?;,]+?)(?: (?:in|there|please|though|after all))*\W*$`,
  'i',
)

/** "Oops, not the second one", right after some were taken out: it is counted as they were then, and comes back. */
export function clipsKeptAfterAll(there: Wish, text: string, facts: Facts): Wish | undefined {
  const { isDone, sets = [], made = [], successors = {} } = there
  const { name } = KEPT.exec(text)?.groups ?? {}
  const gone = isDone && name ? takenOutLast(there) : []
  if (gone.length === 0) return undefined
  const results = facts.resultsOf(sets.at(-1)!)
  const places = placesNamed(name!, presentOf({ ...there, results, spokenOf: undefined }, facts))
  const back = places.map((at) => results.projectIds[at]!)
  // One named clip that didn't just go turns the whole reading down.
  if (back.length === 0 || !back.every((id) => gone.includes(id))) return undefined
  const { latest } = changedWish(there, text, facts)
  return {
    ...arranged(there, setAfter([...sets, made], successors, { back }), facts),
    latest: { ...latest!, acts: ['tool'], isChange: false },
  }
}
