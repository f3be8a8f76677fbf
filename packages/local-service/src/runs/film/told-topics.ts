import { type LikelyPassage, saidPassagesOf } from '../../choosing/index.ts'
import { isOfFilms } from '../../film-names/film-words.ts'
import {
  type Asked,
  type AskedTopic,
  type Share,
  sharesOf,
  topicsSought,
} from '../../requests/index.ts'
import { askedIn } from '../asked/asked-in.ts'
import type { Brief, ToldStory } from '../brief.ts'
import type { RunFilm } from './run-film.ts'

/** A topic of a brief, with its passages where words alone tell them. */
export type ToldTopic = {
  topic: AskedTopic
  count: number
  /** Any story will do that comes closest. */
  isAny: boolean
  isMore: boolean
  passages?: LikelyPassage[]
}

/** So many at least tell what a summary is about. */
const PARTS_OF_SUMMARY = 5

/** What a brief wants of its clips, or of the parts of its summary */
export const sharesFor = ({ outputs }: Brief, { wanted, isSummary }: Asked): Share[] =>
  sharesOf(wanted, isSummary ? PARTS_OF_SUMMARY : outputs)

/** Of what a plan has told by just these words, nobody looks for any other story. */
const isMeantIn = (told: ToldStory[], { phrase }: AskedTopic, count: number): boolean =>
  told.filter(({ isMeant, topics }) => isMeant && topics?.includes(phrase)).length >= count

export function topicsOf(brief: Brief, { videos, topicsBefore, told }: RunFilm): ToldTopic[] {
  const asked = askedIn(videos, brief)
  const { isSummary } = asked
  if (brief.goal === 'EDIT') return []
  return sharesFor(brief, asked).flatMap((share) =>
    topicsSought(share).flatMap((topic) => {
      const { count } = share
      if (isMeantIn(told, topic, count)) return []
      const isOfFilmsAlone = isOfFilms(topic.stems)
      const passages = isOfFilmsAlone ? [] : saidPassagesOf(videos, topic, count)
      // Of any story somebody can say how funny it is beside the others.
      const isAny = topic.isKind === true && !isSummary
      const isMore = asked.isMore && topicsBefore.includes(topic.phrase)
      return { topic, count, isAny, isMore, passages }
    }),
  )
}

/** Whether words alone tell what a brief wants. */
export const isToldByWords = (brief: Brief, film: RunFilm): boolean =>
  topicsOf(brief, film).every(({ passages }) => passages)
