import type { Jobs } from '../../jobs.ts'
import type { ProjectShelf } from '../../projects/project-shelf.ts'
import type { Renders } from '../../renders/renders.ts'
import type { Connections } from '../connections.ts'
import { SOCIAL_CONTENT } from '../social-content.ts'
import { networkOf } from './post-rules.ts'
import type { PublicationShelf, StoredPublication } from './publication-shelf.ts'
import { DISCONNECTED } from './publisher.ts'

export type SamplePublications = {
  /** Fills the calendar of a new account from its projects. */
  add: (userId: string) => void
  /** A sample has no video until somebody looks at it. */
  supplyVideo: (publication: StoredPublication) => void
}

type Collaborators = {
  shelf: PublicationShelf
  projects: ProjectShelf
  renders: Renders
  connections: Connections
  jobs: Jobs
}

const HOUR_MS = 3_600_000

export function createSamplePublications(
  { shelf, projects, renders, connections, jobs }: Collaborators,
  now: () => number,
): SamplePublications {
  const filming = new Set<string>()

  return {
    add: (userId) => {
      const posted = projects.allOf(userId)
      for (const [index, sample] of SOCIAL_CONTENT.publications.entries()) {
        const { platform, status, hoursFromNow } = sample
        const { projectId, title } = posted[index % posted.length]!
        const scheduleAt = new Date(now() + hoursFromNow * HOUR_MS).toISOString()
        const hasFailed = status === 'FAILED'
        shelf.add({
          userId,
          projectId,
          platform,
          status,
          title,
          description: null,
          visibility: 'public',
          accountName: connections.linkOf(userId, networkOf(platform))?.displayName ?? null,
          scheduleAt,
          video: null,
          failedAt: hasFailed ? scheduleAt : null,
          failedReason: hasFailed ? DISCONNECTED : null,
        })
      }
    },
    supplyVideo: ({ id, userId, projectId, video }) => {
      if (video || filming.has(id)) return
      filming.add(id)
      jobs.run('The video of a sample post', async () => {
        try {
          const isKept = projects.allOf(userId).some((project) => project.projectId === projectId)
          const rendered = isKept && (await renders.videoOf(userId, projectId))
          if (rendered) shelf.change(id, { video: rendered })
        } finally {
          filming.delete(id)
        }
      })
    },
  }
}
