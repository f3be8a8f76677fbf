import { FILM_WORD, filmWordOf } from './film-words.ts'
import { type Film, nameOf } from './film.ts'

const TOLD = new RegExp(
  String.raw`(?: (?<link>about|of) )?(?<word>${FILM_WORD.source})(?<end>”?)(?<here> in here\b)?`,
  'g',
)

const OWN_TOLD = new RegExp(String.raw`\bthe (${FILM_WORD.source}) (?!ones?\b)(\p{L}+)`, 'gu')

/** What is told of films, by the names that people see. */
export const withFilmNames = (text: string, films: Film[]): string =>
  text.replaceAll(OWN_TOLD, 'the $2 of $1').replaceAll(TOLD, (...found) => {
    const { link, word, end, here } = found.at(-1) as Record<string, string | undefined>
    const film = films.find(({ mediaId }) => filmWordOf(mediaId) === word)
    const name = film ? `“${nameOf(film)}”` : 'another video'
    // "Nobody says “bread” in “interview”"
    if (link && here) return `${end} in ${name}`
    return `${link ? ' from ' : ''}${name}${end}${here ?? ''}`
  })
