import { randomUUID } from 'node:crypto'

import type { ConversationShelf, StoredConversation } from '../assistant/conversation-shelf.ts'
import type { UserEvents } from '../events/user-events.ts'
import type { Jobs } from '../jobs.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import { Refusal } from '../server/answer.ts'
import type { RecordStore } from '../store/record-store.ts'
import { type Brief, familyOf } from './brief.ts'
import { emptyProgress, finishedProgress } from './run-progress.ts'
import type { RunWork } from './run-work.ts'
import { isFinished, type RunMishap, type StoredRun } from './stored-run.ts'

export type AgentRuns = {
  find: (userId: string, runId: string) => StoredRun
  start: (conversation: StoredConversation, brief: Brief) => StoredRun
  /** The record of a run that delivered these results in the past. */
  addFinished: (
    run: Pick<StoredRun, 'userId' | 'conversationId' | 'collectionId' | 'brief'>,
    results: { projectId: string; title: string }[],
    at: string,
  ) => StoredRun
  /** A new run in the place of a refused one. */
  replace: (refused: StoredRun, changes: { media?: string[]; checks?: string[] }) => StoredRun
  cancel: (run: StoredRun) => StoredRun
  spoilNext: (mishap: RunMishap) => void
  answerOf: (run: StoredRun) => object
}

type Collaborators = {
  store: RecordStore
  events: UserEvents
  conversations: ConversationShelf
  media: MediaShelf
  jobs: Jobs
  work: RunWork
}

const LENGTH_CHECK = 'source_length'
const MIN_SOURCE_MS = 3_000

const REFUSALS = {
  tooShort: {
    reason: LENGTH_CHECK,
    reasons: ['The source is too short to cut anything from it'],
    overridableChecks: [LENGTH_CHECK],
  },
  handEdited: {
    reason: 'base_project',
    reasons: ['The base project references no file an agent run generated'],
    overridableChecks: [],
  },
}

const INSPIRATIONS: Record<string, string> = {
  minimal: 'clean',
  bold: 'punch',
  info: 'boxed',
  elegant: 'cinema',
  fun: 'comic',
  aesthetic: 'soft',
}

