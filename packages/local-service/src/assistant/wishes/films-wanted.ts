import { filmsAfter } from '../../film-names/film-list.ts'
import type { Film } from '../../film-names/film-references.ts'
import { filmWordOf, filmWordsIn } from '../../film-names/film-words.ts'
import { withFilmWords } from '../../film-names/films-named.ts'
import { withPlanLines } from '../../requests/index.ts'
import { wantsOneFilm } from '../changes/one-film.ts'
import type { Facts } from '../facts.ts'
import { type Latest, NOBODY, type Wish } from '../wish.ts'

/** The same as usual, of other films; what was made before stays beside it. */
export function wishForFilms(wish: Wish, media: string[]): Wish {
  const { goal, usual, aspect, level, family, color, links, isOneFilm } = wish
  // What was told in the films before is not told in this one.
  const request = withPlanLines(wish.request, [
    ['About', 'anything'],
    ['Moments', 'any'],
  ])
  const asked = { request, goal, count: usual ?? wish.count, aspect, level, family, color, links }
  return { ...asked, isOneFilm, media, sent: media, before: wish }
}

/**
 * With further videos: a plan that is open takes them in. What is said once its results are there is said of the
 * new ones, and not of these.
 */
export function withFilms(wish: Wish, mediaIds: string[], { isVideo }: Facts): Wish {
  const { media = [], sent = [], isDone, isStarted } = wish
  const arrived = mediaIds.filter((id) => isVideo(id) && !media.includes(id))
  if (arrived.length === 0) return wish
  // A run that came to nothing may have lost its films.
  if (!isDone && isStarted)
    return { ...wish, media: arrived, sent: arrived, arrived, isStarted: false }
  if (!isDone)
    return { ...wish, media: [...media, ...arrived], sent: [...sent, ...arrived], arrived }
  return { ...wishForFilms(wish, arrived), arrived }
}

const CHANGE: Latest = {
  said: {
    text: '',
    acts: ['change'],
    subjects: [],
    passages: [],
    struck: [],
    looks: { isForYouTube: false, wantsColor: false },
    isForeign: false,
  },
  spoken: NOBODY,
  doubted: [],
  isChange: true,
}

/** The same of other films, or in another order: whatever else a message says, it changes the plan by that. */
export function ofOtherFilms(wish: Wish, media: string[], before: Wish): Wish {
  const { said, ...latest } = wish.latest ?? CHANGE
  const last = before.isDone ? before.last : { ...before, last: undefined }
  const acts = [...new Set([...said.acts, 'change' as const])]
  return {
    ...wish,
    last,
    media,
    latest: { ...latest, said: { ...said, acts }, isChange: true, isByHand: false },
  }
}

/** With every film that a message takes something from */
export function withFilmsNamed(wish: Wish, text: string, { films }: Facts): Wish {
  const words = filmWordsIn(text)
  const named = films.flatMap(({ mediaId }) => (words.includes(filmWordOf(mediaId)) ? mediaId : []))
  return named.length > 0
    ? { ...wish, media: [...new Set([...(wish.media ?? []), ...named])] }
    : wish
}

/** What a message says, with the films that are wanted by it */
type Said = { text: string; media: string[]; isOfFilms: boolean }

/** "One film of both", with the second one */
const ALL =
  /\bboth\b|\beach (?:video|film|episode|lesson)\b|\ball (?:[\p{L}\d]+ ){0,2}(?:videos|films|episodes|recordings)\b/iu

/** Whoever reads messages has learnt to speak of videos. */
const FILM =
  /\b(?:episode|lesson|lecture)(?=s?\b)|(?<=\b(?:each|every|per) )(?:talk|speaker|interview|guest)\b/gi
/** "Forgot this one, it belongs at the beginning", after a film of others */
const JOINS = /\b(?:also|too|as well|add|forgot|forgotten|belongs?|missing|instead of)\b/i
/** "This one is with Anna from the bakery" tells what a film is, and wants nothing of it. */
const TOLD =
  /(?:^|(?<=[.!?] ))(?:(?:and|so|hey|hi)\W+)*(?:here|this|it|that|attached)(?: one)?(?:['’]s| is)\b(?![^.!?]*\b(?:clips?|shorts?|make|want|need|please|pls|like)\b)[^.!?]*/giu
/** "The next one", which has come with these words */
const ARRIVED =
  /\b(?:the )?(?:next|new|newest|latest|another|this|that) (?:one|video|film|episode|lesson|customer|client|week)\b|^next\b/giu

/** A message as it is read, with one word for each film that it speaks of, and what it does to those of the plan. */
export function filmsSaid(written: string, wish: Wish, { films }: Facts): Said {
  const { media = [], sent = [], arrived = [], made, goal, before, request, isOneFilm } = wish
  const filmsOf = (ids: string[]): Film[] =>
    ids.flatMap((id) => films.find(({ mediaId }) => mediaId === id) ?? [])
  // Nothing was made of them yet, whatever came of those before.
  const isNew = !goal || (before !== undefined && !made)
  const isJoining = isNew && before?.isOneFilm && JOINS.test(written)
  const wanted = isNew && ALL.test(written) ? films : filmsOf(isJoining ? before.media! : media)
  const list = filmsAfter(written, wanted, {
    // Who has sent three takes counts these, whatever came before.
    films: isJoining ? [...wanted, ...filmsOf(media)] : sent.length > 1 ? filmsOf(sent) : films,
    added: filmsOf(arrived),
    hasClips: made !== undefined,
    isOfFilms: isJoining || (isOneFilm ?? (isNew && wantsOneFilm(written))),
  })
  const [latest] = films.filter(({ mediaId }) => filmWordsIn(request).includes(filmWordOf(mediaId)))
  const left = list?.text ?? written
  const joined = isJoining ? [...wanted, ...filmsOf(media)] : wanted
  const known = list?.films ?? (joined.length > media.length ? joined : undefined)
  return {
    text: withFilmWords(
      arrived.length > 0 && films.length > 1
        ? left.replaceAll(TOLD, '').replaceAll(ARRIVED, 'it').replaceAll(FILM, 'video')
        : left,
      films,
      latest,
    ),
    media: known?.map(({ mediaId }) => mediaId) ?? media,
    isOfFilms: list !== undefined,
  }
}
