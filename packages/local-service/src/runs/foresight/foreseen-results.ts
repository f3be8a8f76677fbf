import type { ForeseenResult } from '@kavrix/service-records'

import { withoutFilmWords } from '../../film-names/film-words.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import { askedOf } from '../../requests/index.ts'
import { type Brief, type JoinedClip, looksOf, type ToldStory } from '../brief.ts'
import { uncounted } from '../clips/counted-titles.ts'
import type { Moment } from '../clips/moment.ts'
import { isJoined, type NextPart, rangeOf, takenOf, toldPartsOf } from '../record/taken.ts'

export const foreseenOf = (moment: Moment, { format }: Pick<Brief, 'format'>): ForeseenResult => {
  const { title, headline, score, topics, projectId, aspect = format.aspect } = moment
  const { isExact, isNamed } = moment
  const parts: NextPart[] = [moment, ...(moment.sequels ?? [])]
  return {
    title,
    headline,
    score,
    aspect,
    parts: parts.map(({ isCut, isJoint, ...part }) => ({
      ...takenOf(part),
      ...(isCut && { isCut }),
      ...(isJoint && { isJoint }),
    })),
    topics,
    wishes: topics?.map(withoutFilmWords).filter(Boolean),
    projectId,
    ...(isExact && { isExact }),
    ...(isNamed && { isNamed }),
  }
}

/** Of what was to be put together, the films may tell a single story. */
const isOfSeveral = (joins: JoinedClip[] = []): boolean =>
  joins.length > 1 || joins.some(({ parts }) => isJoined(parts))

/**
 * What the results of a plan show, in their order: card, text, price and run all go by these. Nothing
 * where nobody has looked it up, or where its card asks for something else since.
 */
export function resultsForeseenIn(brief: Brief): ForeseenResult[] | undefined {
  const left = [...(brief.results ?? [])]
  const isOfClips = brief.goal === 'CLIPS' && !askedOf(brief.request).isSummary
  const found = looksOf(brief).flatMap(({ projectId, aspect, joins }) => {
    const at = left.findIndex(
      (each) =>
        each.projectId === projectId &&
        each.aspect === aspect &&
        (projectId !== undefined || !isOfClips || isJoined(each.parts) === isOfSeveral(joins)),
    )
    return at < 0 ? [] : left.splice(at, 1)
  })
  const isOfItsFilms = found.every(({ parts }) =>
    parts.every(({ mediaId }) => brief.media.includes(mediaId)),
  )
  return found.length === brief.outputs && isOfItsFilms ? found : undefined
}

/** A result as it is made; nothing where one of its films is not among these. */
export function momentForeseen(
  { parts, wishes: _read, subjects: _told, story: _said, id: _id, ...result }: ForeseenResult,
  sources: StoredMedia[],
): Moment[] {
  const [first, ...sequels] = parts.flatMap(({ mediaId, ...part }): NextPart[] => {
    const source = sources.find((each) => each.mediaId === mediaId)
    return source ? [{ ...part, source }] : []
  })
  if (!first || sequels.length + 1 < parts.length) return []
  const isKept = result.projectId !== undefined
  return [{ ...result, ...first, sequels, topicShare: 0, isKept }]
}

/** What a result tells, from its first part to its last */
function storyOf({ title, score, topics, parts: shown, isExact }: ForeseenResult): ToldStory {
  const parts = toldPartsOf(shown).map(({ startMs, endMs }) => ({ startMs, endMs }))
  const range = rangeOf(shown)
  return {
    ...range,
    title: uncounted(title)!,
    score,
    topics,
    ...((parts.length > 1 || isExact) && { parts }),
    ...(isExact && { isExact }),
  }
}

/** What a joined clip tells are the stories of others. */
const storiesOf = (results: ForeseenResult[]): ToldStory[] =>
  results.filter(({ parts }) => !isJoined(parts)).map(storyOf)

/** What all clips of a plan tell, also those that are there already */
export const storiesIn = (brief: Brief): ToldStory[] => {
  const results = resultsForeseenIn(brief)
  return results ? storiesOf(results) : (brief.shows ?? [])
}

/** What the new clips of a plan tell: a later one goes on from there. */
export function newStoriesIn(brief: Brief): ToldStory[] | undefined {
  if (!brief.results || askedOf(brief.request).isSummary) return brief.shows
  const results = resultsForeseenIn(brief) ?? brief.results
  return storiesOf(results.filter(({ projectId }) => !projectId))
}
