import { filmWordsIn } from '../../../film-names/film-words.ts'
import { countNamed, shapeIn, shapeOfUse } from '../../../requests/index.ts'
import type { NamedClips } from './clip-names.ts'
import { isOfSeveral, tellingAny } from './clips-about.ts'
import { shapesPosted } from './clips-posted.ts'
import { tellingIn } from './telling-words.ts'

export const NEW = /\b(?:newest|latest|most recent|new)\b ?/i
export const OLD = /\b(?:old|older|earlier|previous)\b ?/i
export const OF_THOSE = /(?<!\b(?:both|all(?: \w+)?)) (?:of|from) (?:these|those|them|that|it)$/i
/** "The originals", beside one that was put together of them */
export const SINGLE = /\b(?:originals?|separate|singles?|solos?|individuals?)\b ?/i
const ALL = /\b(?:all|both|every|each|them|these|those|they)\b/i
const VERSIONS = /\bversions?\b/i
export const OTHERS = /\b(?:others?|rest|remaining)\b/i
const OTHER_ONE = /\bother(?: new| old)?(?: one| clip)?$/i

/** What sets some clips apart from the others: that they are new, their shape, or the film that they show. */
export function groupNamed(words: string, clips: NamedClips): number[] {
  const { titles, shapes = [], films = [], newest = [], added = [], spokenOf = [] } = clips
  const { together = [] } = clips
  const all = [...titles.keys()]
  const posted = shapesPosted(words)?.find((each) => shapes.includes(each))
  const shape = posted ?? shapeIn(words) ?? shapeOfUse(words)
  const named = filmWordsIn(words)
  const those = OF_THOSE.test(words) ? (spokenOf.length > 1 ? spokenOf : newest) : []
  // "The tall versions of those": they may be there in another shape.
  const isVersion = (at: number): boolean => those.some((each) => titles[each] === titles[at])
  const groups = [
    VERSIONS.test(words) || those.every((at) => shape && shapes[at] !== shape)
      ? all.filter(isVersion)
      : those,
    NEW.test(words) ? (added.length > 0 ? added : all.slice(-1)) : [],
    OLD.test(words) && added.length > 0 ? all.filter((at) => !added.includes(at)) : [],
    SINGLE.test(words) && together.length > 0 ? all.filter((at) => !together.includes(at)) : [],
    all.filter((at) => shape && shapes[at] === shape),
    all.filter((at) => films[at]?.some((film) => named.includes(film))),
  ].filter(({ length }) => length > 0)
  const group = all.filter((at) => groups.every((each) => each.includes(at)))
  return group.length < all.length ? group : []
}

/** "The others" are all beside those that somebody has named, but "the other one" may be that of the same topic, or of the new ones. */
export function othersNamed(words: string, clips: NamedClips, kept: number[]): number[] {
  const { titles, topics = [], newest = [], added = [], spokenOf = [] } = clips
  const named = [kept, spokenOf, newest].find(({ length }) => length > 0) ?? []
  const places = [...titles.keys()]
  const alike = places.filter(
    (at) => topics[at] && kept.some((each) => topics[each] === topics[at]),
  )
  // "The other Teddy one"
  const about =
    tellingIn(words.replace(OTHERS, ' ')).length > 0 ? tellingAny(words, places, clips) : []
  const [all = [], ...groups] = [about.length > 0 ? about : places, alike, added, newest].map(
    (group) => group.filter((at) => !named.includes(at)),
  )
  const count = countNamed(words) ?? (OTHER_ONE.test(words) || about.length > 0 ? 1 : all.length)
  return [all, ...groups].find(({ length }) => length === count) ?? []
}

/** "Both", "all three of them": nobody means all by a number that is another one. */
export function countedAlike(
  words: string,
  { titles, newest, added, together, spokenOf }: NamedClips,
): number[] {
  const all = [...titles.keys()]
  const count = countNamed(words)
  if (count === undefined) return ALL.test(words) ? all : []
  return [spokenOf, all, newest, added, together].find((each) => each?.length === count) ?? []
}

/** Of those that fit, the only one, or else the one that was spoken of or came last; nobody can tell more. */
export function oneOf(fitting: number[], clips: NamedClips): number[] {
  const { titles, spokenOf = [], newest = [], areVersions } = clips
  const isOfOne = fitting.every((at) => titles[at] === titles[fitting[0]!])
  if (areVersions && isOfOne) return fitting.slice(-1)
  const nearer = [spokenOf, newest].map((near) => fitting.filter((at) => near.includes(at)))
  return [fitting, ...nearer].find(({ length }) => length === 1) ?? []
}

/** All clips of a film that words name together with what sets them apart, "the square hiking ones"; nothing where they name none */
export function allOfFilmCalled(words: string, clips: NamedClips): number[] | undefined {
  // "The two single canal clips"
  const film = isOfSeveral(words) && clips.filmCalled?.(tellingIn(words.replace(SINGLE, '')))
  if (!film) return undefined
  const own = groupNamed(words, clips)
  return [...clips.titles.keys()].filter(
    (at) => clips.films?.[at]?.includes(film) && (own.length === 0 || own.includes(at)),
  )
}

/** "The hiking one", where a single clip is from that film */
export function onlyOneOfFilm(
  words: string,
  { titles, films = [], filmCalled }: NamedClips,
): number[] {
  const stems = tellingIn(words)
  const film = stems.length > 0 ? filmCalled?.(stems) : undefined
  const places = [...titles.keys()].filter((at) => film && films[at]?.includes(film))
  return places.length === 1 ? places : []
}
