import {
  type MessageReading,
  messageReadingOf,
  ordersIn,
  type Present,
} from '@kavrix/request-reader'

import { FILM_WORD, filmWordsIn } from '../film-names/film-words.ts'

/** As long as any film's word: the places of all others stay. */
const NAMES = ['FilmBerta', 'FilmHenry', 'FilmKarla', 'FilmOmega', 'FilmPeter']

const renamed = (said: string, from: string[], to: string[]): string =>
  said.replaceAll(FILM_WORD, (word) => to[from.indexOf(word)] ?? word)

const filmsIn = (text: string, { about = [] }: Present): string[] => [
  ...new Set(filmWordsIn([text, ...about].join('\n'))),
]

const presentWith = (films: string[], { about, ...present }: Present): Present => ({
  ...present,
  about: about?.map((said) => renamed(said, films, NAMES)),
})

/** The same message is read alike, whichever films it speaks of. */
export function readingWithFilms(text: string, present: Present): MessageReading | undefined {
  const films = filmsIn(text, present)
  if (films.length === 0) return messageReadingOf(text, present)
  const reading = messageReadingOf(renamed(text, films, NAMES), presentWith(films, present))
  const back = (said: string): string => renamed(said, NAMES, films)
  const marked = <Marked extends { text: string }>(all: Marked[]): Marked[] =>
    all.map((each) => ({ ...each, text: back(each.text) }))
  return (
    reading && {
      ...reading,
      passages: marked(reading.passages),
      struck: reading.struck.map(back),
      leastSure: reading.leastSure && {
        ...reading.leastSure,
        words: back(reading.leastSure.words),
        passages: marked(reading.leastSure.passages),
      },
    }
  )
}

/** "2 more from the interview, the dog and the storm" */
const BEHIND_FILM = new RegExp(String.raw`${FILM_WORD.source}\W*$`)
const STORY = /^\W*(?:the|about|with|where|one of them)\b(?!.*\bones?\b(?! of them))/i

/** What stands behind the name of a film says what is wanted of it, and is no order of its own. */
export function ordersWithFilms(text: string, present: Present): string[] {
  const films = filmsIn(text, present)
  if (films.length === 0) return ordersIn(text, present)
  return ordersIn(renamed(text, films, NAMES), presentWith(films, present))
    .map((order) => renamed(order, NAMES, films))
    .reduce<string[]>((all, order) => {
      const last = all.at(-1)
      return last !== undefined && BEHIND_FILM.test(last) && STORY.test(order)
        ? [...all.slice(0, -1), last + order]
        : [...all, order]
    }, [])
}
