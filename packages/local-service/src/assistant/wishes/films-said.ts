import { AMOUNT } from '../../english/words.ts'
import { filmsAfter } from '../../film-names/film-list.ts'
import { FILM_WORD, filmWordOf, filmWordsIn } from '../../film-names/film-words.ts'
import { idsOf } from '../../film-names/film.ts'
import { withFilmWords } from '../../film-names/films-named.ts'
import { ofEachFilm, withoutEach } from '../changes/per-film.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'
import { joinsFilmBefore, withoutArrival, withoutTold } from './arrived-films.ts'
import { filmSpokenOf } from './film-spoken-of.ts'
import { withFilmsOfParts } from './films-of-parts.ts'
import { wishForNext } from './films-wanted.ts'
import { filmsOf, filmsPlanned } from './planned-films.ts'

/** What a message says, the chat as whoever wrote it sees that, and the films that are wanted by it */
type Said = {
  text: string
  there: Wish
  media: string[]
  /** Whether it says which films there are to be. */
  isOfFilms: boolean
  /** With the words that it has for each film, which the text lacks */
  saidOfEach?: string
}

/** "Mary was late, put her before the cousins", after a film of the others */
function withLateFilms(text: string, wish: Wish, facts: Facts, arrived: string[]): Said {
  const earlier = filmsOf(wish.before!.media, facts)
  const added = filmsOf(arrived, facts)
  const films = [...earlier, ...added]
  const list = filmsAfter(text, earlier, { films, added, isOfFilms: true }) ?? { text: '', films }
  const there = { ...wish, sent: idsOf(films) }
  return { text: list.text, there, media: idsOf(list.films), isOfFilms: true }
}

const OF_ONE = new RegExp(
  String.raw`\b(?<count>${AMOUNT})(?: clips?| shorts?)? (?:about|of) (?<word>${FILM_WORD.source})`,
  'i',
)

/** "But 3 from the second", after "2 of each": what each film has from then on */
function withOwnCount(text: string, { ofEach, isDone, media = [] }: Wish): string {
  const { count, word } = (ofEach && !isDone && OF_ONE.exec(text)?.groups) || {}
  if (!word) return text
  const words = media.map(filmWordOf)
  return words.map((each) => `${each === word ? count : ofEach} about ${each}`).join(', ')
}

/** Where nothing else is spoken of, "1 from the interview" is one. */
function withoutOnly(text: string, [id, other]: string[]): string {
  const film = id && !other ? ` (?:about|of) ${filmWordOf(id)}` : '(?!)'
  return text
    .replaceAll(new RegExp(String.raw`(?<=\b(?:zero|${AMOUNT}))${film}`, 'gi'), ' clips')
    .replaceAll(new RegExp(film, 'g'), '')
}

/** A message as it is read, with one word for each film that it speaks of, and what it does to those of the plan. */
export function filmsSaid(written: string, wish: Wish, facts: Facts, arrived: string[] = []): Said {
  const { films } = facts
  if (joinsFilmBefore(written, wish, arrived)) return withLateFilms(written, wish, facts, arrived)
  const next = arrived.length === 0 && wishForNext(wish, written, facts)
  if (next) return { text: '', there: next, media: next.media!, isOfFilms: true }
  const isOfArrival = arrived.length > 0 && films.length > 1
  const told = withFilmsOfParts(isOfArrival ? withoutTold(written) : written, films)
  const { wish: there, text: said } = filmSpokenOf(wish, told, facts, isOfArrival)
  const plan = filmsPlanned(said, there, facts, filmsOf(arrived, facts))
  const { media, isChange: isOfFilms, isOfClips } = plan
  const named = filmWordsIn(there.request)
  const latest = films.find(({ mediaId }) => named.includes(filmWordOf(mediaId)))
  const left = isOfArrival ? withoutArrival(plan.text, arrived) : plan.text
  const spelt = withOwnCount(withFilmWords(left, films, { latest, isOfClips }), there)
  const text = withoutOnly(spelt, media)
  return media.length > 1 && ofEachFilm(text)
    ? { text: withoutEach(text), there, media, isOfFilms, saidOfEach: text }
    : { text, there, media, isOfFilms }
}
