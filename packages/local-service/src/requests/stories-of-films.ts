import { filmWordsIn, isOfWholeFilms } from '../film-names/film-words.ts'
import type { AskedTopic, WantedTopic } from './words/topics.ts'

const filmOf = ({ phrase }: AskedTopic): string | undefined => filmWordsIn(phrase)[0]

const isFilm = (topic: AskedTopic): boolean =>
  filmOf(topic) !== undefined && isOfWholeFilms(topic.stems)

const sumOf = (topics: WantedTopic[]): number =>
  topics.reduce((sum, { count = 1 }) => sum + count, 0)

/**
 * What is told in a film is shown by the clips that somebody wants of that film: "2 from the interview, one
 * of them about money" are two.
 */
export function storiesOfFilms(wanted: WantedTopic[]): WantedTopic[] {
  const storiesIn = (film?: string): WantedTopic[] =>
    wanted.filter((each) => !isFilm(each) && film !== undefined && filmOf(each) === film)
  return wanted.flatMap((topic): WantedTopic[] => {
    if (!isFilm(topic)) {
      const isCounted = wanted.some(
        (each) => isFilm(each) && each.count && filmOf(each) === filmOf(topic),
      )
      return [isCounted ? { ...topic, count: topic.count ?? 1 } : topic]
    }
    const stories = storiesIn(filmOf(topic))
    if (stories.length === 0) return [topic]
    const left = (topic.count ?? 0) - sumOf(stories)
    return left > 0 ? [{ ...topic, count: left }] : []
  })
}

/** Whatever film somebody wants clips of is not left out at the same time. */
export const withoutWantedFilms = (without: AskedTopic[], wanted: WantedTopic[]): AskedTopic[] =>
  without.filter(
    (topic) => !isFilm(topic) || !wanted.some((each) => filmOf(each) === filmOf(topic)),
  )
