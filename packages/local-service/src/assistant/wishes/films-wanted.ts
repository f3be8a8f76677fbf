import { filmsAfter } from '../../film-names/film-list.ts'
import type { Film } from '../../film-names/film-references.ts'
import { filmWordOf, filmWordsIn } from '../../film-names/film-words.ts'
import { withFilmWords } from '../../film-names/films-named.ts'
import { withPlanLines } from '../../requests/index.ts'
import { wantsOneFilm } from '../changes/one-film.ts'
import type { Facts } from '../facts.ts'
import { type Latest, NOBODY, type Wish } from '../wish.ts'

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
  const { goal, count, aspect, level, family, color, links } = wish
  // What was told in the films before is not told in this one.
  const request = withPlanLines(wish.request, [['About', 'anything']])
  const asked = { request, goal, count, aspect, level, family, color, links }
  return { ...asked, media: arrived, sent: arrived, arrived, isDone: true, before: wish }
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
export function ofOtherFilms(wish: Wish, media: string[]): Wish {
  const { said, ...latest } = wish.latest ?? CHANGE
  const acts = [...new Set([...said.acts, 'change' as const])]
  return {
    ...wish,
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
const ALL = /\bboth\b|\ball (?:[\p{L}\d]+ ){0,2}(?:videos|films|episodes|recordings)\b/iu

/** A message as it is read, with one word for each film that it speaks of, and what it does to those of the plan. */
export function filmsSaid(written: string, wish: Wish, { films }: Facts): Said {
  const { media = [], sent = [], arrived = [], made, goal, isDone, request, isOneFilm } = wish
  const filmsOf = (ids: string[]): Film[] =>
    ids.flatMap((id) => films.find(({ mediaId }) => mediaId === id) ?? [])
  // Nothing was made of them yet, whatever came of those before.
  const isNew = !goal || (isDone === true && !made)
  const wanted = isNew && ALL.test(written) ? films : filmsOf(media)
  const list = filmsAfter(written, wanted, {
    // Who has sent three takes counts these, whatever came before.
    films: sent.length > 1 ? filmsOf(sent) : films,
    added: filmsOf(arrived),
    hasClips: made !== undefined,
    isOfFilms: isOneFilm ?? (isNew && wantsOneFilm(written)),
  })
  const [latest] = films.filter(({ mediaId }) => filmWordsIn(request).includes(filmWordOf(mediaId)))
  const known = list?.films ?? (wanted.length > media.length ? wanted : undefined)
  return {
    text: withFilmWords(list?.text ?? written, films, latest),
    media: known?.map(({ mediaId }) => mediaId) ?? media,
    isOfFilms: list !== undefined,
  }
}
