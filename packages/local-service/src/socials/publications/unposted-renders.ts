import type { StoredProject } from '../../projects/stored-project.ts'
import type { StoredRender } from '../../renders/stored-render.ts'
import type { ObjectStore } from '../../storage/object-store.ts'
import type { RecordStore } from '../../store/record-store.ts'
import type { StoredPublication } from './publication-shelf.ts'

/**
 * Removes the renders of deleted projects, except those that a post shows or will send. It is for
 * the start: while the application runs, somebody may be posting a clip that was just deleted.
 */
export async function removeUnpostedRenders(
  store: RecordStore,
  objects: ObjectStore,
): Promise<void> {
  const renders = store.table<StoredRender>('renders')
  const projects = store.table<StoredProject>('projects')
  const posts = store.table<StoredPublication>('publications').all()
  const posted = new Set(posts.map(({ status, video }) => status !== 'CANCELLED' && video))
  const unused = renders.all().filter(({ projectId, revision, video }) => {
    const isReplaced = revision !== projects.get(projectId)?.headRevision
    return isReplaced && !(video && posted.has(video))
  })
  for (const { id } of unused) renders.remove(id)
  await Promise.all(unused.map(({ id }) => objects.removeFolder(id)))
}
