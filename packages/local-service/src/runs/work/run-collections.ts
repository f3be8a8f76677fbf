import { madeAfter, withBack } from '@kavrix/service-records'

import type { ConversationShelf } from '../../assistant/conversation/conversation-shelf.ts'
import { successorsAfter } from '../../assistant/wish/finished-clips/clips-there.ts'
import type { CollectionShelf, StoredCollection } from '../../collections/collection-shelf.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import type { ProjectShelf } from '../../projects/project-shelf.ts'
import type { StoredProject } from '../../projects/stored-project.ts'
import type { RecordStore } from '../../store/record-store.ts'
import { titleOf, unusedTitle } from '../asked/source-title.ts'
import type { StoredRun } from '../record/stored-run.ts'

type Chat = Pick<StoredRun, 'userId' | 'conversationId'>

/** The runs of a conversation fill one collection together, as long as they are over the same videos; of several, each has its own. */
export type RunCollections = {
  /** That of the runs before it or, unless its owner still has one, a new one named after this video. */
  openFor: (run: StoredRun, source: StoredMedia) => StoredCollection
  /** Where the clips of that run's chat lie that begin with a film, the latest of them */
  homeOf: (run: StoredRun, mediaId: string) => string | undefined
  /** Tells that a result lies there now: a collection that is not that of the run expects no more than it has. */
  noteResult: (run: StoredRun, collectionId: string) => void
  /** These clips belong together from now on, in this order; those that did before are kept as earlier ones. */
  arrange: (chat: Chat, clips: string[]) => void
  /** The clips that belong together once a run has made these, or has shown them again. */
  arrangeAfter: (run: StoredRun, projectIds: string[]) => string[] | undefined
  /** A run that has made nothing leaves no empty collection behind. */
  removeEmptyOf: (run: StoredRun) => void
  /** What is there stays as it was, however the run has ended. */
  closeFor: (run: StoredRun) => void
}

type Collaborators = {
  store: RecordStore
  collections: CollectionShelf
  conversations: ConversationShelf
  projects: ProjectShelf
}

