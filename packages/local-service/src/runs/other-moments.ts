import type { ForeseenResult } from '@kavrix/service-records'

import { doOverlap, type Part, speechIn, storyPartsIn } from '../choosing/index.ts'
import type { HeardVideo } from '../media/heard-video.ts'
import { askedOf, withPlanLines } from '../requests/index.ts'
import type { Brief } from './brief.ts'
import { foreseenOf } from './foreseen-results.ts'
import { type Moment, storyTakenBy, type Taken } from './moment.ts'
import { momentsFor } from './moments.ts'
import { filmFor } from './run-film.ts'

/** As many as somebody looks through */
const MOST = 24

type Known = { videos: HeardVideo[]; taken: Taken[]; moments: Moment[] }

/**
 * What else the new clips of a plan may show, each as it would be made, the strongest first. Nothing where
 * nobody chooses among moments: for a summary, or where nobody speaks.
 */
export function otherMomentsFor(
  brief: Brief,
  { videos, taken, moments }: Known,
): ForeseenResult[] | undefined {
  const isOfMoments =
    brief.goal === 'CLIPS' &&
    !askedOf(brief.request).isSummary &&
    moments.some(({ projectId }) => !projectId) &&
    videos.some(({ hearing }) => hearing.kind === 'heard')
  if (!isOfMoments) return undefined
  const shown: Part[] = [...taken, ...moments.map(storyTakenBy)]
  const free = videos
    .flatMap((video) => storyPartsIn(speechIn({ videos, barred: [] }, video), video.source.mediaId))
    .filter((story) =>
      shown.every((each) => each.mediaId !== story.mediaId || !doOverlap(each, story)),
    )
  if (free.length === 0) return []
  const ofEach: Brief = {
    ...brief,
    request: withPlanLines(brief.request, [['About', 'anything']]),
    outputs: free.length,
    clips: undefined,
    refused: undefined,
    shows: free.map((story) => ({ ...story, title: '', score: null, isMeant: true })),
  }
  return momentsFor(ofEach, filmFor(ofEach, videos))
    .toSorted((one, other) => (other.score ?? 0) - (one.score ?? 0))
    .slice(0, MOST)
    .map((moment) => foreseenOf(moment, brief))
}
