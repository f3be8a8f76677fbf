import {
  besideUnwanted,
  type LikelyPassage,
  openPassagesOf,
  withWholeRange,
} from '../../choosing/index.ts'
import { GUESSED, LIKELY } from './likeness.ts'
import type { RunFilm } from './run-film.ts'
import type { ToldTopic } from './told-topics.ts'

/** With the topic that it is about, as a plan names that. */
export type TopicPassage = LikelyPassage & { topic: string }

/** Who is greeted in a goodbye was mostly spoken of before. */
const AT_EDGE = 0.8
/** Of two that are nearly as likely, the one that says it is meant. */
const UNSAID = 0.85

/**
 * Where a story is about a topic, another one that only touches it is none. Who wants several clips
 * about something, or more of them, wants neither the welcome nor the goodbye among them.
 */
export function openIn(film: RunFilm, told: ToldTopic): TopicPassage[] {
  const { topic, count, isAny, isMore, passages = [] } = told
  const worthAtEdge = count > 1 || isAny || isMore ? GUESSED : AT_EDGE
  const worthOf = ({ isAtEdge, isSaid, likeness }: LikelyPassage): number =>
    likeness * (isAtEdge ? worthAtEdge : 1) * (isSaid ? 1 : UNSAID)
  const named = isAny ? passages : besideUnwanted(film, passages)
  const open = openPassagesOf(film, named).toSorted((left, right) => worthOf(right) - worthOf(left))
  const [first] = open
  const isOfAll = isAny && topic.stems.length === 0
  if (!first || !(isOfAll || first.isSaid || first.likeness >= LIKELY.first)) return []
  const least = Math.max(LIKELY.further, first.likeness * GUESSED)
  return open
    .filter((passage) => isAny || passage === first || passage.likeness >= least)
    .map((passage) => {
      const isAll = passage === first && count === 1 && !isAny
      const told = isAll ? withWholeRange(film.videos, topic, passage) : passage
      return { ...told, topic: topic.phrase }
    })
}
