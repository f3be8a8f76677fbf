import type { StoredProject } from '../../projects/stored-project.ts'
import { askedOf } from '../../requests/index.ts'
import type { RecordStore } from '../../store/record-store.ts'
import type { StoredRun } from './stored-run.ts'
import type { Taken } from './taken.ts'

export const runsWithResultsIn = (store: RecordStore, conversationId: string): StoredRun[] => {
  const runs = store.table<StoredRun>('runs').all()
  return asLeft(
    store,
    runs.filter((run) => run.conversationId === conversationId && run.projectIds.length > 0),
  )
}

/** The results of runs as their owner has left them: who has cut one by hand has chosen what is said in it. */
function asLeft(store: RecordStore, runs: StoredRun[]): StoredRun[] {
  const cut = new Map(
    store
      .table<StoredProject>('projects')
      .all()
      .flatMap(({ projectId, ownParts }) => (ownParts ? [[projectId, ownParts]] : [])),
  )
  return runs.map((run) => ({
    ...run,
    moments: [...Map.groupBy(run.moments ?? [], ({ result }) => result)].flatMap(
      ([result = NaN, parts]): Taken[] => {
        const { topics, mediaId } = parts[0]!
        const own = cut.get(run.projectIds[result]!) ?? []
        return own[0]?.mediaId === mediaId
          ? own.map((part) => ({ ...part, result, topics, isExact: true as const }))
          : parts
      },
    ),
  }))
}

/** What the runs of a conversation have shown so far, whatever has become of it since. */
export const createDelivered =
  (store: RecordStore) =>
  (conversationId: string): Taken[] =>
    runsWithResultsIn(store, conversationId).flatMap(({ moments = [], projectIds, brief }) => {
      const { isSummary } = askedOf(brief.request)
      return moments.map((moment) => {
        const projectId = projectIds[moment.result ?? NaN]
        return { ...moment, projectId, ...(isSummary && { isOfSummary: true }) }
      })
    })

export type Delivered = ReturnType<typeof createDelivered>
