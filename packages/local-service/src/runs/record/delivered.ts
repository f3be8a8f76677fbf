import type { StoredProject } from '../../projects/stored-project.ts'
import { askedOf } from '../../requests/index.ts'
import type { RecordStore } from '../../store/record-store.ts'
import { partsAsCut } from './own-parts.ts'
import type { StoredRun } from './stored-run.ts'
import type { Taken } from './taken.ts'

export const runsWithResultsIn = (store: RecordStore, conversationId: string): StoredRun[] => {
  const runs = store.table<StoredRun>('runs').all()
  return asLeft(
    store,
    runs.filter((run) => run.conversationId === conversationId && run.projectIds.length > 0),
  )
}

/** The results of runs as their owner has left them */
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
        const own = cut.get(run.projectIds[result]!)
        return own ? partsAsCut(parts, own) : parts
      },
    ),
  }))
}

/** What the runs of a conversation have shown so far, whatever has become of it since. */
export const createDelivered =
  (store: RecordStore) =>
  (conversationId: string): Taken[] => {
    const runs = runsWithResultsIn(store, conversationId)
    return runs.flatMap(({ moments = [], projectIds, brief }, at) => {
      const { isSummary } = askedOf(brief.request)
      const joined = moments.flatMap(({ result, isJoint }) => (isJoint ? result : []))
      // A run may deliver what is there already: it is still one result, as it was ordered last.
      const again = new Set(runs.slice(at + 1).flatMap((run) => run.projectIds))
      return moments.flatMap((moment) => {
        const projectId = projectIds[moment.result ?? NaN]
        if (projectId && again.has(projectId)) return []
        const isOfSummary = isSummary || joined.includes(moment.result)
        return { ...moment, projectId, ...(isOfSummary && { isOfSummary }) }
      })
    })
  }

export type Delivered = ReturnType<typeof createDelivered>
