import type { MarkedPassage } from '@kavrix/request-reader'

import { FILM_WORD, filmWordsIn, withoutFilmWords } from '../../film-names/film-words.ts'

/** Whether it names a film, and nothing in it */
export const isFilm = ({ text }: MarkedPassage): boolean =>
  filmWordsIn(text).length > 0 && withoutFilmWords(text) === ''

const BEGINNING = new RegExp(String.raw`\bthe beginning of ${FILM_WORD.source}`, 'g')

/** Where a film begins can be looked up: whoever names that means it, however the message was read. */
function withBeginnings(passages: MarkedPassage[], text: string): MarkedPassage[] {
  const added = [...text.matchAll(BEGINNING)].flatMap(({ 0: words, index }) => {
    const isMarked = passages.some(
      ({ start, text: { length } }) => start < index + words.length && start + length > index,
    )
    const marked = {
      mark: 'wanted',
      text: words,
      start: index,
      likelihood: 1,
      contrary: 0,
    } as const
    return isMarked ? [] : marked
  })
  return [...passages, ...added].toSorted((one, other) => one.start - other.start)
}

const HEADING = new RegExp(
  String.raw`(?:^|[.!?;\n])\W*(?:(?:and|then|also) )?about (${FILM_WORD.source})`,
  'gi',
)
const NUMBERS = new Set<MarkedPassage['mark']>(['count', 'some', 'further'])

const within = (passage: MarkedPassage, film?: string): MarkedPassage =>
  film && passage.mark === 'wanted' && filmWordsIn(passage.text).length === 0
    ? { ...passage, text: `${passage.text} of ${film}` }
    : passage

/** "2 from the interview, the sheep and the dog" are about these, and only there. */
function withStoriesBehind(passages: MarkedPassage[], text: string): MarkedPassage[] {
  const films = passages.filter(isFilm)
  const [film] = films
  const behind = passages.slice(passages.indexOf(film!) + 1)
  const isList =
    film !== undefined &&
    films.length === 1 &&
    /^\s*[,:;–-]/.test(text.slice(film.start + film.text.length)) &&
    behind.some(({ mark }) => mark === 'wanted') &&
    !behind.some(({ mark }) => NUMBERS.has(mark))
  const [word] = isList ? filmWordsIn(film.text) : []
  return word
    ? passages.flatMap((each) =>
        each === film ? [] : behind.includes(each) ? within(each, word) : each,
      )
    : passages
}

/** "From the interview: 2 clips about money. And from the talk, the dog": each is told in the film named before it. */
function withLeadingFilms(passages: MarkedPassage[], text: string): MarkedPassage[] {
  const headings = [...text.matchAll(HEADING)]
  return passages.map((each) => {
    const heading = headings.findLast(({ index }) => index < each.start)
    return within(each, heading?.[1])
  })
}

/** What a message marks, with the film in which each thing is told, where it names that */
export const withFilms = (passages: MarkedPassage[], text: string): MarkedPassage[] =>
  withLeadingFilms(withStoriesBehind(withBeginnings(passages, text), text), text)
