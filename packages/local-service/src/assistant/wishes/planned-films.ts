import { AMOUNT } from '../../english/words.ts'
import { filmsAfter } from '../../film-names/film-list.ts'
import { FILM_NOUN } from '../../film-names/film-nouns.ts'
import { type Film, idsOf } from '../../film-names/film.ts'
import { numbersIn } from '../../requests/index.ts'
import { namesOneFilm, wantsOneFilm } from '../changes/joining-words.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'

/** "One film of both", with the second one */
const ALL =
  /\bboth\b|\beach (?:video|film|episode|lesson)\b|\ball (?:[\p{L}\d]+ ){0,2}(?:videos|films|episodes|recordings)\b/iu
const CORRECTING = /^\W*(?:no|nope|sorry|wait)\b(?! more\b)/i
const BACK = /\b(?:back|again|keep|add|also|too|as well|include|with|and)\b/i
/** "All 3" of the films of a plan are no 3 minutes. */
const COUNT = new RegExp(
  String.raw`(?<=\b(?:all|both|these|those) )${AMOUNT}\b(?! ?(?:s|secs?|seconds?|m|mins?|minutes?)\b) ?`,
  'gi',
)
/** "All 3, please", "no, use all of them" */
const EVERY_FILM = new RegExp(
  String.raw`^\W*(?:(?:no|yes|ok|please|use|take|with|i (?:want|need))\W+)*(?:all|both|everything)\b(?:(?: of)? (?:the|my|these|those|them|it))?(?: ${AMOUNT})?(?: ${FILM_NOUN})?(?: (?:please|pls|too))?\W*$`,
  'i',
)

/** "All three", of as many */
export const areAllNamed = (text: string, { length }: Film[]): boolean =>
  numbersIn(/\ball (?:\d+|\p{L}+)/iu.exec(text)?.[0] ?? '')[0] === length

export const filmsOf = (ids: string[] = [], { films }: Facts): Film[] =>
  ids.flatMap((id) => films.find(({ mediaId }) => mediaId === id) ?? [])

/** The films that a plan is made of so far, and those that a message may count */
function plannedFilmsOf(written: string, wish: Wish, own: Film[], { films }: Facts) {
  const { sent = [], made, goal, before, isOneFilm } = wish
  // Nothing was made of them yet, whatever came of those before.
  const isNew = !goal || (before !== undefined && !made)
  // Who has sent three takes counts these, whatever came before.
  const all = sent.length > 1 ? films.filter(({ mediaId }) => sent.includes(mediaId)) : films
  const isOfAll = areAllNamed(written, all) && wantsOneFilm(written)
  return {
    films: isOfAll ? all : isNew && own.length === 1 && ALL.test(written) ? films : own,
    all,
    // The plan numbers those that it holds, and nobody brings these back.
    counted: own.length > 1 && !BACK.test(written) ? own : all,
    isOfFilms: isOneFilm || ((isNew || namesOneFilm(written)) && wantsOneFilm(written)),
  }
}

/** The films of a plan after a message, and what else that says */
type FilmsAfter = {
  media: string[]
  text: string
  /** Whether it says which films there are to be. */
  isChange: boolean
  /** Clips of several films are there, and go by the names of these. */
  isOfClips: boolean
}

export function filmsPlanned(text: string, wish: Wish, facts: Facts, added: Film[]): FilmsAfter {
  const { media = [], last, made, isDone, isOneFilm } = wish
  // "No, without the second" is said of what there was before.
  const isCorrected = isOneFilm && last && CORRECTING.test(text)
  const own = filmsOf(isCorrected ? last.media : media, facts)
  const { films, all, counted, isOfFilms } = plannedFilmsOf(text, wish, own, facts)
  const hasClips = made !== undefined
  const isOfClips = isDone === true && hasClips && !isOfFilms
  const change =
    isOfFilms && EVERY_FILM.test(text)
      ? { films: all, text: '' }
      : // "Take Kim out" is said of the clips of that film, where there are any.
        isOfClips
        ? undefined
        : filmsAfter(text, films, { films: counted, all, added, hasClips, isOfFilms })
  const wanted = change?.films ?? (films.length > own.length ? films : undefined)
  const left = change?.text ?? text
  return {
    media: wanted ? idsOf(wanted) : media,
    text: isOfFilms ? left.replaceAll(COUNT, '') : left,
    isChange: wanted !== undefined,
    isOfClips: isOfClips && own.length > 1,
  }
}
