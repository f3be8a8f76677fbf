import { isDeepStrictEqual } from 'node:util'

import type { ClipSet } from '@kavrix/service-records'

import type { Reading } from '../../../../requests/index.ts'
import { setAfter } from '../../clip-set/clip-set.ts'
import { ALL } from '../../clips-spoken-of/clips-meant.ts'
import { presentOf } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import { namesNone } from '../../named-clips/named-clips.ts'
import type { Wish } from '../../wish.ts'
import { isOrder, partsSaidIn, type Said } from '../named/parts-said.ts'
import { SHAPES } from '../there/planned.ts'
import { isStaying } from './all-as-before.ts'
import { knownOf, storiesCalled } from './stories-called.ts'
import { stepIn } from './version-meant.ts'

/** "As it was before the last change" speaks of all that this did. */
const BEFORE_CHANGE =
  /\bbefore (?:that|this|(?:the|my|your|our) (?:(?:last|latest|previous|recent) )?(?:changes?|edits?|runs?|round|update|step|order))\b/i

/** What there was before the last change: whoever has undone one goes further back. */
function lastSetOf({ made, sets = [] }: Wish, facts: Facts): ClipSet {
  const isThere = (each: ClipSet): boolean => isDeepStrictEqual(each, made)
  const first = sets.findIndex(isThere)
  const earlier = first > 0 ? sets.slice(0, first) : sets
  return facts.resultsOf(earlier.findLast((each) => !isThere(each)) ?? []).projectIds
}

/** "Put everything back", "as it was before the last change" */
const isOfAll = ({ read: { text, subjects, looks } }: Said): boolean =>
  subjects.includes('back') &&
  !subjects.includes('cut') &&
  looks.aspect === undefined &&
  (ALL.test(text) || BEFORE_CHANGE.test(text)) &&
  stepIn(text) === 0

const NAMES = new Set(['results', 'kept', 'wanted', 'unwanted'])

/** Whether it orders more than that clips are there or not: "and make the ring square" */
const isOfLook = (part: Said): boolean =>
  isOrder(part) &&
  (part.besides.some(({ mark }) => !NAMES.has(mark)) ||
    (part.read.looks.aspect ?? part.read.looks.length ?? part.read.looks.level) !== undefined)

/**
 * "Everything back to how it was before that": just the clips that there were before the last change, each in its own
 * version, but those of the stories that a message leaves as they are. Nothing where it speaks of some of them only, or
 * orders anything else.
 */
export function setBefore(there: Wish, said: Reading, facts: Facts): ClipSet | undefined {
  const parts = partsSaidIn(said, said.passages, presentOf(there, facts))
  const isLeaving = (part: Said): boolean =>
    part.names.length > 0 && part.names.every((name) => isStaying(said, part, name))
  if (!parts.some(isOfAll) || parts.some((part) => isOfLook(part) && !isLeaving(part)))
    return undefined
  const before = lastSetOf(there, facts)
  const set = there.results!.projectIds
  const known = knownOf(there, facts)
  const changed = [...new Set(before).symmetricDifference(new Set(set))]
  const names = parts
    .flatMap((part) => [...part.names, ...part.besides].map((name) => ({ part, name })))
    .filter(({ name }) => !namesNone(name.text))
    .map(({ part, name }) => {
      const { aspect } = part.read.looks
      const clips = storiesCalled(name.text, known).flatMap((at) => [
        ...known.stories[at]!.clips,
        ...known.stories[at]!.former,
      ])
      const own = clips.filter(
        ({ shape }) => !aspect || aspect === 'own' || shape === SHAPES[aspect],
      )
      return { isLeft: isStaying(said, part, name), ids: own.map(({ projectId }) => projectId) }
    })
  const staying = names.flatMap(({ isLeft, ids }) => (isLeft ? ids : []))
  const named = names.flatMap(({ isLeft, ids }) => (isLeft ? [] : ids))
  const meant = changed.filter((id) => !staying.includes(id))
  const isUnknown = names.some(({ ids }) => ids.length === 0)
  const isOfSome = named.length > 0 && !meant.every((id) => named.includes(id))
  if (before.length === 0 || meant.length === 0 || isUnknown || isOfSome) return undefined
  if (meant.length === changed.length) return before
  return setAfter([...(there.sets ?? []), set], there.successors ?? {}, {
    out: meant.filter((id) => set.includes(id)),
    back: meant.filter((id) => before.includes(id)),
  })
}
