import { firstNameIn } from '@kavrix/service-records'

import { filmWordOf } from '../../../film-names/film-words.ts'
import { ORDINALS, SHAPE, shapeIn } from '../../../requests/index.ts'
import { COMPILED, kindNamed, ofKindCalled } from '../clips-together/compilations.ts'
import { type ClipsNamed, clipsNamedOf } from '../clips-wanted/named/clips-named.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { piecesOf as namesApartIn, placesCounted, placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { Wish } from '../wish.ts'
import { type Joined, makesOnly, piecesOf } from './joined-known.ts'
import type { Pieces } from './pieces-known.ts'

/** "Both long ones", "the long ones" */
const EACH =
  /^(?:both|all)\b|\b(?:long|joined|big|combined) (?:ones|clips|videos|vids|films|reels)$/i

/** Some words that name clips which were put together, and where they stand */
export type JoinedNamed = {
  text: string
  start: number
  ids: string[]
  /** "In there" says nothing of what stands before it. */
  isPointing?: true
}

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
const CALLED = String.raw`(?:${SHAPE} )?(?:${PUT}|${CLIP} (?:of|with) ${ALL}|(?:${KIND} )+(?:${SHAPE} )?${CLIP}|${COMPILED}|reel|combi|combo|mix|mash-?up|(?:two|three|four|five|\d) together)(?: (?:clip|video|one))?`

/** "The long one", "our wide best-of", "Reel: …" */
const GENERAL = new RegExp(
  String.raw`\b(?:(?:both|all)(?: the| my)?|the|that|this|my|our|no) (?:new |finished |old |same )?${CALLED}\b(?!['’-])${TELLING}|(?<=(?:^|[.!?;:]\s+)(?:(?:and|but|ok|now|no|please|in)\W+)*)${CALLED}(?=[:,]| [–-] | is )`,
  'giu',
)
/** Whether a name is that of a clip which shows several */
export const isOfJoined = (name: string): boolean =>
  new RegExp(String.raw`^(?:the|that|this|my|our) ${CALLED}$`, 'iu').test(name)

/** "Clip 5", "in the third", "the fifth one", "the tips video", "the clip with the teacher and the husband" */
const CERTAIN = new RegExp(
  String.raw`\b(?:clip|number|video) \d+\b|(?<=(?:^|[.,;:!?] )(?:and )?in )\d+(?= the\b)|(?<=\b(?:in|inside|within) )the (?:${ORDINALS.join('|')}|last)(?=[,.:;!?]| (?:the|it)\b|$)|\b(?:(?:the|that|this|my) (?:[\p{L}\d'’-]+ ){1,2}?|(?:${ORDINALS.join('|')}|last) )(?:clip|one|video|film|thing)\b(?! (?:more|of|and)\b)`,
  'giu',
)
const WITH_SEVERAL =
  /\b(?:the|that|this|my) (?:clip|one|video|film|reel|mix|combi|combo|edit|trailer|teaser) (?:with|of|about) (?<names>[^.:;!?]+? (?:and|&|\+) [^,.:;!?]+?)(?: together| in it)?(?=[,.:;!?]|$| (?:please|should|but|can|start|end|put|is|was)\b)/giu
const BEGINNING = /^ (?:should|must|has to|needs to|can) (?:begin|start|open|end|finish|close)\b/iu
const WITHIN = /\b(?:in|into|from|out of) $/i
const POINTING =
  /(?<=\b(?:inside|within|in|into|out of|from|to|onto|(?:start|beginning|front|end|back) of) )(?:there|it|that (?:one|clip|video|film)|the video)\b|(?<=\badd (?:(?! and )[^.,;:!?])+ (?:in|into|to) )the same (?:one|clip|video|film)\b/giu
