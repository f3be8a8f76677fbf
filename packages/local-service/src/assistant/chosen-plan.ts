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
  const { request, results = [], others = [], shows, refused, isCountOpen } = proposed
  const told = { request, results: proposed.results, others: proposed.others }
  const asTold = { ...edited, ...told, shows, refused, isCountOpen }
  // Who has started a card that was drawn before its plan was looked up gets what that said.
  if (proposed.results && !edited.results)
    return { ...asTold, results: undefined, others: undefined, isForeseen: undefined }
  const known = new Map([...results, ...others].map((each) => [resultKeyOf(each), each]))
  const chosen = (edited.results ?? []).flatMap((each) => known.get(resultKeyOf(each)) ?? [])
  const [before, news] = [results.filter(isNew), chosen.filter(isNew)]
  if (areAlike(before, news)) return asTold
  const topics = Map.groupBy(
    news.flatMap((each) => each.topics?.[0] ?? []),
    (topic) => topic,
  )
  const isLeft = (each: ForeseenResult): boolean => !chosen.includes(each)
  return {
    ...edited,
    request: withPlanLines(request, [
      ALL_TOPICS,
      ...[...topics].map(([phrase, { length: count }]) => shareLineOf({ phrase, count })),
    ]),
    results: chosen,
    others: [...known.values()].filter((each) => isNew(each) && isLeft(each)),
    shows: undefined,
    refused: refusedAfter(proposed, before.filter(isLeft), chosen),
    isCountOpen: undefined,
  }
}
