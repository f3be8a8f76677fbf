import { filmsAfter } from '../../film-names/film-list.ts'
import type { Film } from '../../film-names/film-references.ts'
import { filmWordOf, filmWordsIn } from '../../film-names/film-words.ts'
import { withFilmWords } from '../../film-names/films-named.ts'
import { wantsOneFilm } from '../changes/one-film.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'
import { withFilmsOfParts } from './films-of-parts.ts'
import { filmSpokenOf } from './set-spoken-of.ts'

/** "This one is with Anna from the bakery" tells what a film is, and wants nothing of it. */
const TOLD =
  /(?:^|(?<=[.!?] ))(?:(?:and|so|hey|hi)\W+)*(?:here|this|it|that|attached)(?: one)?(?:['’]s| is)\b(?![^.!?]*\b(?:clips?|shorts?|make|want|need|please|pls|like)\b)[^.!?]*/giu
/** "The next one", which has come with these words */
const ARRIVED =
  /\b(?:the )?(?:next|new|newest|latest|another|this|that) (?:one|video|film|episode|lesson|customer|client|week)\b|^next\b/giu
/** Whoever reads messages has learnt to speak of videos. */
const VIDEO =
  /\b(?:episode|lesson|lecture)(?=s?\b)|(?<=\b(?:each|every|per) )(?:talk|speaker|interview|guest)\b/gi

const withoutArrival = (text: string): string =>
  text.replaceAll(TOLD, '').replaceAll(ARRIVED, 'it').replaceAll(VIDEO, 'video')

/** "One film of both", with the second one */
const ALL =
  /\bboth\b|\beach (?:video|film|episode|lesson)\b|\ball (?:[\p{L}\d]+ ){0,2}(?:videos|films|episodes|recordings)\b/iu
/** "Forgot this one, it belongs at the beginning", after a film of others */
const JOINS = /\b(?:also|too|as well|add|forgot|forgotten|belongs?|missing|instead of)\b/i

const CORRECTING = /^\W*(?:no|nope|sorry|wait)\b(?! more\b)/i
const BACK = /\b(?:back|again|keep|add|also|too|as well|include|with|and)\b/i

/** The films that a plan is made of so far, and those that a message may count */
type Planned = { films: Film[]; all?: Film[]; counted: Film[]; isOfFilms: boolean }

function plannedFilmsOf(written: string, wish: Wish, films: Film[], own: Film[]): Planned {
  const { sent = [], made, goal, before, isOneFilm } = wish
  // Nothing was made of them yet, whatever came of those before.
  const isNew = !goal || (before !== undefined && !made)
  if (isNew && before?.isOneFilm && JOINS.test(written)) {
    const earlier = films.filter(({ mediaId }) => before.media?.includes(mediaId))
    return { films: earlier, counted: [...earlier, ...own], isOfFilms: true }
  }
  // Who has sent three takes counts these, whatever came before.
  const all = sent.length > 1 ? films.filter(({ mediaId }) => sent.includes(mediaId)) : films
  return {
    films: isNew && ALL.test(written) ? films : own,
    all,
    // The plan numbers those that it holds, and nobody brings these back.
    counted: own.length > 1 && !BACK.test(written) ? own : all,
    isOfFilms: isOneFilm ?? (isNew && wantsOneFilm(written)),
  }
}

/** What a message says, the chat as whoever wrote it sees that, and the films that are wanted by it */
type Said = { text: string; there: Wish; media: string[]; isOfFilms: boolean }

/** A message as it is read, with one word for each film that it speaks of, and what it does to those of the plan. */
export function filmsSaid(written: string, wish: Wish, facts: Facts, arrived: string[] = []): Said {
  const { films } = facts
  const { wish: there, text: said } = filmSpokenOf(wish, withFilmsOfParts(written, films), facts)
  const filmsOf = (ids: string[] = []): Film[] =>
    ids.flatMap((id) => films.find(({ mediaId }) => mediaId === id) ?? [])
  // "No, without the second" is said of what there was before.
  const isCorrected = there.isOneFilm && there.last && CORRECTING.test(said)
  const own = filmsOf(isCorrected ? there.last!.media : there.media)
  const planned = plannedFilmsOf(said, there, films, own)
  const list = filmsAfter(said, planned.films, {
    films: planned.counted,
    all: planned.all,
    added: filmsOf(arrived),
    hasClips: there.made !== undefined,
    isOfFilms: planned.isOfFilms,
  })
  const left = list?.text ?? said
  const isOfArrival = arrived.length > 0 && films.length > 1
  const named = filmWordsIn(there.request)
  const latest = films.find(({ mediaId }) => named.includes(filmWordOf(mediaId)))
  const all = [...new Set([...planned.films, ...own])]
  const wanted = list?.films ?? (all.length > own.length ? all : undefined)
  return {
    text: withFilmWords(isOfArrival ? withoutArrival(left) : left, films, latest),
    there,
    media: wanted?.map(({ mediaId }) => mediaId) ?? there.media ?? [],
    isOfFilms: list !== undefined,
  }
}
