import type { Part } from '../../../choosing/index.ts'
import { countNamed } from '../../../requests/index.ts'
import { isMade } from '../../../runs/brief.ts'
import { clausesSaid } from '../clips-together/clauses-said.ts'
import { namesSaidIn } from '../clips-together/names-said.ts'
import { entriesOf, isAmong } from '../clips-together/planned-entries.ts'
import { isShownIn, storyNamed } from '../clips-together/stories-found.ts'
import type { Entry } from '../clips-wanted/there/planned-clips.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { isNew } from '../measures/own-looks.ts'
import { changedWish } from '../message/changed-wish.ts'
import { GOING } from '../message/planned-clips.ts'
import type { Wish } from '../wish.ts'
import { type Joined, showsSame } from './joined-known.ts'
import type { JoinedNamed } from './joined-named.ts'
import { APART, toldAlone } from './parts-as-clips.ts'

const CLAUSE = /(?<=[.!?;,])\s+|\s+(?=(?:and|but|plus)\s)/gi
/** "No teaser after all", but not "no mice in the teaser" */
const REFUSED = /\b(?:no|without|forget(?: about)?|skip|leave out) IT\b/i
const OUT_OF = /\b(?:of|from|in|into|to) IT\b/
/** "Only the teaser" */
const ONLY = /^\W*(?:(?:no|sorry|actually|ok)\W+)*(?:only|just) IT\W*$/i

/** What an open plan does from now on, and what else a message says */
export type Left = { entries: Entry[]; rest: string }

const LEFT_ALONE =
  /\bonly (?:this|that|the)(?: (?:one|new|long|joint|joined|big))* (?:film|clip|video|reel|one) (?:(?:should|must|can|may|will|is to) )?(?:be left|stays?|remains?|is left)\b/i

/** "Only this one film should be left": all finished clips go for the one that a plan puts together. */
export function onlyTogether(text: string, joined: Joined[], plan: Wish): Left | undefined {
  const isNew = joined.length > 0 && joined.every(({ isFinished }) => !isFinished)
  if (!isNew || !LEFT_ALONE.test(text)) return undefined
  const entries = entriesOf(plan).map((entry): Entry => {
    const { projectId } = entry
    return projectId ? { projectId, becomes: 'replaced' } : entry
  })
  return { entries, rest: '' }
}

/** "No teaser after all", "only the long one": a plan once a message has said which whole clips it puts together; `nothing` where it calls off all of it */
export function joinedLeft(
  text: string,
  joined: Joined[],
  named: JoinedNamed[],
  plan: Wish,
): Left | 'nothing' | undefined {
  const entries = entriesOf(plan)
  for (const { ids, text: name, start } of named) {
    const own = joined.find(({ id, isFinished }) => !isFinished && ids.includes(id))
    const ends = [...text.matchAll(CLAUSE)].map(({ index }) => index)
    const from = ends.findLast((end) => end <= start) ?? 0
    const to = ends.find((end) => end > start) ?? text.length
    const it = /^no /i.test(name) ? 'no IT' : 'IT'
    const said = text.slice(from, start) + it + text.slice(start + name.length, to)
    const isOut = REFUSED.test(said) || (GOING.test(said) && !OUT_OF.test(said))
    if (!own || !(isOut || ONLY.test(said))) continue
    const isOwn = (entry: Entry): boolean => showsSame(entry, own.planned[0]!)
    const left = entries.filter((each) => (isOut ? !isOwn(each) : isOwn(each) || !isMade(each)))
    const rest = isOut ? `${text.slice(0, from)} ${text.slice(to)}`.trim() : ''
    return left.length > 0 ? { entries: left, rest } : 'nothing'
  }
  return undefined
}

/** "No trumpet": a first plan without the new clips that a message refuses beside one that is put together */
export function withoutNews(text: string, plan: Wish, facts: Facts): Left | undefined {
  if (plan.isDone || thereIn(plan)) return undefined
  const clauses = clausesSaid(text)
  const names = clauses.flatMap((clause) => namesSaidIn(clause, { titles: [] }))
  const stories = names.map((name) => storyNamed(name.text, facts))
  const entries = entriesOf(plan)
  // What the long one shows, too, goes out of that.
  const isShown = (story: Part): boolean =>
    entries.some(({ joins = [] }) => joins.some((each) => isShownIn(each, story)))
  if (stories.some((story) => story && isShown(story))) return undefined
  const out = entries.filter(
    (each) =>
      isNew(each) &&
      stories.some((story) => story && isAmong(each, [{ title: '', parts: [story] }])),
  )
  const isOnlyOut = clauses.every(({ role, text: said }) => role === 'out' || !/\p{L}/u.test(said))
  return isOnlyOut && out.length === names.length && out.length > 0
    ? { entries: entries.filter((each) => !out.includes(each)), rest: '' }
    : undefined
}

const SINGLY =
  /\b(?:single|separate|individual|own) (?:clips|videos|ones|shorts|reels)\b|\b(?:singly|separately|one by one|on their own)\b|\bsplit (?:it|them)\b/i
const COUNTED = /\b(?:two|three|four|five|six|\d+)\b/i

/** "No, three single clips": a first plan with what it was to put together as clips of their own */
export function joinsApart(text: string, joined: Joined[], plan: Wish): Left | undefined {
  const [own, other] = joined
  if (plan.isDone || thereIn(plan) || !own || other || !(SINGLY.test(text) || APART.test(text)))
    return undefined
  const { joins = [], lasting } = own.planned[0]!
  const [counted] = COUNTED.exec(text) ?? []
  const isOfAll = (countNamed(counted ?? '') ?? joins.length) === joins.length
  if (!isOfAll || joins.some(({ parts }) => parts.length === 0)) return undefined
  const news = joins.flatMap(({ parts, title }) =>
    own.aspects.map((aspect): Entry => {
      return { becomes: 'new', told: toldAlone(parts, title), aspect, isAsLong: !lasting }
    }),
  )
  const isOwn = (entry: Entry): boolean => showsSame(entry, own.planned[0]!)
  return { entries: [...entriesOf(plan).filter((each) => !isOwn(each)), ...news], rest: '' }
}

/** "No, put it back": a plan as it was before its last change, where a message says nothing else */
export function asBefore(text: string, plan: Wish, facts: Facts): Left | undefined {
  const { last, clips = [] } = plan
  if (!last?.clips || plan.isDone || !clips.some(({ joins }) => joins)) return undefined
  const { subjects, passages } = changedWish(plan, text, facts).latest!.said
  const isBack = subjects.includes('back') && passages.length === 0
  return isBack ? { entries: entriesOf(last), rest: '' } : undefined
}
