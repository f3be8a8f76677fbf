import { calledBy, doShareFilm, type ForeseenResult, openPlanIn } from '@kavrix/service-records'

import type { Brief } from '../../runs/brief.ts'
import { isJoined } from '../../runs/record/taken.ts'
import type { Message } from '../conversation/conversation-shelf.ts'

const isOfSameClip = (one: ForeseenResult, other: ForeseenResult): boolean =>
  one.projectId === other.projectId &&
  isJoined(one.parts) === isJoined(other.parts) &&
  doShareFilm(one.parts, other.parts)

/** A plan whose clips are called as somebody has written in the open one, whatever else of them changes */
export function withTitlesKept(plan: Brief, messages: Message[]): Brief {
  const open = openPlanIn(messages)?.parts.find((part) => part.type === 'brief')?.brief
  const named = open?.results?.filter(({ isNamed }) => isNamed) ?? []
  const results = plan.results?.map((result) => {
    const own = result.isNamed ? undefined : named.find((each) => isOfSameClip(each, result))
    return own ? calledBy(result, own.title) : result
  })
  return { ...plan, results }
}
