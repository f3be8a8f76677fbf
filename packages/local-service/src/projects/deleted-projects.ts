import type { ObjectStore } from '../storage/object-store.ts'
import type { RecordStore, Table } from '../store/record-store.ts'
import type { StoredProject } from './stored-project.ts'

/**
 * They keep their documents until the next start: a post that was confirmed before may still be
 * sending the files that its render needs.
 */
export const deletedProjectsIn = (store: RecordStore): Table<StoredProject> =>
  store.table('deletedProjects')

export async function removeDeletedProjects(
  store: RecordStore,
  objects: ObjectStore,
): Promise<void> {
  const deleted = deletedProjectsIn(store)
  const gone = deleted.all()
  await Promise.all(gone.map(({ projectId }) => objects.removeFolder(projectId)))
  for (const { projectId } of gone) deleted.remove(projectId)
}
