import { USUAL_LENGTHS, usualClipMsOf } from '../../../choosing/index.ts'
import { askedOf, isOnlyMood, planPiecesOf, type Present } from '../../../requests/index.ts'
import type { Facts } from '../facts.ts'
import { type NamedClips, withNames } from '../named-clips/clip-names.ts'
import { placesAbout, placesTelling } from '../named-clips/clips-about.ts'
import { allOfFilmCalled } from '../named-clips/clips-grouped.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { formOf, type Wish } from '../wish.ts'

/** What there is when a later message is written, with the length that it may speak of. */
export type PresentPlan = NamedClips & {
  present: Present
  lengthMs: number
  /** How long those were in whose place these came */
  beforeMs?: number
  /** Of each that there is, or else of all that are planned */
  lengthsMs: number[]
  /** The places of the clips that tell a story; of further ones, none where more is told of it than they show */
  tellingOf: (topic: string, isMore: boolean) => number[]
  /** Whether somebody speaks of it in a film, and no clip shows that. */
  isUntold: (topic: string) => boolean
  /** How many were asked for: there may be fewer. */
  ordered: number
  newest: number[]
  added: number[]
}

function usualMsOf({ form, count = 1 }: Present, videoMs: number): number {
  if (form === 'edit') return videoMs
  if (form === 'teaser') return USUAL_LENGTHS.teaser.bestMs
  if (form === 'summary') return Math.min(USUAL_LENGTHS.summary.bestMs, videoMs)
  return usualClipMsOf(videoMs, count)
}

export function newestOf({ isDone, results, newest = [] }: Wish): number[] {
  const { projectIds = [] } = (isDone && results) || {}
  const places = projectIds.flatMap((id, at) => (newest.includes(id) ? at : []))
  return places.length < projectIds.length ? places : []
}

function addedIn({ isDone, results, sets = [] }: Wish): number[] {
  const { projectIds = [] } = (isDone && results) || {}
  const addedTo = (set: string[]): number[] =>
    projectIds.flatMap((id, at) => (set.includes(id) ? [] : at))
  return sets.map(addedTo).findLast(({ length }) => length > 0) ?? []
}

const meanOf = (lengths: number[]): number =>
  lengths.reduce((sum, each) => sum + each / lengths.length, 0)

/** Nobody has told how many clips there are to be. */
const SEVERAL = 2

export function presentOf(wish: Wish, facts: Facts): PresentPlan {
  const isMade = wish.isDone === true
  const made = withNames(
    (isMade && wish.results) || { projectIds: [], titles: [], shapes: [] },
    facts,
  )
  const { projectIds, lengthsMs = [] } = made
  const form = formOf(wish)
  const count = form === 'clips' ? projectIds.length || wish.count : 1
  const titles =
    projectIds.length > 0 ? made.titles : Array.from({ length: count ?? SEVERAL }, () => '')
  const told = { state: isMade ? 'made' : 'plan', form, count } as const
  const madeMs = meanOf(lengthsMs)
  const gone = Object.entries(wish.successors ?? {}).flatMap(([id, next]) =>
    projectIds.includes(next) ? id : [],
  )
  const knownMs = madeMs || askedOf(wish.request).length?.bestMs
  const lengthMs = knownMs ?? usualMsOf(told, facts.videoMs)
  /** How many stories of the films tell all that a topic names: "until you touched it" is no touching one. */
  const storiesTelling = (topic: string): number => {
    const stems = isOnlyMood(topic) ? [] : tellingIn(topic)
    if (stems.length === 0) return 0
    return facts.storiesTold().filter((story) => {
      const told = tellingIn(facts.saidWithin(story))
      return stems.every((stem) => told.includes(stem))
    }).length
  }
  const formerIds = Object.keys(wish.makings ?? {}).filter((id) => !projectIds.includes(id))
  const former = withNames(facts.resultsOf(formerIds), facts)
  return {
    ...made,
    // What a clip tells that went is no other one that only comes close to it.
    meant: (name) => (placesTelling(name, former).length > 0 ? [] : made.meant!(name)),
    present: {
      ...told,
      seconds: knownMs && Math.round(knownMs / 1_000),
      about: planPiecesOf(wish.request, told).map((piece) => piece.told),
    },
    lengthMs,
    beforeMs: meanOf(facts.resultsOf(gone).lengthsMs ?? []) || undefined,
    lengthsMs: lengthsMs.length > 0 ? lengthsMs : [lengthMs],
    titles,
    tellingOf: (topic, isMore) => {
      if (!isMade || projectIds.length === 0) return []
      const told = facts
        .showing(topic, placesAbout(topic, { titles }).length === 1)
        .map((ids) => [...projectIds.keys()].filter((at) => ids.includes(projectIds[at]!)))
      const meant = isMore ? told : told.slice(0, 1)
      return meant.every(({ length }) => length > 0) ? [...new Set(meant.flat())] : []
    },
    isUntold: (topic) =>
      isMade &&
      placesTelling(topic, made).length === 0 &&
      !allOfFilmCalled(topic, made)?.length &&
      storiesTelling(topic) > 0,
    ordered: wish.count ?? 1,
    newest: newestOf(wish),
    added: addedIn(wish),
    spokenOf: wish.spokenOf,
  }
}
