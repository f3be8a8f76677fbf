import { withMissedInClip } from './clip-cuts/missed-in-clip.ts'
import { withGoneNamed } from './clip-set/gone-pointed-at.ts'
import { presentOf } from './clips-spoken-of/present.ts'
import { thereIn } from './clips-wanted/there/stories-known.ts'
import type { Facts } from './facts.ts'
import { withAlternatives } from './message/alternatives.ts'
import { withFaultReplaced } from './message/fault-replaced.ts'
import { withLacking } from './named-clips/clips-lacking.ts'
import { withFilmClips } from './named-clips/clips-of-film.ts'
import { withCompilationsNumbered } from './named-clips/compilations-named.ts'
import { withGroupsNumbered } from './named-clips/groups-listed.ts'
import { withJoinedNumbered } from './named-clips/joined-numbered.ts'
import { withShortsNumbered } from './named-clips/shorts-numbered.ts'
import { withSinglesNumbered } from './named-clips/singles-counted.ts'
import { withTeasersOrdered } from './named-clips/teasers-ordered.ts'
import { withGoneLeft } from './short-orders/if-still-there.ts'
import { withOldVersionsLeft } from './short-orders/old-versions.ts'
import { withWithoutTold } from './short-orders/remarks.ts'
import { withSaidOn } from './short-orders/said-on.ts'
import { withSameAgainTold } from './short-orders/same-again.ts'
import { withShortOrdersTold } from './short-orders/short-orders.ts'
import { withTakenFromTold } from './short-orders/taken-from.ts'
import { formOf, type Wish } from './wish.ts'

/** A message about clips that are there, where its own words are short for what they order */
export function asToldOfClips(earlier: Wish, message: string, facts: Facts): string {
  const planned = withFaultReplaced(message)
  const there = thereIn(earlier)
  if (!there) return planned
  const missed = withMissedInClip(planned, there, facts)
  const left = withGoneLeft(missed, presentOf(there, facts), there)
  const text = withGoneNamed(left, there, facts)
  const named = withTeasersOrdered(
    withCompilationsNumbered(withJoinedNumbered(text, there, facts), there, facts),
    earlier,
    facts,
  )
  const written = withLacking(withAlternatives(withWithoutTold(named)), there.results!, facts)
  // Beside an open plan, whoever takes something out may speak of that.
  if (!earlier.isDone) return withTakenFromTold(written, presentOf(there, facts))
  const isOfClips = earlier.results && formOf(earlier) === 'clips'
  if (!isOfClips) return written
  const clips = presentOf(earlier, facts)
  const again = withSameAgainTold(withOldVersionsLeft(withSaidOn(written)), clips)
  const grouped = withGroupsNumbered(withSinglesNumbered(again, clips), clips)
  const numbered = withShortsNumbered(withFilmClips(grouped, clips), clips)
  return withShortOrdersTold(numbered, clips)
}
