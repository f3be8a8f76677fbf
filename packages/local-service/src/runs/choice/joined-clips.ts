import { isDeepStrictEqual } from 'node:util'

import { clipsJoinedIn, titleTogether } from '@kavrix/service-records'

import { filled, REPLIES } from '../../assistant/replies.ts'
import { isAsWanted } from '../../choosing/index.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import { type Asked, type AskedLength, askedOf, lengthToldIn } from '../../requests/index.ts'
import { titleOf } from '../asked/source-title.ts'
import type { Brief, JoinedClip, PlannedClip } from '../brief.ts'
import { uncounted } from '../clips/counted-titles.ts'
import { clipShowing } from '../clips/exact-clips.ts'
import { type Moment, shownMsOf } from '../clips/moment.ts'
import { SHORTEST_MS } from '../clips/silent-moments.ts'
import type { RunFilm } from '../film/run-film.ts'
import type { ShownClip } from '../record/changed-clips.ts'
import { type NextPart, type ShownPart } from '../record/taken.ts'
import { teaserLinesOf } from './teaser-lines.ts'

/** A clip to put together, with what it gets of its own */
type Joint = Omit<ShownClip, 'parts'> & Pick<PlannedClip, 'compilation'> & { pieces: JoinedClip[] }

const withoutJoint = ({ isJoint: _joint, ...part }: ShownPart): ShownPart => part

/** One that was put together before gives what that shows, each by its own name. */
function piecesOf({ title, parts }: JoinedClip): JoinedClip[] {
  const clips = clipsJoinedIn(parts)
  return clips.map((own) => ({ title: clips.length > 1 ? '' : title, parts: own }))
}

/** How many clips a plan puts together, also where one of their films is gone */
export const countJoined = ({ clips = [] }: Brief, { changed }: RunFilm): number =>
  (changed?.joined?.length ?? 0) + clips.filter(({ joins }) => joins).length

const isTeaser = ({ compilation }: Pick<PlannedClip, 'compilation'>): boolean =>
  compilation === 'teaser' || compilation === 'trailer'

/** What a clip that is put together shows of each; a teaser has a line or two of it. */
function piecesFor(joins: JoinedClip[], own: PlannedClip, videos: HeardVideo[]): JoinedClip[] {
  const pieces = joins.flatMap(piecesOf)
  const length = own.lasting ? lengthToldIn(own.lasting) : undefined
  if (!isTeaser(own) || !length || pieces.length < 2) return pieces
  return teaserLinesOf(pieces, length.bestMs, videos)
}

/** All that a plan puts together: also those that are there, and that it only changes */
function jointsIn({ clips = [], request }: Brief, { changed, videos }: RunFilm): Joint[] {
  const known = (changed?.joined ?? []).map((clip): Joint => {
    const title = uncounted(clip.title)
    return { ...clip, title, pieces: piecesOf({ title: title ?? '', parts: clip.parts }) }
  })
  const news = clips.flatMap((clip): Joint[] => {
    const { joins, lasting, aspect, compilation } = clip
    const own = { lasting, isAsLong: !lasting, aspect, compilation, request }
    return joins ? [{ pieces: piecesFor(joins, clip, videos), ...own }] : []
  })
  return [...known, ...news]
}

/** A clip just as it is, to the last pause */
function asShown({ parts, title }: JoinedClip, { videos }: RunFilm, request: string): Moment[] {
  const clip = clipShowing(parts, { title, request }, videos)
  const [first, ...sequels] = parts.flatMap(({ mediaId, ...part }): NextPart[] => {
    const video = videos.find(({ source }) => source.mediaId === mediaId)
    return video ? [{ ...withoutJoint({ mediaId, ...part }), source: video.source }] : []
  })
  return clip && first ? [{ ...clip, ...first, sequels }] : []
}

/** What is only limited had best come near that. */
const NEAR_LIMIT = 0.8

