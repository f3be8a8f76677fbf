import type { RecordStore } from '../../store/record-store.ts'
import type { StoredRun } from '../record/stored-run.ts'

/** Whether a clip that is made anew may show a picture: one that lies in another clip of its chat belongs to that. */
export const createEarlierPictures =
  (store: RecordStore) =>
  (projectId: string, mediaId: string): boolean => {
    const runs = store.table<StoredRun>('runs').all()
    const { conversationId } = runs.find((run) => run.projectIds.includes(projectId)) ?? {}
    const showing = runs
      .filter((run) => run.conversationId === conversationId)
      .flatMap(({ projectIds, resources = [] }) =>
        resources
          .filter((use) => use.mediaId === mediaId && use.used)
          .map(({ piece = NaN }) => projectIds[piece]),
      )
    return showing.length === 0 || showing.includes(projectId)
  }

export type EarlierPictures = ReturnType<typeof createEarlierPictures>
