/*
 * Tells what finished projects show, from the runs that made them: a run's moments give the parts,
 * the project gives the aspect.
 */
import { aspectOf } from '../../packages/local-service/src/projects/clip-document.ts'
import type { StoredRun } from '../../packages/local-service/src/runs/record/stored-run.ts'
import type { Chat } from './chat.ts'
import { type Clip, clipShowing } from './clip.ts'

function clipsOf({ projectIds, moments = [] }: StoredRun, { areas, film, userId }: Chat): Clip[] {
  return projectIds.map((projectId, result) => {
    // A moment names its project by position, so result 1 belongs to the second id.
    const parts = moments.filter((each) => each.result === result)
    const aspect = aspectOf(areas.projects.find(userId, projectId))
    return { ...clipShowing(parts, film, aspect), projectId }
  })
}

/** What these show that were made in a chat, also where they are there no longer */
export function finishedClips(chat: Chat, projectIds: string[]): Clip[] {
  const runs = chat.areas.store.table<StoredRun>('runs').all()
  const own = runs.filter(({ userId }) => userId === chat.userId)
  const clips = own.flatMap((run) => clipsOf(run, chat))
  // Where several runs name a project, the last one counts.
  return projectIds.map((id) => clips.findLast(({ projectId }) => projectId === id)!)
}
