import type { ForeseenResult } from '@kavrix/service-records'

import { doOverlap } from '../choosing/index.ts'
import { withPlanLines } from '../requests/index.ts'
import type { Brief } from '../runs/brief.ts'
import { rangeOf } from '../runs/run-film.ts'
import { shareLineOf } from './later-message/topic-shares.ts'
import { ALL_TOPICS } from './later-message/whole-list.ts'

const keyOf = ({ projectId, aspect, parts }: ForeseenResult): string =>
  JSON.stringify([projectId, aspect, parts.map((part) => [part.mediaId, part.startMs, part.endMs])])

const isNew = ({ projectId }: ForeseenResult): boolean => !projectId

/**
 * A plan as somebody has changed it on its card. Its clips show what it has told, or something else that it has
 * offered; what was taken out is refused, or the next message would bring it back.
 */
export function planAsChosen(proposed: Brief, edited: Brief): Brief {
  const { request, results = [], others = [], shows, refused = [] } = proposed
  const told = new Map([...results, ...others].map((each) => [keyOf(each), each]))
  const chosen = (edited.results ?? []).flatMap((each) => told.get(keyOf(each)) ?? [])
  const isSame = chosen.filter(isNew).map(keyOf).join() === results.filter(isNew).map(keyOf).join()
  // A card that was drawn before its plan was looked up has chosen nothing.
  if (isSame || !edited.results)
    return {
      ...edited,
      request,
      results: proposed.results,
      others: proposed.others,
      shows,
      refused,
    }
  const out = results.filter((each) => isNew(each) && !chosen.includes(each))
  const topics = chosen.filter(isNew).flatMap((each) => each.topics?.[0] ?? [])
  const shares = [...Map.groupBy(topics, (topic) => topic)]
  return {
    ...edited,
    request: withPlanLines(request, [
      ALL_TOPICS,
      ...shares.map(([phrase, { length: count }]) => shareLineOf({ phrase, count })),
    ]),
    results: chosen,
    others: [...told.values()].filter((each) => isNew(each) && !chosen.includes(each)),
    shows: undefined,
    refused: [...refused, ...out.map(({ parts }) => rangeOf(parts))].filter((part) =>
      chosen.every(
        ({ parts }) => rangeOf(parts).mediaId !== part.mediaId || !doOverlap(rangeOf(parts), part),
      ),
    ),
    isCountOpen: undefined,
  }
}
