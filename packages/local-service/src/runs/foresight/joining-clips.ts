import { type ForeseenResult, joiningClips } from '@kavrix/service-records'

import type { HeardVideo } from '../../media/heard-video.ts'
import { aspectOf } from '../../projects/clip-document.ts'
import type { StoredProject } from '../../projects/stored-project.ts'
import { type Brief, clipsThat } from '../brief.ts'
import { momentsFor } from '../choice/moments.ts'
import { filmFor } from '../film/run-film.ts'
import type { Shown } from '../record/changed-clips.ts'
import type { Taken } from '../record/taken.ts'
import { foreseenOf } from './foreseen-results.ts'

/** As many of these films as somebody has listened to */
export type HearingsOf = (mediaIds: string[]) => HeardVideo[]

/** The films of a plan, and those of the finished clips that it leaves alone: any of them may join its change. */
export function videosWithKept(
  brief: Brief,
  { videos, taken, hearingsOf }: { videos: HeardVideo[]; taken: Taken[]; hearingsOf: HearingsOf },
): HeardVideo[] {
  const kept = clipsThat(brief, 'kept')
  const films = taken.flatMap(({ projectId = '', mediaId }) =>
    kept.includes(projectId) ? mediaId : [],
  )
  const known = new Set(videos.map(({ source }) => source.mediaId))
  return [...videos, ...hearingsOf([...new Set(films).difference(known)])]
}

type Known = {
  videos: HeardVideo[]
  projects: StoredProject[]
  shownFor: (brief: Brief) => Shown | undefined
}

/** What the finished clips that a plan leaves alone would show: its card may let each of them join the change. */
export function joiningResultsFor(
  brief: Brief,
  { videos, projects, shownFor }: Known,
): ForeseenResult[] | undefined {
  const shapeOf = (id: string) => {
    const project = projects.find(({ projectId }) => projectId === id)
    return project && aspectOf(project)
  }
  const clips = clipsThat(brief, 'kept')
    .flatMap((projectId) => joiningClips(brief, projectId, shapeOf))
    .filter(({ becomes }) => becomes === 'changed')
  if (clips.length === 0) return undefined
  const joined: Brief = {
    ...brief,
    clips,
    outputs: clips.length,
    results: undefined,
    shows: undefined,
  }
  return momentsFor(joined, filmFor(joined, videos, { shown: shownFor(joined) }))
    .filter(({ projectId }) => projectId)
    .map((moment) => foreseenOf(moment, brief))
}