export function createAgentRuns(collaborators: Collaborators, now: () => number): AgentRuns {
  const { store, events, conversations, media, jobs, work } = collaborators
  const runs = store.table<StoredRun>('runs')
  const time = (): string => new Date(now()).toISOString()

  const mishaps: RunMishap[] = []

  const answerOf = (run: StoredRun) => {
    const {
      userId: _owner,
      conversationId,
      overriddenChecks: _checks,
      mishap: _mishap,
      family = familyOf(run.brief),
      ...shared
    } = run
    return {
      ...shared,
      kind: run.brief.baseProject ? 'ITERATE' : 'CREATE',
      origin: { kind: 'CONVERSATION', id: conversationId },
      editStyle:
        family && isFinished(run) ? { family, inspiration: INSPIRATIONS[family] ?? null } : null,
      resources: run.resources ?? [],
      version: Date.parse(run.updatedAt),
    }
  }

  events.describe('run.updated', (runId) => {
    const run = runs.get(runId)
    if (!run) return undefined
    // The event's own number is its version.
    const { version: _version, ...body } = answerOf(run)
    return body
  })

  const change = (runId: string, changes: Partial<StoredRun>): StoredRun => {
    const run = runs.change(runId, { updatedAt: time(), ...changes })
    events.publish(run.userId, 'run.updated', runId)
    return run
  }

  const begin = ({ runId }: StoredRun): void =>
    jobs.run('A run', () =>
      work.perform({ current: () => runs.get(runId), change: (changes) => change(runId, changes) }),
    )

  const add = (run: Pick<StoredRun, 'userId' | 'conversationId' | 'brief'>, checks: string[]) => {
    const sources = run.brief.media.map((mediaId) => media.find(run.userId, mediaId))
    const isIteration = Boolean(run.brief.baseProject)
    if (sources.length === 0 && !isIteration)
      throw new Refusal(400, 'AgentRunMediaNotFoundException')
    if (sources.some(({ contentKind }) => contentKind !== 'VIDEO')) {
      throw new Refusal(400, 'AgentRunMediaNotUsableException')
    }
    const isTooShort = sources.every(({ durationMs }) => (durationMs ?? Infinity) < MIN_SOURCE_MS)
    const mishap = mishaps.shift()
    const lengthRefusal =
      isTooShort && !isIteration && !checks.includes(LENGTH_CHECK) ? REFUSALS.tooShort : undefined
    const refusal = mishap?.outcome === 'hand-edited' ? REFUSALS.handEdited : lengthRefusal
    const isRefused = refusal !== undefined
    const runId = randomUUID()
    const priorId = run.brief.refs?.priorProject?.projectId ?? ''
    const prior = runs
      .all()
      .find(({ userId, projectIds }) => userId === run.userId && projectIds.includes(priorId))
    const added = runs.put(runId, {
      ...run,
      family: (prior && (prior.family ?? familyOf(prior.brief))) ?? familyOf(run.brief),
      runId,
      status: isRefused ? 'REFUSED' : 'QUEUED',
      ...(refusal ?? { reason: null, reasons: [], overridableChecks: [] }),
      mishap,
      overriddenChecks: checks,
      overriddenBy: null,
      collectionId: null,
      projectIds: [],
      progress: emptyProgress(run.brief),
      waitingFor: null,
      createdAt: time(),
      startedAt: null,
      finishedAt: isRefused ? time() : null,
      updatedAt: time(),
    })
    if (!isRefused) {
      conversations.change(run.conversationId, { activeRunId: runId })
      begin(added)
    }
    return added
  }

  // Runs that the last stop of the service interrupted start over.
  for (const run of runs.all()) if (!isFinished(run)) begin(run)

  return {
    answerOf,
    spoilNext: (mishap) => void mishaps.push(mishap),
    find: (userId, runId) => {
      const run = runs.get(runId)
      if (run?.userId === userId) return run
      throw new Refusal(404, 'AgentRunNotFoundException')
    },
    start: ({ userId, conversationId }, brief) => add({ userId, conversationId, brief }, []),
    addFinished: (run, results, at) => {
      const runId = randomUUID()
      const titles = results.map(({ title }) => title)
      return runs.put(runId, {
        ...run,
        runId,
        status: 'SUCCEEDED',
        reason: null,
        reasons: [],
        overridableChecks: [],
        overriddenChecks: [],
        overriddenBy: null,
        projectIds: results.map(({ projectId }) => projectId),
        progress: finishedProgress(run.brief, titles, at),
        waitingFor: null,
        createdAt: at,
        startedAt: at,
        finishedAt: at,
        updatedAt: at,
      })
    },
    replace: (refused, { media: mediaIds, checks = [] }) => {
      const { userId, conversationId, brief, overriddenBy, status } = refused
      if (overriddenBy) return runs.get(overriddenBy)!
      if (status !== 'REFUSED') throw new Refusal(409, 'AgentRunAlreadyFinishedException')
      if (conversations.get(conversationId)?.activeRunId) throw new Refusal(409, 'ConversationBusy')
      const next = add(
        { userId, conversationId, brief: { ...brief, media: mediaIds ?? brief.media } },
        checks,
      )
      change(refused.runId, { overriddenBy: next.runId, overridableChecks: [] })
      const parts = [{ type: 'run' as const, runId: next.runId }]
      conversations.say(conversationId, { role: 'ASSISTANT', parts })
      return next
    },
    cancel: (run) => {
      if (isFinished(run)) throw new Refusal(409, 'AgentRunAlreadyFinishedException')
      const cancelled = { status: 'CANCELLED', finishedAt: time(), waitingFor: null } as const
      work.close(change(run.runId, cancelled))
      return runs.get(run.runId)!
    },
  }
}