export function createRunCollections(collaborators: Collaborators): RunCollections {
  const { store, collections, conversations, projects } = collaborators

  const runsOf = (conversationId: string): StoredRun[] =>
    store
      .table<StoredRun>('runs')
      .all()
      .filter((run) => run.conversationId === conversationId)

  const homeOf: RunCollections['homeOf'] = ({ userId, conversationId, brief }, mediaId) => {
    if (brief.goal === 'EDIT') return undefined
    const own = new Map(projects.allOf(userId).map((each) => [each.projectId, each.collectionId]))
    const there = new Set(collections.allOf(userId).map(({ collectionId }) => collectionId))
    return runsOf(conversationId)
      .flatMap(({ projectIds, moments = [] }) =>
        projectIds.flatMap((projectId, at) => {
          // A clip of several films lies beside those of its first one.
          const first = moments.find(({ result }) => result === at)
          return (first?.mediaId === mediaId && own.get(projectId)) || []
        }),
      )
      .findLast((collectionId) => there.has(collectionId))
  }

  const sharedBy = (run: StoredRun): StoredCollection | undefined => {
    const { userId, conversationId, brief } = run
    const videos = new Set(brief.media)
    const own = new Map(collections.allOf(userId).map((each) => [each.collectionId, each]))
    // Films of which there are clips already need no other place.
    const homes = brief.media.map((mediaId) => homeOf(run, mediaId))
    if (homes.length > 0 && homes.every((home) => home !== undefined)) return own.get(homes[0]!)
    return runsOf(conversationId)
      .filter((run) => videos.symmetricDifference(new Set(run.brief.media)).size === 0)
      .flatMap(({ collectionId }) => own.get(collectionId ?? '') ?? [])
      .at(-1)
  }

  const add = (run: StoredRun, source: StoredMedia): StoredCollection => {
    const { userId, runId, conversationId, brief } = run
    const own = collections.allOf(userId)
    const used = own.map(({ title }) => title)
    const title = unusedTitle(titleOf(source, brief.request), used)
    const origin = { originConversationId: conversationId, originRunId: runId }
    const added = collections.add({ userId, title, ...origin })
    const { collectionIds } = conversations.get(conversationId)!
    const left = collectionIds.filter((id) => own.some(({ collectionId }) => collectionId === id))
    conversations.change(conversationId, { collectionIds: [...left, added.collectionId] })
    return added
  }

  const outcomeOf = (collection: StoredCollection, run: StoredRun): Partial<StoredCollection> => {
    const { brief, projectIds, status } = run
    if (projectIds.length > 0) {
      const missing = Math.max(0, brief.outputs - projectIds.length)
      const expectedOutputs = collections.resultsIn(collection).length + missing
      return { expectedOutputs, status: missing > 0 ? 'PARTIAL' : 'COMPLETE' }
    }
    if (collection.status !== 'PROCESSING') return {}
    return { status: status === 'FAILED' ? 'FAILED' : 'CANCELLED' }
  }

  /** Whichever film they show: a whole video is one of no set. */
  const clipsOf = ({ userId, conversationId }: Chat): StoredProject[] => {
    const runs = new Set(
      runsOf(conversationId).flatMap(({ runId, brief }) => (brief.goal === 'EDIT' ? [] : runId)),
    )
    return projects.allOf(userId).filter(({ originRunId }) => runs.has(originRunId ?? ''))
  }

  const setOf = (chat: Chat): string[] =>
    clipsOf(chat)
      .filter(({ isEarlier, type }) => !isEarlier && type === 'CLIP')
      .toSorted((one, other) => (one.place ?? Infinity) - (other.place ?? Infinity))
      .map(({ projectId }) => projectId)

  const arrange: RunCollections['arrange'] = (chat, clips) => {
    const set = setOf(chat)
    for (const { projectId, place } of clipsOf(chat)) {
      const at = clips.indexOf(projectId)
      if (at >= 0) {
        if (at !== place || !set.includes(projectId))
          projects.change(projectId, { place: at, isEarlier: false })
      } else if (set.includes(projectId)) projects.change(projectId, { isEarlier: true })
    }
  }

  return {
    homeOf,
    noteResult: (run, collectionId) => {
      const own = collections.allOf(run.userId)
      const collection = own.find((each) => each.collectionId === collectionId)
      // Its owner may delete it while others are filled.
      if (!collection) return
      const isOfRun = collectionId === run.collectionId
      const expectedOutputs = collections.resultsIn(collection).length
      collections.change(collectionId, isOfRun ? {} : { expectedOutputs })
    },
    openFor: (run, source) => {
      const collection = sharedBy(run) ?? add(run, source)
      // Results that are there stay at hand while others are made.
      const isFilled = collections.resultsIn(collection).length > 0
      return collections.change(collection.collectionId, {
        activeRunId: run.runId,
        ...(!isFilled && { status: 'PROCESSING', expectedOutputs: run.brief.outputs }),
      })
    },
    arrange,
    arrangeAfter: (run, projectIds) => {
      const { brief } = run
      if (brief.goal === 'EDIT') return undefined
      const set = setOf(run)
      const known = brief.clips?.map(({ projectId }) => projectId) ?? []
      // One that went may also come back beside what is made of it.
      const back = clipsOf(run).flatMap(({ projectId }) =>
        brief.clips?.some((clip) => clip.projectId === projectId && (clip.isBack ?? clip.isBeside))
          ? projectId
          : [],
      )
      const made = madeAfter(brief.clips, projectIds, brief.outputs).filter((id) =>
        [projectIds, set, back].some((ids) => ids.includes(id)),
      )
      const successors = successorsAfter(brief, projectIds)
      // It may be of one clip only, and others may have come back since it was shown: they keep their places.
      const clips = set
        .filter((id) => !known.includes(id) && !made.includes(id))
        .reduce((all, id) => withBack([set, all], successors, id, true), made)
      arrange(run, clips)
      return clips
    },
    removeEmptyOf: ({ userId, conversationId, collectionId }) => {
      const collection = collections.find(userId, collectionId!)
      if (collections.resultsIn(collection).length > 0) return
      const { collectionIds } = conversations.get(conversationId)!
      conversations.change(conversationId, {
        collectionIds: collectionIds.filter((id) => id !== collectionId),
      })
      const ended = { status: 'CANCELLED', activeRunId: null } as const
      collections.remove(collections.change(collection.collectionId, ended))
    },
    closeFor: (run) => {
      const { userId, runId, collectionId } = run
      const collection = collections
        .allOf(userId)
        .find((entry) => entry.collectionId === collectionId)
      if (collection?.activeRunId !== runId) return
      const outcome = outcomeOf(collection, run)
      collections.change(collection.collectionId, { activeRunId: null, ...outcome })
    },
  }
}