/** "The film is a bit long", "in the film also the goat": what somebody calls the only clip that shows several */
const FILM =
  /(?<=\b(?:in|into|to|onto) )the film\b(?! (?:where|when|that|which|he|she|it|they|i|we)\b)|\bthe film(?= (?:is|was|has|should|could|can|needs|feels|gets)\b)/giu
/** "The single goose can go, since it's in there", "that's in the trailer already": what is so orders nothing. */
const REASON =
  /\b(?:since|because|cause|cos)\b[^.,;:!?]*$|\b(?:that|it|s?he)(?:['’]s| is) (?:already |also )?in $|\b(?:they|those|these|both)(?:['’]re| are) (?:already |also |both )?in $/i
/** What a plan puts together is new, and so is what came last. */
const NEWEST =
  /\b(?:the|that|this) new (?:one|clip|video|vid|film|reel)\b|(?<=^(?:(?:and|now|ok) )*)(?:the )?same(?= (?:with|without|but)\b)/giu

/** Of several such clips, those of the kind and the shape that words name, or else all versions of the one that came last */
export function meantBy(text: string, joined: Joined[], facts: Facts): string[] {
  const kind = kindNamed(text)
  const kinds = joined.map(({ compilation }) => compilation)
  const ofKind = (kind ? ofKindCalled(kind, kinds) : []).map((at) => joined[at]!)
  const all = ofKind.length > 0 ? ofKind : joined
  const shape = shapeIn(text)
  const shaped = all.filter(({ aspects }) => shape && aspects.includes(shape))
  const left = shaped.length > 0 ? shaped : all
  const shownBy = ({ id, isFinished }: Joined): string =>
    isFinished
      ? facts
          .shownIn(id)
          .map(({ startMs, mediaId }) => `${mediaId} ${startMs}`)
          .toSorted()
          .join()
      : id
  const last = shownBy(left.at(-1)!)
  return left.flatMap((each) => (shownBy(each) === last ? each.id : []))
}

/** "In the Bastiaan one": the only clip that was put together of a film which is called so */
function ofFilmCalled(words: string, joined: Joined[], { ids, clips }: ClipsNamed): string[] {
  const { films = [], filmCalled } = clips
  const stems = tellingIn(words)
  const film = stems.length > 0 ? filmCalled?.(stems) : undefined
  if (!film) return []
  const filmsOf = ({ id, planned: [clip] }: Joined): string[] =>
    films[ids.indexOf(id)] ??
    clip?.joins?.flatMap(({ parts }) => parts.map((part) => filmWordOf(part.mediaId))) ??
    []
  const own = joined.filter((each) => {
    const all = filmsOf(each)
    return all.length > 0 && all.every((one) => one === film)
  })
  return own.length === 1 ? own.map(({ id }) => id) : []
}

const ONLY_SHAPED = new RegExp(String.raw`^(?:the|that|this|my) ${SHAPE} ${CLIP}$`, 'iu')

/** "The wide one", where no other finished clip is */
function onlyOfShape(words: string, plan: Wish): string | undefined {
  const { projectIds = [], shapes = [] } = thereIn(plan)?.results ?? {}
  const shape = ONLY_SHAPED.test(words) ? shapeIn(words) : undefined
  const own = projectIds.filter((_, at) => shape && shapes[at] === shape)
  return own.length === 1 ? own[0] : undefined
}

/** Those that "in there" means: what a plan makes, or else what came last */
function idsNear(joined: Joined[], plan: Wish): string[] {
  const { newest = [] } = thereIn(plan) ?? {}
  const planned = joined.filter((each) => each.planned.length > 0)
  const near = planned.length > 0 ? planned : joined.filter(({ id }) => newest.includes(id))
  return near.map(({ id }) => id)
}

