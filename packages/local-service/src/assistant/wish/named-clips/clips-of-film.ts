import { FILM_WORD, filmWordsIn } from '../../../film-names/film-words.ts'
import { countNamed, SHAPE } from '../../../requests/index.ts'
import type { NamedClips } from './clip-names.ts'
import { clipsNumbered } from './clips-described.ts'
import { allOfFilmCalled, groupNamed } from './clips-grouped.ts'
import { tellingIn } from './telling-words.ts'

const CALLED =
  /\b(?:the|both(?: the)?|all(?: the)?|these|those)(?: [\p{L}\p{N}'’-]+){1,3}? (?:ones|clips|videos)\b/giu

/** "Everything from the talk", "all clips of it" */
const ALL_OF_FILM = new RegExp(
  String.raw`\b(?:[Ee]verything|[Aa]ll(?: of)?(?: the)?(?: (?:ones|clips|videos))?|(?:[Tt]he|[Tt]hose) (?:ones|clips|videos))(?: that(?:['’]s| is| are))? (?:about|of|from|in) (?<film>${FILM_WORD.source})(?! ones?\b)`,
  'gu',
)

/** "All of Henrike's wide", but not "all of Henrike's jokes" */
const ALL_OF_PERSON = new RegExp(
  String.raw`\b(?:[Ee]verything|[Aa]ll|[Bb]oth)(?: of)? (?<name>\p{Lu}[\p{L}-]+)['’]s(?: (?:ones|clips|videos))?(?=\W*$|[,.;:!?]| (?:(?:as|in|into|to|can|should|a bit|shorter|longer|out|please)\b|${SHAPE}\b))`,
  'gu',
)

/** The places of all clips that show a film, by its word */
export const placesOfFilm = (film: string, { films = [] }: NamedClips): number[] =>
  films.flatMap((shown, at) => (shown.includes(film) ? at : []))

/** The clips that show a film and no other one, by their numbers */
const onlyOfFilm = (film: string, clips: NamedClips): string =>
  clipsNumbered(
    placesOfFilm(film, clips).filter((at) => clips.films![at]!.every((each) => each === film)),
  )

/** Whoever a film is called after has all of its clips. */
const withAllOfFilm = (text: string, clips: NamedClips): string =>
  text
    .replaceAll(ALL_OF_FILM, (words: string, film: string) => onlyOfFilm(film, clips) || words)
    .replaceAll(ALL_OF_PERSON, (words: string, name: string) => {
      const film = clips.filmCalled?.(tellingIn(name))
      return (film && onlyOfFilm(film, clips)) || words
    })

/** "The ferry ones are dull": whoever calls clips by the only film that they show means all of them, by their numbers. */
export const withFilmClips = (text: string, clips: NamedClips): string =>
  withAllOfFilm(text, clips).replaceAll(CALLED, (words) => {
    const isOfWord = filmWordsIn(words).length > 0
    const places = isOfWord ? groupNamed(words, clips) : (allOfFilmCalled(words, clips) ?? [])
    const count = countNamed(words) ?? places.length
    return places.length === count ? clipsNumbered(places) || words : words
  })
