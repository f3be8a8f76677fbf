import {
  calledBy,
  clipSaying,
  clipsJoinedIn,
  type ForeseenResult,
  joinedFor,
  joinsLeftIn,
  lookShowing,
  piecesIn,
  placesSaid,
  resultKeyOf,
  titledAnew,
  withVersionsOf,
} from '@kavrix/service-records'

import { doMeet, doOverlap } from '../../choosing/index.ts'
import { withPlanLines } from '../../requests/index.ts'
import { type Brief, looksOf, type PlannedClip } from '../../runs/brief.ts'
import { isJoined, rangeOf } from '../../runs/record/taken.ts'
import { cutOf } from '../wish/clip-cuts/cut-told.ts'
import { shareLineOf } from '../wish/topics/topic-shares.ts'
import { ALL_TOPICS } from '../wish/topics/whole-list.ts'
import { withPiecesChosen } from './pieces-chosen.ts'
import { asPutTogether } from './summary-chosen.ts'

const isNew = ({ projectId }: ForeseenResult): boolean => !projectId

/** What was put together of others tells no story of its own. */
const isNewStory = (each: ForeseenResult): boolean => isNew(each) && !isJoined(each.parts)

const areSame = (one: ForeseenResult[], other: ForeseenResult[]): boolean =>
  new Set(one.map(resultKeyOf)).symmetricDifference(new Set(other.map(resultKeyOf))).size === 0

/** A version that is out is nothing else to choose beside the one that is left. */
function areOfOneStory(one: ForeseenResult, other: ForeseenResult): boolean {
  const [own, next] = [rangeOf(one.parts), rangeOf(other.parts)]
  return doMeet(own, next)
}

/** What was taken out is refused until it is taken in again, or the next message would bring it back. */
function refusedAfter({ refused = [] }: Brief, out: ForeseenResult[], chosen: ForeseenResult[]) {
  const shown = chosen.flatMap(({ parts }) => clipsJoinedIn(parts).map(rangeOf))
  return [...refused, ...out.map(({ parts }) => rangeOf(parts))].filter((part) =>
    shown.every((each) => each.mediaId !== part.mediaId || !doOverlap(each, part)),
  )
}

/** All that a card lists to choose from */
type Listed = Pick<Brief, 'results' | 'others' | 'joining'>

const listedIn = ({ results = [], others = [], joining = [] }: Listed): ForeseenResult[] => [
  ...results,
  ...others,
  ...joining,
]

/**
 * What a plan has told, each put together of what it shows on the card, with just those sentences that were chosen there,
 * and in the shape that it has there
 */
function saidAsChosen(proposed: Brief, edited: Brief): Listed & Pick<Brief, 'further'> {
  const known = new Map(listedIn(edited).map((each) => [resultKeyOf(each), each]))
  const pieces = [...listedIn(proposed), ...(proposed.further ?? [])].flatMap(piecesIn)
  const asChosen = (told: ForeseenResult): ForeseenResult => {
    const own = known.get(resultKeyOf(told))
    if (!own) return told
    const called = own.isNamed ? calledBy(told, own.title) : told
    const together = withPiecesChosen(called, own, pieces)
    const chosen = clipSaying(together, placesSaid(own)) ?? together
    const said = chosen === told ? told : titledAnew(chosen)
    return own.aspect === said.aspect ? said : { ...said, aspect: own.aspect }
  }
  const toldIn = (told?: ForeseenResult[]): ForeseenResult[] | undefined =>
    told && withVersionsOf(told, [...known.values()]).map(asChosen)
  const { results, others, joining, further } = proposed
  return {
    results: toldIn(results),
    others: toldIn(others),
    joining: toldIn(joining),
    further: toldIn(further),
  }
}

const titlesIn = ({ joins = [] }: PlannedClip): string => joins.map(({ title }) => title).join('\n')

/**
 * Clips that are cut, or put together, just as their plan has told it: nobody writes that on a card. One that was drawn
 * before somebody has looked for its stories gets those that were found.
 */
function madeAsTold(clips: PlannedClip[], { clips: told = [] }: Brief): PlannedClip[] {
  const joined = told.filter(({ joins }) => joins)
  let place = 0
  return clips.map((clip) => {
    const { cut, joins, projectId } = clip
    if (joins) {
      const next = joined[place++]
      const same = joined.find((each) => titlesIn(each) === titlesIn(clip))
      return { ...clip, joins: (same ?? next)?.joins }
    }
    if (!cut) return clip
    const own = told.filter((each) => each.cut && each.projectId === projectId)
    return { ...clip, cut: (own.find((each) => each.cut!.told === cut.told) ?? own[0])?.cut }
  })
}

/**
 * Clips of which somebody has chosen the sentences are as long as these, however long they were to be, and finished ones
 * are cut by them from then on. New ones are put together of what they show.
 */
