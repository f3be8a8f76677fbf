import type { MarkedPassage } from '../../../requests/index.ts'
import { ALL, REST } from '../clips-spoken-of/clips-meant.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { storyNamesOf } from '../clips-wanted/back/story-names.ts'
import { isOrder, partsSaidIn } from '../clips-wanted/named/parts-said.ts'
import { storiesKnown, thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { placesTelling } from '../named-clips/clips-about.ts'
import { placesCounted } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { Wish } from '../wish.ts'
import { ofUnknown } from './arranged.ts'
import { earlierIn } from './clips-gone.ts'

const isName = ({ mark, text }: MarkedPassage): boolean =>
  /^(?:results|wanted|unwanted)$/.test(mark) && tellingIn(text).length > 0

/**
 * Clips go and come back at once, so these are only such as a message names, or what came in the place of one that it
 * names: where others would, it is asked which are meant, and all stay.
 */
export function withOnlyNamed(earlier: Wish, next: Wish, facts: Facts): Wish {
  const there = thereIn(earlier)
  if (!there || !next.isArranged || !next.made || !next.latest) return next
  const { text, passages } = next.latest.said
  const names = passages.filter(isName)
  const isOfOthers = ALL.test(text) || REST.test(text)
  if (names.length === 0 || isOfOthers) return next
  const set = there.results!.projectIds
  const back = next.made.filter((id) => !set.includes(id))
  const changed = [...back, ...set.filter((id) => !next.made!.includes(id))]
  const stories = storiesKnown(there, facts)
  const clips = storyNamesOf(stories, facts)
  // "The heckler one is fine" orders nothing.
  const orders = partsSaidIn(next.latest.said, passages, presentOf(there, facts)).filter(isOrder)
  const told = orders.flatMap(({ read }) => placesTelling(read.text, clips))
  const named = [
    ...passages
      .filter((each) => tellingIn(each.text).length === 0)
      .flatMap((each) => placesCounted(each.text, set.length).map((at) => set[at]!)),
    ...told.flatMap((at) =>
      [...stories[at]!.clips, ...stories[at]!.former].map(({ projectId }) => projectId),
    ),
  ]
  const { successors = {} } = there
  const isMeant = (id: string): boolean =>
    named.includes(id) ||
    changed.some(
      (other) => named.includes(other) && (successors[other] === id || successors[id] === other),
    )
  if ((told.length === 0 && back.length === 0) || changed.every(isMeant)) return next
  const gone = back.length > 0 ? facts.resultsOf(earlierIn(there)) : undefined
  return { ...ofUnknown(there, next.latest, gone), order: next.latest.said }
}
