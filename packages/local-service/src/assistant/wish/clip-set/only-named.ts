import type { MarkedPassage } from '../../../requests/index.ts'
import { ALL, IT, REST } from '../clips-spoken-of/clips-meant.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { storyNamesOf } from '../clips-wanted/back/story-names.ts'
import { isOrder, partsSaidIn } from '../clips-wanted/named/parts-said.ts'
import { pointsAtGone } from '../clips-wanted/taken-out.ts'
import { storiesKnown, thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import type { NamedClips } from '../named-clips/clip-names.ts'
import { placesTelling } from '../named-clips/clips-about.ts'
import { OLD } from '../named-clips/clips-grouped.ts'
import { placesMentioned } from '../named-clips/clips-mentioned.ts'
import { namesPlace, placesCounted, placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { Wish } from '../wish.ts'
import { ofUnknown } from './arranged.ts'
import { earlierIn } from './clips-gone.ts'
import { unnamedBack } from './unnamed-back.ts'

const PERSON = /\b(?:him|her|them)\b/i
const NAME = /(?<![.!?]\s+|^)\b\p{Lu}\p{Ll}+/gu

/** "Our treasurer misses Ravi. Bring him back": the story of the person who was named last, if only one tells of them */
const placesOfPerson = (before: string, clips: NamedClips): number[] =>
  [...before.matchAll(NAME)]
    .map(([name]) => placesTelling(name, clips))
    .findLast(({ length }) => length === 1) ?? []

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
  if (isOfOthers || next.latest.isOfAll || next.latest.isOfKnownBack) return next
  const set = there.results!.projectIds
  const back = next.made.filter((id) => !set.includes(id))
  const changed = [...back, ...set.filter((id) => !next.made!.includes(id))]
  const stories = storiesKnown(there, facts)
  const clips = storyNamesOf(stories, facts)
  const gone = back.length > 0 ? facts.resultsOf(earlierIn(there)) : undefined
  if (names.length === 0) {
    const isNamed = passages.some((each) => namesPlace(each.text.replace(OLD, '')))
    const isTold = isNamed || placesTelling(text, clips).length > 0
    const { made, latest } = next
    return gone && !isTold ? unnamedBack(there, { ...next, made, latest }, stories, facts) : next
  }
  // "The heckler one is fine" orders nothing.
  const here = presentOf(there, facts)
  const parts = partsSaidIn(next.latest.said, passages, here)
  const told = parts.flatMap((part, at) => {
    if (!isOrder(part)) return []
    const own = placesTelling(part.read.text, clips)
    const before = parts.slice(0, at).map(({ read }) => read.text)
    // "The pumpkin one is too good to keep. Can he have it as it was?"
    const it = IT.test(part.read.text) ? placesMentioned(before.join(' '), clips) : []
    const person = PERSON.test(part.read.text) ? placesOfPerson(before.join(' '), clips) : []
    const meant = part.names.concat(part.besides).flatMap((each) => placesNamed(each.text, clips))
    return [...own, ...meant, ...person, ...(it ?? []).slice(-1)]
  })
  const named = [
    ...passages
      .filter((each) => tellingIn(each.text).length === 0)
      .flatMap((each) => placesCounted(each.text, set.length).map((at) => set[at]!)),
    // "The touching ones" are so among those that are there.
    ...names.flatMap((each) => placesNamed(each.text, here).map((at) => set[at]!)),
    // "Leave her in", right after she was taken out
    ...parts.flatMap(({ read }) => pointsAtGone(there, read.text)),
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
  return { ...ofUnknown(there, next.latest, gone), order: next.latest.said }
}
