import type { Act, MarkedPassage, MessageReading, Present } from '@kavrix/request-reader'

import { FILM_WORD, filmWordsIn, withoutFilmWords } from '../../film-names/film-words.ts'

/** Whether it names a film, and nothing in it */
export const isFilm = ({ text }: MarkedPassage): boolean =>
  filmWordsIn(text).length > 0 && withoutFilmWords(text) === ''

/** "The beginning of the interview", "the captain's sheep" */
const TOLD_THERE = new RegExp(
  String.raw`\bthe beginning of ${FILM_WORD.source}|\bthe ${FILM_WORD.source} (?!ones?\b)\p{L}+`,
  'gu',
)

/** What is told in a film that is named can be looked up: somebody means it, however the message was read. */
function withToldThere(passages: MarkedPassage[], text: string): MarkedPassage[] {
  const isWithin = (each: MarkedPassage, start: number, end: number): boolean =>
    each.start < end && each.start + each.text.length > start
  return [...text.matchAll(TOLD_THERE)]
    .reduce<MarkedPassage[]>((all, { 0: words, index }) => {
      const own = all.filter((each) => isWithin(each, index, index + words.length))
      const isWhole = own.some((each) => each.text.includes(words) || each.mark !== 'wanted')
      const wanted = {
        mark: 'wanted',
        text: words,
        start: index,
        likelihood: 1,
        contrary: 0,
      } as const
      return isWhole && own.length === 1
        ? all
        : [...all.filter((each) => !own.includes(each)), wanted]
    }, passages)
    .toSorted((one, other) => one.start - other.start)
}

const OF_FILM = new RegExp(String.raw`^ ?(?:of )?${FILM_WORD.source}`)

/** "The fog of the ferry film" is one thing. */
function withTheirFilms(passages: MarkedPassage[], text: string): MarkedPassage[] {
  const endOf = (each: MarkedPassage): number => each.start + each.text.length
  const filmBehind = (each: MarkedPassage): string => {
    const behind = text.slice(endOf(each))
    const isOfFilm = each.text.endsWith(' of') || behind.startsWith(' of ')
    return (each.mark === 'wanted' && isOfFilm && OF_FILM.exec(behind)?.[0]) || ''
  }
  const films = passages.map(filmBehind)
  const isTold = ({ start }: MarkedPassage): boolean =>
    passages.some((each, at) => start >= endOf(each) && start < endOf(each) + films[at]!.length)
  return passages
    .map((each, at) => ({ ...each, text: each.text + films[at]! }))
    .filter((_, at) => !isTold(passages[at]!))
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
  const told = passages.map((each) => {
    const heading = headings.findLast(({ index }) => index < each.start)
    return within(each, heading?.[1])
  })
  // What only stands above others is nothing by itself.
  const isHeading = (each: MarkedPassage): boolean =>
    isFilm(each) &&
    headings.some(
      ({ 0: words, index }) => each.start > index && each.start < index + words.length,
    ) &&
    told.some((other) => !isFilm(other) && other.text.endsWith(` of ${each.text}`))
  return told.filter((each) => !isHeading(each))
}

/** What a message marks, with the film in which each thing is told, where it names that */
export const withFilms = (passages: MarkedPassage[], text: string): MarkedPassage[] =>
  filmWordsIn(text).length === 0
    ? passages
    : withLeadingFilms(
        withStoriesBehind(withTheirFilms(withToldThere(passages, text), text), text),
        text,
      )

const TALK = new Set<Act>(['chat', 'tool'])
const INSTEAD = /\b(?:instead|rather|replace|swap|others?|different)\b/i

type Does = Pick<MessageReading, 'acts' | 'subjects' | 'passages'>

/** "I mean the beginning of the talk" orders that, and clips of a film take no place of any that are there. */
export function doneWithFilms(said: Does, text: string, { state }: Present): Does {
  const { acts, passages } = said
  const named = passages.filter(
    (each) => each.mark === 'wanted' && filmWordsIn(each.text).length > 0,
  )
  const isOfClips = passages.some(({ mark }) => mark === 'results')
  if (named.length === 0 || isOfClips) return said
  const isTalk = acts.every((act) => TALK.has(act)) && !named.every(isFilm)
  const order = state === 'made' ? 'more' : state === 'plan' ? 'change' : 'order'
  if (isTalk) return { ...said, acts: [order], subjects: [] }
  const isBeside = state === 'made' && acts.includes('others') && !INSTEAD.test(text)
  return isBeside ? { ...said, acts: acts.map((act) => (act === 'others' ? order : act)) } : said
}
