import { lengthOf } from '../../../../choosing/index.ts'
import { presentOf, type PresentPlan } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import { NAMES_TOGETHER } from '../../named-clips/clip-names.ts'
import { touchedIn } from '../../open-plan/open-plan.ts'
import type { Wish } from '../../wish.ts'
import { ASPECTS } from '../there/planned-clips.ts'
import { isTold, type Planned, plannedBy, toldMsOf } from '../there/planned.ts'
import { thereIn } from '../there/stories-known.ts'

/** All clips that a message may name, and by which id each is known */
export type ClipsNamed = { ids: string[]; clips: PresentPlan }

const titleOf = ({ told, clip }: Planned): string =>
  clip.joins ? NAMES_TOGETHER : told?.topics?.join(', ') || told?.title || ''

const saidIn = ({ told }: Planned, facts: Facts): string =>
  told && isTold(told) ? facts.saidWithin(told) : ''

const lengthMsOf = ({ told, clip: { joins = [] } }: Planned): number =>
  told
    ? toldMsOf(told)
    : joins.flatMap(({ parts }) => parts.map(lengthOf)).reduce((sum, each) => sum + each, 0)

/** The clips of a first plan, which people name as if they were there */
function clipsPlannedOf(plan: Wish, facts: Facts): ClipsNamed {
  const planned = plannedBy(plan)
  const lengthsMs = planned.map(lengthMsOf)
  const clips = presentOf(plan, facts)
  return {
    ids: planned.map(({ id }) => id),
    clips: {
      ...clips,
      present: { ...clips.present, state: 'made', count: planned.length },
      titles: planned.map(titleOf),
      shapes: planned.map(({ shape }) => ASPECTS[shape]),
      lengthsMs,
      said: () => planned.map((each) => saidIn(each, facts)),
      meant: undefined,
    },
  }
}

/** Those that are there, and behind them those that an open plan adds */
export function clipsNamedOf(wish: Wish, facts: Facts): ClipsNamed {
  const there = thereIn(wish)
  if (!there) return clipsPlannedOf(wish, facts)
  const { projectIds, shapes } = there.results!
  const clips = presentOf(there, facts)
  if (wish.isDone) return { ids: projectIds, clips }
  const news = plannedBy(wish).filter(({ told }) => told)
  const places = news.map((_, at) => projectIds.length + at)
  const touched = [...touchedIn(wish).map((id) => projectIds.indexOf(id)), ...places]
  return {
    ids: [...projectIds, ...news.map(({ id }) => id)],
    clips: {
      ...clips,
      titles: [...clips.titles, ...news.map(titleOf)],
      shapes: [...shapes, ...news.map(({ shape }) => ASPECTS[shape])],
      said: () => [...clips.said!(), ...news.map((each) => saidIn(each, facts))],
      ...(news.length > 0 && { newest: places, added: places }),
      touched,
      // Of several, "it" is none.
      spokenOf: touched.length === 1 ? touched : undefined,
    },
  }
}
