import { mentionsIn } from '../../film-names/film-mentions.ts'
import { filmWordOf } from '../../film-names/film-words.ts'
import { wantsOneFilm } from '../changes/joining-words.ts'
import type { Facts } from '../facts.ts'
import { formOf, type Wish } from '../wish.ts'
import { withoutFilm } from './text-without-film.ts'

/** What there is of a wish, with some of its films and their results alone */
function partOf(wish: Wish, isOfPart: (at: number) => boolean, facts: Facts): Wish {
  const { projectIds, films = [] } = wish.results!
  const made = projectIds.filter((_, at) => isOfPart(at))
  const words = films.filter((_, at) => isOfPart(at)).flat()
  const media = wish.media!.filter((id) => words.includes(filmWordOf(id)))
  const makings = Object.entries(wish.makings ?? {}).map(([id, making]) => [
    id,
    made.includes(id) ? { ...making, media } : making,
  ])
  return {
    ...wish,
    makings: Object.fromEntries(makings),
    made,
    media,
    sent: media,
    newest: made,
    results: facts.resultsOf(made),
    count: made.length,
    ofEach: undefined,
    isOneFilm: made.length > 1 ? false : undefined,
  }
}

/** Where several films became a summary each, "the second one square" is said of one, and makes no other anew. */
export function resultSpokenOf(wish: Wish, text: string, facts: Facts) {
  const { isDone, made = [], media = [], results } = wish
  const areSeveral = isDone && made.length > 1 && results?.projectIds.length === made.length
  if (!areSeveral || formOf(wish) === 'clips' || wantsOneFilm(text)) return undefined
  const films = facts.films.filter(({ mediaId }) => media.includes(mediaId))
  const mentions = mentionsIn(text, { films }).filter(
    // "Make it 2" names none of them.
    ({ start, end }) => /\p{L}/u.test(text.slice(start, end)),
  )
  const [film, other] = new Set(mentions.flatMap((each) => each.films))
  const place = film && results.films?.findIndex((each) => each.includes(filmWordOf(film.mediaId)))
  if (other || place === undefined || place < 0) return undefined
  const rest = partOf(wish, (at) => at !== place, facts)
  return {
    wish: { ...partOf(wish, (at) => at === place, facts), before: rest },
    text: withoutFilm(text, mentions[0]!, 'it'),
  }
}
