import { type ForeseenResult, resultKeyOf } from '@kavrix/service-records'

import { doOverlap } from '../choosing/index.ts'
import { withPlanLines } from '../requests/index.ts'
import type { Brief } from '../runs/brief.ts'
import { rangeOf } from '../runs/run-film.ts'
import { shareLineOf } from './later-message/topic-shares.ts'
import { ALL_TOPICS } from './later-message/whole-list.ts'

const isNew = ({ projectId }: ForeseenResult): boolean => !projectId

const areAlike = (one: ForeseenResult[], other: ForeseenResult[]): boolean =>
  one.map(resultKeyOf).join() === other.map(resultKeyOf).join()

/** What was taken out is refused until it is taken in again, or the next message would bring it back. */
function refusedAfter({ refused = [] }: Brief, out: ForeseenResult[], chosen: ForeseenResult[]) {
  const shown = chosen.map(({ parts }) => rangeOf(parts))
  return [...refused, ...out.map(({ parts }) => rangeOf(parts))].filter((part) =>
    shown.every((each) => each.mediaId !== part.mediaId || !doOverlap(each, part)),
  )
}

/** A plan as somebody has changed it on its card. Its clips show what it has told, or something else that it has offered. */
export function planAsChosen(proposed: Brief, edited: Brief): Brief {
  const { request, results = [], others = [], joining = [], shows, refused, isCountOpen } = proposed
  const asTold = { ...edited, request, others: proposed.others, shows, refused, isCountOpen }
  // Who has started a card that was drawn before its plan was looked up gets what that said.
  if (proposed.results && !edited.results)
    return { ...asTold, others: undefined, joining: undefined, isForeseen: undefined }
  const known = new Map(
    [...results, ...others, ...joining].map((each) => [resultKeyOf(each), each]),
  )
  const chosen = (edited.results ?? []).flatMap((each) => known.get(resultKeyOf(each)) ?? [])
  const [before, news] = [results.filter(isNew), chosen.filter(isNew)]
  const isLeft = (each: ForeseenResult): boolean => !chosen.includes(each)
  const left = [...known.values()].filter(isLeft)
  const shown = {
    results: proposed.results && chosen,
    joining: left.filter((each) => !isNew(each)),
  }
  if (areAlike(before, news)) return { ...asTold, ...shown }
  const topics = Map.groupBy(
    news.flatMap((each) => each.topics?.[0] ?? []),
    (topic) => topic,
  )
  return {
    ...edited,
    request: withPlanLines(request, [
      ALL_TOPICS,
      ...[...topics].map(([phrase, { length: count }]) => shareLineOf({ phrase, count })),
    ]),
    ...shown,
    others: left.filter(isNew),
    shows: undefined,
    refused: refusedAfter(proposed, before.filter(isLeft), chosen),
    isCountOpen: undefined,
  }
}