function clipsAsChosen(clips: PlannedClip[] = [], told: Brief, chosen: ForeseenResult[]) {
  const news = chosen.filter(isNew)
  const stories = new Set(listedIn(told).map(({ story }) => story))
  const isAsTold = (each?: ForeseenResult): boolean => stories.has(each?.story) || !each?.story
  return clips.map((clip): PlannedClip => {
    const { projectId = '', becomes } = clip
    if (becomes === 'new' || becomes === 'joined') {
      const own = news.shift()
      if (!own) return clip
      const { joins: _shown, ...look } = clip
      const joins = joinedFor(told, own)
      const planned = joins ? { ...look, joins } : look
      if (isAsTold(own)) return joins ? planned : lookShowing(planned, own)
      const next = lookShowing(planned, own)
      return { ...next, joins: next.joins && joinsLeftIn(next.joins, own), lasting: undefined }
    }
    const own = chosen.find((each) => each.projectId === projectId)
    if (becomes !== 'changed' || !own?.story) return clip
    if (isAsTold(own)) {
      // What was chosen before holds, also where the card is sent again as it was then.
      const before = told.clips?.find((each) => each.projectId === projectId && each.cut)
      return before
        ? { ...clip, cut: before.cut, lasting: before.lasting, isAsLong: before.isAsLong }
        : clip
    }
    const sentences = own.story.sentences.map(({ isSaid, wasSaid = false, ...sentence }) => {
      return { ...sentence, isShown: isSaid, isThere: wasSaid, isOpening: false }
    })
    const { cut } = cutOf({ projectId, name: '', sentences }, placesSaid(own))
    const parts = own.story.whole ? own.parts : cut.parts
    return { ...clip, cut: { ...cut, parts }, lasting: undefined, isAsLong: true }
  })
}

/** Whatever is ordered next comes in the shape that somebody has chosen for all clips. */
function inSharedShape(plan: Brief): Brief {
  const [aspect, ...others] = new Set(looksOf(plan).map((look) => look.aspect))
  return aspect && others.length === 0 ? { ...plan, format: { aspect } } : plan
}

/**
 * A plan as somebody has changed it on its card. Its clips show what it has told, or something else that it has offered,
 * and of that what was chosen.
 */
export const planAsChosen = (proposed: Brief, changed: Brief): Brief =>
  asPutTogether(chosenOf(proposed, changed))

function chosenOf(proposed: Brief, changed: Brief): Brief {
  const edited = inSharedShape(changed)
  const { request, shows, refused, isCountOpen, further } = proposed
  const said = saidAsChosen(proposed, edited)
  const { results = [] } = said
  const listed = listedIn(said)
  const known = new Map(
    [...(said.further ?? []), ...listed].map((each) => [resultKeyOf(each), each]),
  )
  const chosen = (edited.results ?? []).flatMap((each) => known.get(resultKeyOf(each)) ?? [])
  const clips = edited.clips && clipsAsChosen(madeAsTold(edited.clips, proposed), proposed, chosen)
  const told = { ...edited, request, further, clips }
  const asTold = { ...told, others: said.others, shows, refused, isCountOpen }
  // Who has started a card that was drawn before its plan was looked up gets what that said.
  if (proposed.results && !edited.results)
    return { ...asTold, others: undefined, joining: undefined, isForeseen: undefined }
  const before = (proposed.results ?? []).filter(isNewStory)
  const news = chosen.filter(isNewStory)
  const isLeft = (each: ForeseenResult): boolean => !chosen.includes(each)
  const left = listed.filter(isLeft)
  const shown = {
    results: proposed.results && chosen,
    joining: left.filter((each) => !isNew(each)),
  }
  // What was put together and taken out is there to be taken in again.
  if (areSame(before, news))
    return { ...asTold, ...shown, others: said.others && left.filter(isNew) }
  const topics = Map.groupBy(
    news.flatMap((each) => each.topics?.[0] ?? []),
    (topic) => topic,
  )
  return {
    ...told,
    request: withPlanLines(request, [
      ALL_TOPICS,
      ...[...topics].map(([phrase, { length: count }]) => shareLineOf({ phrase, count })),
    ]),
    ...shown,
    others: left.filter((each) => isNew(each) && !news.some((own) => areOfOneStory(own, each))),
    shows: undefined,
    refused: refusedAfter(proposed, results.filter(isNewStory).filter(isLeft), chosen),
    isCountOpen: undefined,
  }
}

/**
 * A plan that was changed on its card, with the clips of its own conversation alone. One that went before comes back once
 * somebody has it stay, as the card says.
 */
export function withOwnClips(plan: Brief, proposed: Brief, sets: string[][]): Brief {
  const present = sets.at(-1) ?? []
  const known = new Set([...sets.flat(), ...(proposed.clips ?? []).map((clip) => clip.projectId)])
  const clips = plan.clips?.flatMap((clip): PlannedClip[] => {
    const { projectId, becomes } = clip
    if (projectId !== undefined && !known.has(projectId)) return []
    const isThere = !projectId || present.length === 0 || present.includes(projectId)
    return [becomes === 'kept' && !isThere ? { ...clip, isBack: true } : clip]
  })
  return clips ? { ...plan, clips } : plan
}
