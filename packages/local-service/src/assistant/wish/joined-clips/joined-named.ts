import { ORDINALS, SHAPE, shapeIn } from '../../../requests/index.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { COMPILED } from '../clips-together/compilations.ts'
import { isPutTogether } from '../clips-together/put-together.ts'
import type { Facts } from '../facts.ts'
import type { NamedClips } from '../named-clips/clip-names.ts'
import { piecesOf, placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { Wish } from '../wish.ts'
import { type Pieces, piecesKnown } from './pieces-known.ts'

/** Some words that name clips which were put together, and where they stand */
export type JoinedNamed = { text: string; start: number; ids: string[] }

const KIND =
  '(?:joined|joint|combined|merged|stitched|long(?:er|est)?|big|put[- ]together)(?:[- ]together)?'
const CLIP = '(?:one|clip|video|vid|film|reel|edit)s?'
const MADE = '(?:put|joined|combined|merged|stitched|made|cut)'
/** "… that is put together", "… joined from the hen and the postman", "… that I already have" */
const TELLING = String.raw`(?: (?:that|which|where) (?:is|was|are|were) (?:all )?${MADE}(?: together)?| ${MADE}(?: together)? (?:of|from|out of) [^,.:;!?]+| (?:that )?(?:i|we) (?:already )?(?:have|got|made))?`
const ALL =
  '(?:all|both|every\\w*)(?: (?:of (?:them|these|those)|the )?(?:two|three|four|five|\\d))?'
/** "Film that you put together" */
const PUT = String.raw`${CLIP} (?:(?:that|which|where|is|was|are|were|you|you['’]ve|i|we|has|have|been|all|both) )*${MADE} together`
const CALLED = String.raw`(?:${SHAPE} )?(?:${PUT}|${CLIP} (?:of|with) ${ALL}|(?:${KIND} )+(?:${SHAPE} )?${CLIP}|${COMPILED}|reel|(?:two|three|four|five|\d) together)(?: (?:clip|video|one))?`

/** "The long one", "our wide best-of", "Reel: …" */
const GENERAL = new RegExp(
  String.raw`\b(?:the|that|this|my|our) (?:new |finished |old |same )?${CALLED}\b(?!['’-])${TELLING}|(?<=(?:^|[.!?;:]\s+)(?:(?:and|but|ok|now|no|please|in)\W+)*)${CALLED}(?=[:,]| [–-] | is )`,
  'giu',
)
/** "Clip 5", "the fifth one", "the tips video", "the clip with the teacher and the husband" */
const CERTAIN = new RegExp(
  String.raw`\b(?:clip|number|video) \d+\b|\b(?:(?:the|that|this|my) (?:[\p{L}\d'’-]+ ){1,2}?|(?:${ORDINALS.join('|')}|last) )(?:clip|one|video|film)\b(?! (?:more|of|and)\b)`,
  'giu',
)
const WITH_SEVERAL =
  /\b(?:the|that|this) (?:clip|one|video|film) (?:with|of|about) (?<names>[^.:;!?]+? (?:and|&|\+) [^,.:;!?]+?)(?: together| in it)?(?=[,.:;!?]|$| (?:please|should|but|can|start|end|put|is|was)\b)/giu
const WITHIN = /\b(?:in|into|from|out of) $/i
const POINTING = /\b(?:inside|within|in) (?:there|it|that (?:one|clip|video|film)|the video)\b/giu

/** Of several such clips, those of the shape that words name, or else all versions of the one that came last */
export function meantBy(text: string, joined: string[], there: Wish, facts: Facts): string[] {
  const { projectIds, shapes } = there.results!
  const shape = shapeIn(text)
  const shaped = joined.filter((id) => shapes[projectIds.indexOf(id)] === shape)
  const left = shape && shaped.length > 0 ? shaped : joined
  const shownBy = (id: string): string =>
    facts
      .shownIn(id)
      .map(({ startMs, mediaId }) => `${mediaId} ${startMs}`)
      .toSorted()
      .join()
  const last = shownBy(left.at(-1)!)
  return left.filter((id) => shownBy(id) === last)
}

/** "In the Bastiaan one": the only clip that was put together of a film which is called so */
function ofFilmCalled(words: string, joined: string[], there: Wish, clips: NamedClips): string[] {
  const { films = [], filmCalled } = clips
  const stems = tellingIn(words)
  const film = stems.length > 0 ? filmCalled?.(stems) : undefined
  if (!film) return []
  const { projectIds } = there.results!
  const own = joined.filter((id) => films[projectIds.indexOf(id)]?.every((each) => each === film))
  return own.length === 1 ? own : []
}

/** The clips that were put together, and that a message names as such; `near` are those that "in there" means */
export function joinedNamedIn(
  text: string,
  there: Wish,
  near: string[],
  facts: Facts,
): JoinedNamed[] {
  const { projectIds } = there.results!
  const joined = projectIds.filter((id) => isPutTogether(id, facts))
  if (joined.length === 0) return []
  const clips = presentOf(there, facts)
  const found: JoinedNamed[] = [...text.matchAll(GENERAL)].map(({ 0: words, index }) => ({
    text: words,
    start: index,
    ids: meantBy(words, joined, there, facts),
  }))
  const isFree = (start: number, { length }: string): boolean =>
    found.every((each) => each.start >= start + length || each.start + each.text.length <= start)
  const showsAll = (pieces: Pieces, names: string[]): boolean =>
    new Set(
      names.flatMap((name) => placesNamed(name, pieces.names).filter((at) => at < pieces.count)),
    ).size > 1
  for (const { 0: words, index, groups } of text.matchAll(WITH_SEVERAL)) {
    const names = piecesOf(groups!.names!)
    const ids = joined.filter((id) => showsAll(piecesKnown(id, there, there, facts), names))
    if (ids.length > 0 && isFree(index, words))
      found.push({ text: words, start: index, ids: meantBy(words, ids, there, facts) })
  }
  for (const { 0: words, index } of text.matchAll(CERTAIN)) {
    const places = placesNamed(words, clips)
    const ofFilm = WITHIN.test(text.slice(0, index))
      ? ofFilmCalled(words, joined, there, clips)
      : []
    const id = ofFilm[0] ?? (places.length === 1 ? projectIds[places[0]!]! : undefined)
    if (id && joined.includes(id) && isFree(index, words))
      found.push({ text: words, start: index, ids: [id] })
  }
  for (const { 0: words, index } of text.matchAll(POINTING))
    if (near.length > 0 && isFree(index, words))
      found.push({ text: words, start: index, ids: near })
  return found.toSorted((one, other) => one.start - other.start)
}
