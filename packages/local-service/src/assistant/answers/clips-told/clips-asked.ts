import { filmWordsIn } from '../../../film-names/film-words.ts'
import { ORDINALS, shapeIn } from '../../../requests/index.ts'
import type { NamedClips } from '../../wish/named-clips/clip-names.ts'
import { placesNamed } from '../../wish/named-clips/named-clips.ts'
import { tellingIn } from '../../wish/named-clips/telling-words.ts'

const CLIP =
  '(?:ones?|clips?|shorts?|reels?|versions?|stor(?:y|ies)|bits?|parts?|\\d+|two|three|four|five|six)'
/** "The wedding ones", "my other two clips", "the one with the goat", "the second", "the shortest" */
const NAMED = new RegExp(
  [
    String.raw`\b(?:(?:the|that|this|these|those|my|our|your) |(?<=\b(?:many|any|which|what) ))(?:[\p{L}\d'’-]+ ){0,4}?${CLIP}\b(?: (?:with|about|where) [^,.?!]+)?`,
    String.raw`\b(?:clip|number|nr) \d+\b`,
    String.raw`\bthe (?:${ORDINALS.join('|')}|last|\p{L}+est)\b`,
  ].join('|'),
  'giu',
)
/** Of "is the goat one square too?", what it asks names no clip. */
const ASKED_SHAPE =
  /\b(?:in |an? )?(?:[\p{L}\d:]+)(?: (?:too|already|now|yet|as well|again|or \p{L}+))*\W*$/iu
const SEVERAL = /\b(?:they|them|these|those)\b/i
const ONE = /\b(?:it|that|this)\b/i
/** "All of it" */
const ALL = /\b(?:all|altogether|everything)\b/i

const withoutShape = (question: string): string =>
  question.replace(ASKED_SHAPE, (end) => (shapeIn(end) ? '' : end))

/**
 * The places of the clips that a question names, in whatever words it names them, or points at: "how long
 * is it?" after a message about one. Nothing where it asks about all of them.
 */
export function clipsAskedIn(question: string, clips: NamedClips): number[] | undefined {
  const films = filmWordsIn(question)
  const ofFilms = (named: string[]): number[] =>
    [...clips.titles.keys()].filter((at) => clips.films?.[at]?.some((film) => named.includes(film)))
  if (films.length > 0) return ofFilms(films)
  const names = withoutShape(question).match(NAMED) ?? []
  const named = names.flatMap((words) => {
    const film = clips.filmCalled?.(tellingIn(words))
    return film ? ofFilms([film]) : placesNamed(words, clips)
  })
  if (named.length > 0) return [...new Set(named)].toSorted((one, other) => one - other)
  const { spokenOf = [], newest = [] } = clips
  const latest = spokenOf.length > 0 ? spokenOf : newest
  if (ALL.test(question)) return undefined
  const isPointing = SEVERAL.test(question) ? latest.length > 1 : ONE.test(question)
  return isPointing && (latest.length === 1 || SEVERAL.test(question)) ? latest : undefined
}
