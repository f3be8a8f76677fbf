import { isDeepStrictEqual } from 'node:util'

import { countNamed, messageLineOf, type Reading } from '../../../requests/index.ts'
import { isMade } from '../../../runs/brief.ts'
import { clausesStaying } from '../clip-set/clips-staying.ts'
import { placesRefused, spokenOfIn } from '../clip-set/clips-unspoken.ts'
import { ALL, REST } from '../clips-spoken-of/clips-meant.ts'
import { isKept } from '../clips-spoken-of/clips-spoken-of.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { clipsNamedOf } from '../clips-wanted/named/clips-named.ts'
import { namesSaidIn } from '../clips-wanted/named/names-said.ts'
import type { Said } from '../clips-wanted/named/parts-said.ts'
import { isTold, plannedBy } from '../clips-wanted/there/planned.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { placesAbout } from '../named-clips/clips-about.ts'
import { formOf, wantsOthers, type Wish } from '../wish.ts'
import { entriesOf, type Entry, planOfEntries, withLost, withStoriesAs } from './plan-entries.ts'

/** "Just the dog" */
const ONLY = /\b(?:only|just|nothing (?:else|but)|no others?|fewer|less|enough)\b/i

/** "I only wanted the suitcases": whatever else is new was a mistake. */
const ONLY_WANTED =
  /\b(?:only|just) (?:wanted|needed|meant|asked for|ordered|(?:want|need)(?= the\b)) (?<name>[^.!?;]+)/i

/** Whether a part of a message only orders what isn't there */
const isOfNew = ({ read, names }: Said): boolean => names.length === 0 && wantsOthers(read)

/** The places of the clips that a message may want to be different; nothing where that may be any */
function placesChanging(said: Reading, clips: PresentPlan): number[] | undefined {
  if (ALL.test(said.text) || REST.test(said.text)) return undefined
  const { parts, places } = namesSaidIn(said, clips)
  const orders = parts.filter(
    (part) => !isOfNew(part) && !part.read.acts.every((act) => act === 'chat'),
  )
  // "Wide, I said"
  if (orders.length === 0 && !parts.some(isOfNew)) return undefined
  const named = orders.map(({ read, names, besides }) => {
    const own = names.filter((each) => !isKept(said, each)).flatMap((each) => places.get(each)!)
    const refused = besides
      .filter(({ mark }) => mark === 'unwanted')
      .flatMap(({ text }) => placesRefused(text, clips))
    const all = [...own, ...refused]
    return all.length > 0 ? all : placesAbout(read.text, { titles: clips.titles })
  })
  return named.some(({ length }) => length === 0) ? undefined : named.flat()
}

const isOfMade = ({ clip }: Entry): boolean => isMade(clip)

/** The stories of an open plan, by what a correction says of them */
function storiesSpokenOf(plan: Wish, before: Entry[], said: Reading, facts: Facts) {
  const { ids, clips } = clipsNamedOf(plan, facts)
  const { going, single } = spokenOfIn(said, clips)
  const changing = placesChanging(said, clips)
  const staying = clausesStaying(said, clips).flatMap(({ places }) => places)
  const placesMarked = (mark: string): number[] =>
    said.passages
      .filter((each) => each.mark === mark)
      .flatMap(({ text }) => placesAbout(text, clips))
  const refused = placesMarked('unwanted')
  const wanted = placesMarked('wanted').filter((at) => !refused.includes(at))
  const placesOf = new Map(
    plannedBy(plan).map(({ id }, at) => [before[at]!.story, ids.indexOf(id)]),
  )
  const isIn =
    (places: number[]) =>
    (story?: number): boolean =>
      story !== undefined && places.includes(placesOf.get(story)!)
  const { name } = ONLY_WANTED.exec(said.text)?.groups ?? {}
  const only = name && thereIn(plan) ? placesAbout(name, { titles: clips.titles }) : []
  const mayGo = isIn([...going, ...single])
  const mayChange = changing ? isIn(changing) : () => true
  return {
    isStaying: isIn(staying),
    isWanted: isIn([...staying, ...wanted]),
    isUnwanted: (story?: number): boolean =>
      story !== undefined && only.some((at) => ids[at]!.startsWith('new ')) && !isIn(only)(story),
    mayGo,
    isUntouched: (story: number): boolean => !mayChange(story) && !mayGo(story),
  }
}

/**
 * What a correction doesn't speak of stays as it was planned, whatever else it was read as: the new stories, also those
 * that somebody has clicked in, and how each is told.
 */
export function withUnspokenKept(plan: Wish, next: Wish, written: string, facts: Facts): Wish {
  const isOpen = !plan.isDone && !next.isDone && !next.isArranged && next.latest?.isChange
  const isOfClips = formOf(plan) === 'clips' && formOf(next) === 'clips' && plan.aspect !== 'own'
  const isAnswer = plan.options?.some(({ reply }) => reply === written)
  const stories = plan.shows?.filter(isTold) ?? []
  if (!isOpen || !isOfClips || isAnswer || stories.length === 0) return next
  const [before, after] = [plan, next].map((each) => entriesOf(each, stories))
  if (!before || !after) return next
  const text = messageLineOf(written)
  const { said } = changedWish(plan, text, facts).latest!
  const { isStaying, isWanted, isUnwanted, mayGo, isUntouched } = storiesSpokenOf(
    plan,
    before,
    said,
    facts,
  )
  const entries = withStoriesAs(after, before, isUntouched).filter(
    ({ story }) => !isUnwanted(story),
  )
  const isThere = ({ story }: Entry): boolean => after.some((each) => each.story === story)
  const gone = before.filter((each) => each.story !== undefined && !isThere(each))
  const marks = said.passages.map(({ mark }) => mark)
  // "No, the one about the goat"
  const isExchange = after.some((each) => each.told && each.story === undefined)
  const isOther = gone.length === before.length || (isExchange && !marks.includes('further'))
  const counted = said.passages.find(({ mark }) => mark === 'count')
  const missing = (countNamed(counted?.text ?? '') ?? 0) - entries.filter(isOfMade).length
  const lost = counted
    ? gone.slice(0, Math.max(0, missing))
    : gone.filter(({ story }) =>
        isOther ? isStaying(story) : isWanted(story) || !(ONLY.test(text) || mayGo(story)),
      )
  const isSame = lost.length === 0 && isDeepStrictEqual(entries, after)
  return isSame ? next : planOfEntries(next, withLost(entries, lost, before), facts)
}
