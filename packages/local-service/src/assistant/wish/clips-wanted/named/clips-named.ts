import { presentOf, type PresentPlan } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import { touchedIn } from '../../open-plan/open-plan.ts'
import type { Wish } from '../../wish.ts'
import { ASPECTS } from '../there/planned-clips.ts'
import { isTold, type Planned, plannedBy } from '../there/planned.ts'
import { thereIn } from '../there/stories-known.ts'

/** All clips that a message may name, and by which id each is known */
export type ClipsNamed = { ids: string[]; clips: PresentPlan }

const titleOf = ({ told }: Planned): string => told?.topics?.join(', ') || told?.title || ''

/** Those that are there, and behind them those that an open plan adds; nothing where none is there */
export function clipsNamedOf(wish: Wish, facts: Facts): ClipsNamed | undefined {
  const there = thereIn(wish)
  if (!there) return undefined
  const { projectIds, shapes } = there.results!
  const clips = presentOf(there, facts)
  if (wish.isDone) return { ids: projectIds, clips }
  const news = plannedBy(wish).filter(({ told }) => told)
  const places = news.map((_, at) => projectIds.length + at)
  const touched = [...touchedIn(wish).map((id) => projectIds.indexOf(id)), ...places]
  const saidIn = ({ told }: Planned): string => (isTold(told!) ? facts.saidWithin(told!) : '')
  return {
    ids: [...projectIds, ...news.map(({ id }) => id)],
    clips: {
      ...clips,
      titles: [...clips.titles, ...news.map(titleOf)],
      shapes: [...shapes, ...news.map(({ shape }) => ASPECTS[shape])],
      said: () => [...clips.said!(), ...news.map(saidIn)],
      ...(news.length > 0 && { newest: places, added: places }),
      touched,
      // Of several, "it" is none.
      spokenOf: touched.length === 1 ? touched : undefined,
    },
  }
}
