import { type ClipSet, successorIn } from '@kavrix/service-records'

import { inDigits } from '../../../requests/index.ts'
import type { Facts } from '../facts.ts'
import { withNames } from '../named-clips/clip-names.ts'
import { isOfSeveral, placesTelling } from '../named-clips/clips-about.ts'
import { LASTING, lastingAs } from '../named-clips/lasting-as.ts'
import { placesCounted, placesNamed, tellsApart } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { formerNamed, type SetOrder } from './clip-set.ts'
import type { Clips } from './clips-gone.ts'

/** "Bring the wedding back", "can I have the first clip again", but not "the back row" */
export const BACK =
  /\b(?:bring|put|get|give|want|have|take|need|like|go|add)\b[^.!?]*\bback\b|\b(?:have|want|like|need|see)\b[^.!?]*\b(?:again|from before)\b|\b(?:restore|return|undo)\b/i
/** "And the first one as well", but not "too short" */
export const AS_WELL = /\b(?:keep|also|too(?! (?!please)\w)|as well|both|beside)\b/i
/** What somebody wants in the place of what there is now */
export const INSTEAD =
  /\b(?:instead|rather|undo|revert|back to|how|as (?:it|they) (?:was|were)|olde?r?|originals?|previous|earlier|versions?|better|before)\b/i
/** "Put that back", but not "bring that one with the dog back" */
const POINTING = /\b(?:it|that|this|them|those|these)(?: ones?)? (?:\w+ )?(?:back|again)\b/i
const COMPARED = /\bthe (long|short)(?:er)? (?:[\p{L}'’-]+ ){0,3}?(?:one|version|clip)\b/iu
const OLD = /\b(?:old|older|original|previous|earlier)\b/i

/** Of the versions of a clip that all tell what somebody names, the one that went last */
function latestOf(id: string, telling: ClipSet, clips: Clips): string {
  const next = clips.successors[id]
  const isVersion = next !== undefined && !clips.set.includes(next) && telling.includes(next)
  return isVersion ? latestOf(next, telling, clips) : id
}

/** Of all that a clip has been, the one that lasts as long as somebody says */
function versionLasting(id: string, text: string, clips: Clips, facts: Facts): string {
  const [length] = LASTING.exec(inDigits(text)) ?? []
  const lastOf = (each: string): string => {
    const next = clips.successors[each]
    return next === undefined ? each : lastOf(next)
  }
  const versions = facts.resultsOf(clips.all.filter((each) => lastOf(each) === lastOf(id)))
  const places = length ? lastingAs(length, [...versions.titles.keys()], versions.lengthsMs) : []
  return places.length === 1 ? versions.projectIds[places[0]!]! : id
}

type Called = { ids: ClipSet; /** What came in its place is called so, too. */ isThere: boolean }

/** The earlier clips that a name means: of one that is still there, what it was before. */
export function calledBack(words: string, clips: Clips, facts: Facts): Called {
  const { set, sets, earlier, successors } = clips
  const all = withNames(facts.resultsOf([...set, ...earlier]), facts)
  const known = { ...all, areVersions: true }
  const idsOf = (places: number[]): ClipSet => places.map((at) => known.projectIds[at]!)
  const isGone = (id: string): boolean => !set.includes(id)
  if (!tellsApart(words)) {
    // Whoever was asked which one they want back chooses it by a number that no clip has now.
    const chosen = idsOf(placesCounted(words, known.titles.length)).filter(isGone)
    const former = formerNamed(sets, words)
    return { ids: former.length > 0 ? former : chosen, isThere: false }
  }
  const telling = idsOf(placesTelling(words, known))
  const among = idsOf(placesNamed(words, known))
  // Where nobody can tell which version is meant, the clip that is there is known.
  const there = withNames(facts.resultsOf(set), facts)
  const named = among.length > 0 ? among : placesNamed(words, there).map((at) => set[at]!)
  const gone = named.filter(isGone).map((id) => latestOf(id, telling, clips))
  const before = named.flatMap((id) => earlier.findLast((each) => successors[each] === id) ?? [])
  const former = gone.length > 0 ? (isOfSeveral(words) ? gone : gone.slice(-1)) : before
  // What is there already needs not come back.
  const ids = former.length > 0 ? former : named
  const isThere = ids.some((id) => telling.includes(successorIn(set, successors, id) ?? ''))
  return { ids: [...new Set(ids)], isThere }
}

/** "That's better. Bring the dog back": the sentence that calls something back */
const backIn = (text: string): string =>
  text.split(/(?<=[.!?])\s+/).findLast((sentence) => BACK.test(sentence)) ?? text

/** Whether what comes back takes the place of what came for it: "the old one back", "back to how it was" */
export const wantsAsBefore = (text: string): boolean =>
  !AS_WELL.test(text) && INSTEAD.test(backIn(text))

/** What a message does that calls clips back by their names; nothing where one of them may be any. */
export function namedBack(
  names: string[],
  text: string,
  clips: Clips,
  facts: Facts,
): SetOrder | undefined {
  // "The candle clip, the 12 second one" names one twice.
  const isOfLength = (words: string): boolean =>
    LASTING.test(inDigits(words)) && !tellingIn(words)[0]
  const telling = names.every(isOfLength) ? names : names.filter((words) => !isOfLength(words))
  const called = telling.map((words) => calledBack(words, clips, facts))
  if (called.some(({ ids }) => ids.length === 0)) return undefined
  // "The boots one has lost its ending, put that back"
  const isAsBefore = POINTING.test(text) && called.every(({ isThere }) => isThere)
  return {
    back: [
      ...new Set(
        called.flatMap(({ ids }) => ids.map((id) => versionLasting(id, text, clips, facts))),
      ),
    ],
    isInstead: (isAsBefore && !AS_WELL.test(text)) || wantsAsBefore(text),
  }
}

/** "The long version again", "the old one", of one that is the long or the old one already */
export function isAsWanted(text: string, back: ClipSet, clips: Clips, facts: Facts): boolean {
  const [, length] = COMPARED.exec(text) ?? []
  const isLonger = /\btoo short\b/i.test(text) || length?.toLowerCase() === 'long'
  const isShorter = /\btoo long\b/i.test(text) || length?.toLowerCase() === 'short'
  const step = Number(isLonger) - Number(isShorter)
  const lengthOf = (id: string): number => facts.resultsOf([id]).lengthsMs?.[0] ?? 0
  const isOld = OLD.test(text)
  const { set, all, successors } = clips
  return back.every((id) => {
    const next = successorIn(set, successors, id)
    if (next === undefined) return false
    const isNewer = all.indexOf(id) > all.indexOf(next)
    return (isOld && isNewer) || step * (lengthOf(next) - lengthOf(id)) > 0
  })
}
