import { filmWordsIn } from '../../../film-names/film-words.ts'
import { countNamed } from '../../../requests/index.ts'
import type { NamedClips } from './clip-names.ts'
import { clipsNumbered } from './clips-described.ts'
import { allOfFilmCalled, groupNamed } from './clips-grouped.ts'

const CALLED =
  /\b(?:the|both(?: the)?|all(?: the)?|these|those)(?: [\p{L}\p{N}'’-]+){1,3}? (?:ones|clips|videos)\b/giu

/** The places of all clips that show a film, by its word */
export const placesOfFilm = (film: string, { films = [] }: NamedClips): number[] =>
  films.flatMap((shown, at) => (shown.includes(film) ? at : []))

/** "The ferry ones are dull": whoever calls clips by the only film that they show means all of them, by their numbers. */
export const withFilmClips = (text: string, clips: NamedClips): string =>
  text.replaceAll(CALLED, (words) => {
    const isOfWord = filmWordsIn(words).length > 0
    const places = isOfWord ? groupNamed(words, clips) : (allOfFilmCalled(words, clips) ?? [])
    const count = countNamed(words) ?? places.length
    return places.length === count ? clipsNumbered(places) || words : words
  })