/** "The mix of the goat and the flood": clips that are told by what they show */
export function joinedToldIn(
  text: string,
  joined: Joined[],
  plan: Wish,
  facts: Facts,
): JoinedNamed[] {
  const showsAll = ({ names, usual }: Pieces, said: string[]): boolean =>
    new Set(said.flatMap((name) => placesNamed(name, names).filter((at) => usual.includes(at))))
      .size > 1
  return [...text.matchAll(WITH_SEVERAL)].flatMap(({ 0: words, index, groups }): JoinedNamed[] => {
    const names = namesApartIn(groups!.names!)
    const own = joined.filter((each) => showsAll(piecesOf(each, plan, facts), names))
    return own.length > 0 ? [{ text: words, start: index, ids: meantBy(words, own, facts) }] : []
  })
}

/** "Best of Bertram": what their owner has called them, as far as that is no word that may mean anything */
function joinedCalledIn(text: string, joined: Joined[], plan: Wish): JoinedNamed[] {
  const { projectIds = [], titles = [] } = thereIn(plan)?.results ?? {}
  return joined.flatMap(({ id }): JoinedNamed[] => {
    const title = titles[projectIds.indexOf(id)] ?? ''
    const start = text.toLowerCase().indexOf(title.toLowerCase())
    const isName = title.includes(' ') && !firstNameIn(title)
    return isName && start >= 0
      ? [{ text: text.slice(start, start + title.length), start, ids: [id] }]
      : []
  })
}

/** The clips that show several, and that a message names as such */
export function joinedNamedIn(
  text: string,
  joined: Joined[],
  plan: Wish,
  facts: Facts,
): JoinedNamed[] {
  const near = idsNear(joined, plan)
  const called = joinedCalledIn(text, joined, plan)
  const found = called.length > 0 ? called : joinedToldIn(text, joined, plan, facts)
  const isFree = (start: number, { length }: string): boolean =>
    found.every((each) => each.start >= start + length || each.start + each.text.length <= start)
  for (const { 0: words, index } of text.matchAll(GENERAL))
    if (isFree(index, words)) {
      const ids = EACH.test(words) ? joined.map(({ id }) => id) : meantBy(words, joined, facts)
      found.push({ text: words, start: index, ids })
    }
  const named = clipsNamedOf(plan, facts)
  const news = joined.filter(({ isFinished }) => !isFinished)
  const areCounted = news.length > 1 && makesOnly(news, plan)
  for (const { 0: words, index } of text.matchAll(CERTAIN)) {
    // "The second one", of two that a plan puts together
    const [counted] = areCounted ? placesCounted(words, news.length) : []
    if (counted !== undefined && isFree(index, words)) {
      found.push({ text: words, start: index, ids: [news[counted]!.id] })
      continue
    }
    // Of a single clip, "the last one" is the last that it shows.
    if (named.ids.length === 1 && tellingIn(words).length === 0) continue
    const places = placesNamed(words, named.clips)
    const isWhole =
      WITHIN.test(text.slice(0, index)) || BEGINNING.test(text.slice(index + words.length))
    const ofFilm = isWhole ? ofFilmCalled(words, joined, named) : []
    const id =
      ofFilm[0] ??
      onlyOfShape(words, plan) ??
      (places.length === 1 ? named.ids[places[0]!]! : undefined)
    if (joined.some((each) => each.id === id) && isFree(index, words))
      found.push({ text: words, start: index, ids: [id!] })
  }
  for (const { 0: words, index } of text.matchAll(NEWEST))
    if (near.length > 0 && isFree(index, words))
      found.push({ text: words, start: index, ids: near })
  for (const { 0: words, index } of text.matchAll(POINTING))
    if (near.length > 0 && isFree(index, words))
      found.push({ text: words, start: index, ids: near, isPointing: true })
  for (const { 0: words, index } of text.matchAll(FILM))
    if (joined.length === 1 && isFree(index, words))
      found.push({ text: words, start: index, ids: [joined[0]!.id], isPointing: true })
  return found
    .filter(({ start }) => !REASON.test(text.slice(0, start)))
    .toSorted((one, other) => one.start - other.start)
}
