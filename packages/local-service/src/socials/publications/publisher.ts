import type { Jobs } from '../../jobs.ts'
import type { Connections } from '../connections.ts'
import { channelOf, linkFaultOf } from './post-rules.ts'
import type { PublicationShelf, StoredPublication } from './publication-shelf.ts'

type Collaborators = { shelf: PublicationShelf; connections: Connections; jobs: Jobs }

/** Sends a post at once. */
export type Publish = (publication: StoredPublication) => void

export const DISCONNECTED = 'SOCIAL_NETWORK_DISCONNECTED'
const SCHEDULE_CHECK_MS = 1_000

/** Posts that are planned go out by themselves. */
export function createPublisher(
  { shelf, connections, jobs }: Collaborators,
  now: () => number,
): Publish {
  const publish: Publish = (publication) => {
    const { id, platform } = publication
    shelf.change(id, { status: 'PUBLISHING' })
    jobs.run('A publication', async () => {
      await jobs.pause(5)
      const fault = linkFaultOf(platform, channelOf(publication, connections))
      const failure = { failedAt: new Date(now()).toISOString(), failedReason: DISCONNECTED }
      shelf.change(id, fault ? { status: 'FAILED', ...failure } : { status: 'SUCCEEDED' })
    })
  }

  // What the last stop of the service interrupted is sent again.
  for (const entry of shelf.all()) if (entry.status === 'PUBLISHING') publish(entry)

  const sendDue = (): void => {
    for (const entry of shelf.all()) {
      if (entry.status === 'PENDING' && Date.parse(entry.scheduleAt) <= now()) publish(entry)
    }
  }
  // Looking at the clock again and again also holds when the computer has slept.
  const clock = setInterval(sendDue, SCHEDULE_CHECK_MS).unref()
  jobs.signal.addEventListener('abort', () => clearInterval(clock))

  return publish
}
