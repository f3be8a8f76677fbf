const LETTERS = 'abcdefghijklmnopqrstuvwxyz'
const LETTERS_OF_ONE = 5

/**
 * One word for a film, where requests speak of it: nobody says it in any video, and whoever reads
 * messages takes it for a name.
 */
export function filmWordOf(mediaId: string): string {
  let hash = 2_166_136_261
  for (const letter of mediaId) hash = Math.imul(hash ^ letter.codePointAt(0)!, 16_777_619) >>> 0
  let word = ''
  for (let at = 0; at < LETTERS_OF_ONE; at++) {
    word += LETTERS[hash % LETTERS.length]!
    hash = Math.floor(hash / LETTERS.length)
  }
  return `Film${word[0]!.toUpperCase()}${word.slice(1)}`
}

export const FILM_WORD = /\bFilm[A-Z][a-z]{4}\b/g
/** "Bread of FilmQabcd" is about bread, and only there. */
const FROM_FILM = new RegExp(String.raw`(?:\b(?:about|of) )?${FILM_WORD.source}`, 'g')

export const filmWordsIn = (text: string): string[] => text.match(FILM_WORD) ?? []

export const withoutFilmWords = (text: string): string => text.replaceAll(FROM_FILM, ' ').trim()

const LIMIT = ':'

/** What a topic looks for in certain films: each of its stems there, or all of them. */
export const stemsWithin = (films: string[], stems: string[]): string[] =>
  films.flatMap((film) => (stems.length > 0 ? stems.map((stem) => film + LIMIT + stem) : film))

/** A stem without the film in which it is looked for */
export const plainStemOf = (stem: string): string => stem.slice(stem.indexOf(LIMIT) + 1)

/** Whether some of it is looked for in this film */
export const isOpenFor = (stems: string[], film = ''): boolean =>
  stems.some((stem) => !stem.includes(LIMIT) || stem.startsWith(film + LIMIT))

/** Whether it is nothing but films: there is no place to look for. */
export const isOfWholeFilms = (stems: string[]): boolean =>
  stems.every((stem) => !stem.includes(LIMIT) && filmWordsIn(stem).length > 0)

/** Whether a stem is said in a sentence of a film; all of a film speaks of the film. */
export function isStemSaid(stem: string, said: ReadonlySet<string>, film?: string): boolean {
  if (said.has(stem) || stem === film) return true
  return (
    film !== undefined && stem.startsWith(film + LIMIT) && said.has(stem.slice(film.length + 1))
  )
}
