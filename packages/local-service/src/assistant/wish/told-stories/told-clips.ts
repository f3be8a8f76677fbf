import { doOverlap, type Part } from '../../../choosing/index.ts'
import { tellingStemsIn } from '../../../english/words.ts'
import {
  askedOf,
  messageLineOf,
  namesKind,
  type PlanLine,
  planPiecesOf,
  type Reading,
  readingOf,
  stretchOfPlace,
  withPlanLines,
} from '../../../requests/index.ts'
import type { ToldStory } from '../../../runs/brief.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { wantsFewer } from '../message/giving-way.ts'
import { GOING } from '../message/planned-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { asChange } from '../open-plan/open-plan.ts'
import type { Wish } from '../wish.ts'
import { correctedPlan } from './corrected-plan.ts'
import { refusalIn, withRefused } from './refusal.ts'

/** What a plan is about for the sake of these stories alone */
function piecesOf(stories: ToldStory[], plan: Wish, facts: Facts) {
  const { places } = askedOf(plan.request)
  const staying = plan.shows!.filter((each) => !stories.includes(each))
  const isOfThese = (isIn: (story: ToldStory) => boolean): boolean =>
    stories.some(isIn) && !staying.some(isIn)
  return planPiecesOf(plan.request, presentOf(plan, facts).present).filter(({ end, refuses }) => {
    if (refuses) return false
    if (!end) return isOfThese(({ topics = [] }) => topics.length === 0)
    const [, phrase] = end
    const place = places.find((each) => each.phrase === phrase)
    if (!place) return isOfThese(({ topics = [] }) => topics.some((each) => each.includes(phrase)))
    const part = stretchOfPlace(place, facts.videoMs)
    return !place.isWithin && isOfThese((story) => doOverlap(story, part))
  })
}

/**
 * An open plan once a message has refused some of what it has told: the next likely stories come in
 * their places, or fewer where some are only to go, and all else stays.
 */
export function withoutRefused(plan: Wish, message: string, facts: Facts): Wish | undefined {
  const { shows = [], count = 1 } = plan
  if (shows.length === 0 || plan.open) return undefined
  const { present } = presentOf(plan, facts)
  const said = readingOf(messageLineOf(message), present)
  const corrected = correctedPlan(plan, said, facts)
  if (corrected) return corrected
  const refusal = refusalIn(withRefused(said), plan, facts)
  if (!refusal) return undefined
  if (refusal.places.length === 0) {
    const { latest } = changedWish(plan, message, facts, refusal.left)
    return { ...plan, latest: { ...asChange(latest!), isOfPlanned: true } }
  }
  const { places, left } = refusal
  const stories = places.map((at) => shows[at]!)
  const isNamed = left.passages.some(({ mark }) => mark === 'wanted' || mark === 'from')
  const pieces = piecesOf(stories, plan, facts)
  const isLess = refusal.isGone ?? GOING.test(message)
  const isGone = !isNamed && isLess && places.length < shows.length
  // What those are like that stay is asked for as before.
  const ofAll = places.length === shows.length ? said.struck : []
  const struck = isNamed ? [...ofAll, ...pieces.map(({ told }) => told)] : []
  const read: Reading = { ...left, acts: ['change'], subjects: [], struck }
  const next = changedWish(plan, message, facts, read)
  const ends = isGone ? pieces.flatMap(({ end }): PlanLine[] => (end ? [end] : [])) : []
  const isMoved = left.passages.some(({ mark }) => mark === 'from')
  const newOnes = plan.clips?.filter(({ becomes }) => becomes === 'new') ?? []
  const gone = isGone ? places.map((at) => newOnes[at]) : []
  return {
    ...next,
    clips: plan.clips?.filter((clip) => !gone.includes(clip)),
    request: withPlanLines(next.request, ends),
    count: isGone ? count - places.length : next.count,
    shows: isGone ? shows.filter((each) => !stories.includes(each)) : shows,
    // Who names a part of the film wants it, whatever was refused before.
    refused: isMoved ? undefined : [...(plan.refused ?? []), ...stories.map(partOf)],
    latest: { ...next.latest!, isChange: true },
    last: { ...plan, last: undefined },
  }
}

const NAMING = /^(?:wanted|from|further|count|some)$/

/**
 * An open plan once a message says no more than that some of its stories aren't what somebody wants: as many others
 * come for them, and none of those go that it doesn't name.
 */
export function withOthersFor(plan: Wish, message: string, facts: Facts): Wish | undefined {
  if (plan.isDone || !plan.shows?.length || wantsFewer(message)) return undefined
  const said = readingOf(messageLineOf(message), presentOf(plan, facts).present)
  const { places, isGone } = refusalIn(withRefused(said), plan, facts) ?? { places: [] }
  const isOnlyRefused = !said.passages.some(({ mark }) => NAMING.test(mark))
  // Whoever had named a story themselves wants none in its place.
  const isAnyone = places.every((at) => (plan.shows![at]!.topics ?? []).every(namesKind))
  return places.length > 0 && !isGone && isOnlyRefused && isAnyone
    ? withoutRefused(plan, message, facts)
    : undefined
}

const partOf = ({ mediaId, startMs, endMs }: ToldStory) => ({ mediaId, startMs, endMs })

/** Whoever names all of a story that was refused before wants it after all. */
export function withLetIn(next: Wish, { refused: before = [] }: Wish, facts: Facts): Wish {
  const named = (next.latest?.said.passages ?? [])
    .filter(({ mark }) => mark === 'wanted')
    .map(({ text }) => tellingIn(text))
    .filter(({ length }) => length > 1)
  const isNamed = (part: Part): boolean => {
    const said = tellingStemsIn(facts.saidWithin(part))
    return (
      before.includes(part) && named.some((stems) => stems.every((stem) => said.includes(stem)))
    )
  }
  const refused = next.refused?.filter((part) => !isNamed(part))
  return refused ? { ...next, refused } : next
}
