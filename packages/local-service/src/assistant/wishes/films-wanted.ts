import { respelt } from '../../english/respelt.ts'
import { mentionsIn } from '../../film-names/film-mentions.ts'
import { filmWordOf, filmWordsIn } from '../../film-names/film-words.ts'
import { idsOf } from '../../film-names/film.ts'
import { askedOf, withPlanLines } from '../../requests/index.ts'
import { countOfFilms } from '../changes/clip-count.ts'
import type { Facts } from '../facts.ts'
import { type Latest, NOBODY, type Wish } from '../wish.ts'

/** The same as usual, of other films; what was made before stays beside it. */
export function wishForFilms(wish: Wish, media: string[]): Wish {
  const { goal, usual, aspect, level, family, color, links, isOneFilm } = wish
  // "3 from one, 3 from the other" are 3 of the next one.
  const shares = askedOf(wish.request, wish.count).shares ?? []
  const isOfFilms = shares.every(({ phrase }) => filmWordsIn(phrase).length > 0)
  const [share, other] = new Set(shares.map((each) => each.count))
  const ofEach = wish.ofEach ?? (isOfFilms && !other ? share : undefined)
  // What was told in the films before is not told in this one.
  const request = withPlanLines(wish.request, [
    ['About', 'anything'],
    ['Moments', 'any'],
  ])
  const count = countOfFilms({ count: usual ?? wish.count, ofEach }, media)
  const asked = { request, goal, count, ofEach, aspect, level, family, color, links }
  return { ...asked, isOneFilm, media, sent: media, before: wish }
}

const NO_WISH =
  /^(?:\W|\b(?:same|again|thing|for|do|ok|okay|now|next|then|and|the|with|please|on|to|go|from|this|time)\b)*$/i

/** "Same for ep13", "ok, now the cafe": a film that came with others, and of which nothing was made yet */
export function wishForNext(wish: Wish, text: string, { films }: Facts): Wish | undefined {
  const { isDone, made, results } = wish
  if (!isDone || !made || films.length < 2) return undefined
  const mentions = mentionsIn(text, { films, hasClips: true })
  const named = mentions.flatMap((each) => each.films)
  const isMade = named.some(({ mediaId }) => results?.films?.flat().includes(filmWordOf(mediaId)))
  const isOnlyNamed =
    mentions.every(({ isName }) => isName) && NO_WISH.test(respelt(text, mentions))
  const ids = idsOf(named)
  return ids.length > 0 && !isMade && isOnlyNamed ? wishForFilms(wish, ids) : undefined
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
  if (!isDone) {
    const all = [...media, ...arrived]
    const count = countOfFilms(wish, all)
    return { ...wish, count, media: all, sent: [...sent, ...arrived], arrived }
  }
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

/** "2 clips from ep12" are from ep13 once that takes its place. */
function requestFor({ request }: Wish, before: string[] = [], media: string[]): string {
  const [next, other] = media.map(filmWordOf)
  const gone = before.filter((id) => !media.includes(id)).map(filmWordOf)
  return next && !other
    ? gone.reduce((left, word) => left.replaceAll(word, next), request)
    : request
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
    request: requestFor(wish, before.media, media),
    count: before.isDone ? wish.count : countOfFilms(wish, media),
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
