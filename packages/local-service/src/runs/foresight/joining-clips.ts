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

/** The finished clips that a plan doesn't change: any of them may join that. */
const unchangedIn = (brief: Brief): string[] => [
  ...clipsThat(brief, 'kept'),
  ...clipsThat(brief, 'replaced'),
]

type Films = {
  videos: HeardVideo[]
  taken: Taken[]
  /** All that there are */
  films: string[]
  hearingsOf: HearingsOf
}

/** The films of a plan, those of the finished clips that it doesn't change, and all others that there are */
export function videosToChoose(
  brief: Brief,
  { videos, taken, films: all, hearingsOf }: Films,
): HeardVideo[] {
  const unchanged = unchangedIn(brief)
  const films = taken.flatMap(({ projectId = '', mediaId }) =>
    unchanged.includes(projectId) ? mediaId : [],
  )
  const known = new Set(videos.map(({ source }) => source.mediaId))
  return [...videos, ...hearingsOf([...new Set([...films, ...all]).difference(known)])]
}

type Known = {
  videos: HeardVideo[]
  projects: StoredProject[]
  shownFor: (brief: Brief) => Shown | undefined
}

/** What the finished clips that a plan doesn't change would show: its card may let each of them be made anew. */
export function joiningResultsFor(
  brief: Brief,
  { videos, projects, shownFor }: Known,
): ForeseenResult[] | undefined {
  const shapeOf = (id: string) => {
    const project = projects.find(({ projectId }) => projectId === id)
    return project && aspectOf(project)
  }
  const clips = unchangedIn(brief).flatMap((projectId) => joiningClips(brief, projectId, shapeOf))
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
