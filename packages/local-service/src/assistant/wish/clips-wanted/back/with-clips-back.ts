import { type ClipSet, withBack } from '@kavrix/service-records'

import { SHAPE } from '../../../../requests/index.ts'
import type { PlannedClip } from '../../../../runs/brief.ts'
import { filled, REPLIES } from '../../../replies.ts'
import { arranged, keepingOf } from '../../clip-set/arranged.ts'
import { newestOf } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import { keepsPresent, withoutKeeping } from '../../finished-clips/versions-kept.ts'
import type { Latest, Wish } from '../../wish.ts'
import { clipsCalledBack, clipsStillThere } from './clips-called-back.ts'
import type { Beside } from './said-beside.ts'
import type { Back } from './version-meant.ts'

/** Each comes to the place of the clip that is there instead, or to the one that it had. */
export const setWith = (there: Wish, back: Back[]): ClipSet =>
  back.reduce(
    (set, { id, now }) =>
      now
        ? set.map((each) => (each === now ? id : each))
        : withBack([...(there.sets ?? []), set], there.successors ?? {}, id, true),
    there.results!.projectIds,
  )

/** Marked as a name, though it only points */
const THAT_ONE = /\b(?:that|this) one\b/i
const POINTING = /\b(?:it|(?:that|this)(?: one)?)\b/i

/** "But in square", "and a bit shorter" */
const ONLY_LOOK = new RegExp(
  String.raw`^\W*(?:(?:and|but|just|only|please)\b\W*)*(?=(?:(?:in|as) (?:an? )?)?${SHAPE}\W*(?:please\W*)?$|(?:a (?:bit|little) )?(?:shorter|longer)\b)`,
  'i',
)

/** "Make it square": a single clip is "it", but not in "lose the van one, everybody has seen it". */
function withNumber({ text, isNaming }: Beside, [place, ...others]: number[]): string {
  if (place === undefined || others.length > 0 || (isNaming && !THAT_ONE.test(text))) return text
  const clip = filled(REPLIES.which.name, { number: place + 1 })
  return text.replace(POINTING, clip).replace(ONLY_LOOK, `${clip} `)
}

/**
 * What there is once the clips are back that a message names, and all else is done that it orders; those that are there
 * already only stay. Nothing where it wants none back, or where it isn't sure which and nobody has `chosen` some:
 * `wishAfter` reads what it says beside.
 */
export function withClipsBack(
  there: Wish,
  latest: Latest,
  facts: Facts,
  wishAfter: (there: Wish, text: string) => Wish | undefined,
  chosen: string[] = [],
): Wish | undefined {
  const called = clipsCalledBack(there, latest.said, facts, chosen)
  if (!called) {
    const stillThere = chosen.length > 0 ? [] : clipsStillThere(there, latest.said, facts)
    return stillThere.length > 0
      ? { ...there, latest: { ...latest, acts: ['chat'], isChange: false, stillThere } }
      : undefined
  }
  const { back } = called
  const set = called.set ?? setWith(there, back)
  const own: Wish = {
    ...arranged(there, set, facts),
    latest: {
      ...latest,
      acts: ['tool'],
      isChange: false,
      isOfAll: called.isOfAll,
      isOfKnownBack: true,
    },
  }
  const near = (there.spokenOf ?? newestOf(there)).map((at) => there.results!.projectIds[at]!)
  const places = back.map(({ id }) => set.indexOf(id))
  const rest = called.rest
    .map((each) => withNumber(each, each.isBefore ? near.map((id) => set.indexOf(id)) : places))
    .map((text) => (keepsPresent(latest.said.text) ? withoutKeeping(text) : text))
    .join(' ')
    .trim()
  if (!rest) return own
  // What else is ordered is said of the clips as they are then: "the goat back how it was, and make it square"
  if (back.length === 0) return wishAfter(there, rest)
  const talk = there.talk && { ...there.talk, from: set }
  const next = wishAfter({ ...own, talk, isArranged: undefined, spokenOf: places }, rest)
  if (next?.isArranged) return { ...arranged(there, next.made!, facts), latest: own.latest }
  if (next?.open !== 'changed' || !next.clips)
    return { ...own, latest: { ...own.latest!, undone: [rest] } }
  const isBack = (each: PlannedClip): boolean =>
    each.becomes === 'kept' && back.some(({ id }) => id === each.projectId)
  const clips = next.clips.map((each) => (isBack(each) ? { ...each, isBack: true } : each))
  const gone = back.flatMap(({ now }): PlannedClip[] =>
    now ? [{ projectId: now, becomes: 'replaced' }] : [],
  )
  return { ...next, ...keepingOf(there), clips: [...clips, ...gone], before: there }
}
