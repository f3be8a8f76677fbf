import type { RecordStore } from '../store/record-store.ts'
import type { Taken } from './clips.ts'
import type { StoredRun } from './stored-run.ts'

/** What the runs of a conversation have shown so far, whatever has become of it since. */
export const createDelivered =
  (store: RecordStore) =>
  (conversationId: string): Taken[] =>
    store
      .table<StoredRun>('runs')
      .all()
      .filter((run) => run.conversationId === conversationId && run.projectIds.length > 0)
      .flatMap(({ moments = [] }) => moments)

export type Delivered = ReturnType<typeof createDelivered>