/** So much of a length, in the words of a plan */
function shareOf({ phrase, bestMs, mostMs }: AskedLength, share: number): string {
  const secondsOf = (ms: number): number =>
    Math.max(SHORTEST_MS / 1_000, Math.round((ms * share) / 1_000))
  const [best, most] = [secondsOf(bestMs), secondsOf(mostMs)]
  return phrase.startsWith('up to')
    ? `${Math.floor(most * NEAR_LIMIT)} to ${most} seconds`
    : `${best} seconds`
}

/** What a request wants to be cut out of clips wherever it is */
const tidinessOf = ({ isPauseless, isRetakeless, barred, places }: Asked) => [
  isPauseless,
  isRetakeless,
  barred,
  places,
]

/** What a clip that was put together shows; nothing where one of its films is gone */
function joinedMoment(moments: Moment[], joint: Joint, pieces: JoinedClip[]): Moment[] {
  const { title, compilation, request } = joint
  const [first, ...others] = moments
  if (!first || moments.length < pieces.length) return []
  const behind = others.flatMap(({ source, startMs, endMs, sequels = [] }): NextPart[] => [
    { source, startMs, endMs, isJoint: true },
    ...sequels,
  ])
  const scores = moments.flatMap(({ score }) => score ?? [])
  const mean = scores.reduce((sum, score) => sum + score, 0) / scores.length
  const name = compilation
    ? filled(REPLIES.compilations[compilation], { name: titleOf(first.source, request) })
    : titleTogether(pieces[0]!.title || first.title, others.length)
  return [
    {
      ...first,
      title: title ?? name,
      // However much of it somebody takes out, it is a teaser.
      ...(compilation && { isNamed: true }),
      score: scores.length > 0 ? Math.round(mean) : null,
      sequels: [...(first.sequels ?? []), ...behind],
      // Nothing that was cut out of them comes back in another length.
      isExact: true,
    },
  ]
}

/**
 * The clips that a plan puts together: each shows others as they are, one after the other. In another length, every one
 * of these has its share of it, cut as it is by itself.
 */
export function joinedClipsOf(
  brief: Brief,
  film: RunFilm,
  chosenFor: (brief: Brief, film: RunFilm) => Moment[],
): Moment[] {
  const { request } = brief
  const asked = askedOf(request)
  return jointsIn(brief, film).flatMap((joint) => {
    const { pieces, lasting, isAsLong, aspect, projectId } = joint
    const whole = pieces.flatMap((piece) => asShown(piece, film, request))
    const wholeMs = whole.reduce((sum, moment) => sum + shownMsOf(moment), 0)
    const length = lasting ? lengthToldIn(lasting) : isAsLong ? undefined : asked.length
    const isAsLongAsWanted = !length || isTeaser(joint) || isAsWanted(wholeMs, length)
    const isTidy = isDeepStrictEqual(tidinessOf(asked), tidinessOf(askedOf(joint.request)))
    const own = { aspect, projectId, isKept: projectId !== undefined }
    const asItIs = joinedMoment(whole, joint, pieces)
    if (asItIs.length === 0 || (isAsLongAsWanted && isTidy))
      return asItIs.map((moment) => ({ ...moment, ...own }))
    const clips = whole.map((moment, at): ShownClip => {
      const { title, parts } = pieces[at]!
      const share = shownMsOf(moment) / wholeMs
      return {
        parts: parts.map((part) => ({ ...withoutJoint(part), isExact: true })),
        title,
        request: joint.request,
        ...(isAsLongAsWanted ? { isAsLong: true } : { lasting: shareOf(length, share) }),
      }
    })
    const ofThese = { ...brief, clips: undefined, shows: undefined, outputs: clips.length }
    // Whatever other clips show is no reason to leave it out of this one.
    const free = { ...film, barred: film.outside, named: [], told: [], changed: { clips } }
    const cut = chosenFor(ofThese, free)
    return joinedMoment(
      cut.filter(({ isKept }) => isKept),
      joint,
      pieces,
    ).map((moment) => {
      const shownMs = shownMsOf(moment)
      const isShort = length !== undefined && shownMs < length.leastMs
      const isLong = length !== undefined && shownMs > length.mostMs
      return { ...moment, ...own, isShort, isLong }
    })
  })
}
