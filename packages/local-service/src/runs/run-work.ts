import { setTimeout as sleep } from 'node:timers/promises'

import type { ConversationShelf } from '../assistant/conversation-shelf.ts'
import { REPLIES } from '../assistant/replies.ts'
import type { CollectionShelf } from '../collections/collection-shelf.ts'
import type { Credits } from '../credits/credits.ts'
import type { Jobs } from '../jobs.ts'
import type { StoredMedia } from '../media/media-record.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import type { Transcripts } from '../media/transcripts.ts'
import { analysisFor } from '../projects/analyses.ts'
import { DISPLAY_SIZES } from '../projects/clip-document.ts'
import type { ClipMaker } from '../projects/clip-maker.ts'
import type { ProjectShelf, StoredProject } from '../projects/project-shelf.ts'
import type { StoredRun } from './stored-run.ts'
import { levelOf } from './brief.ts'
import type { Estimator } from './estimates.ts'
import type { Finishing } from './finishing.ts'
import { momentsFor, type SourcedMoment, titleOf } from './moments.ts'
import { changeOutput, emptyProgress, enterStage, type RunStage } from './run-progress.ts'
import { waitingReasonOf } from './waiting-media.ts'

/** One run as its work sees it: the newest state, and the way to change it. */
export type RunHandle = {
  current: () => StoredRun | undefined
  change: (changes: Partial<StoredRun>) => StoredRun
}

export type RunWork = {
  perform: (run: RunHandle) => Promise<void>
  /** Leaves nothing marked as being worked on by a run that has ended. */
  close: (run: StoredRun) => void
  /** The next run that edits fails the last of its outputs. */
  failNextOutput: () => void
}

type Collaborators = {
  media: MediaShelf
  projects: ProjectShelf
  collections: CollectionShelf
  conversations: ConversationShelf
  clips: ClipMaker
  transcripts: Transcripts
  credits: Credits
  estimator: Estimator
  finishing: Finishing
  jobs: Jobs
}

type Output = { moment: SourcedMoment; index: number; project: StoredProject; isToFail: boolean }

/** Thrown between two steps when the run was cancelled meanwhile. */
class RunCancelled extends Error {}

const SECONDS_PER_OUTPUT = 6

export function createRunWork(collaborators: Collaborators, now: () => number): RunWork {
  const { media, projects, collections, conversations, clips, credits, estimator, jobs } =
    collaborators
  const time = (): string => new Date(now()).toISOString()
  let plannedFailures = 0

  const running = (handle: RunHandle): StoredRun => {
    const run = handle.current()
    if (!run || run.status === 'CANCELLED') throw new RunCancelled()
    return run
  }

  const enter = async (handle: RunHandle, stage: RunStage, seconds: number): Promise<void> => {
    handle.change({ progress: enterStage(running(handle).progress, stage, time()) })
    await jobs.pause(seconds)
  }

  const waitForMedia = async (handle: RunHandle): Promise<StoredMedia[]> => {
    const sources = () => {
      const { userId, brief } = running(handle)
      return brief.media.map((mediaId) => media.find(userId, mediaId))
    }
    for (;;) {
      const waitingFor = waitingReasonOf(sources())
      if (!waitingFor) return sources()
      if (running(handle).waitingFor !== waitingFor) {
        handle.change({ status: 'WAITING_MEDIA', waitingFor })
        // The collection is the person's only way back to the chat, should the upload break off.
        const { brief } = running(handle)
        if (!brief.baseProject)
          openCollection(handle, titleOf(sources()[0]!, brief.request), brief.outputs)
      }
      await media.nextChange(jobs.signal)
    }
  }

  const openCollection = (handle: RunHandle, title: string, expectedOutputs: number): string => {
    const { userId, runId, conversationId, collectionId } = running(handle)
    const state = { status: 'PROCESSING', expectedOutputs, activeRunId: runId } as const
    // A run that starts over goes on in the collection that it had.
    if (collectionId) return collections.change(collectionId, state).collectionId
    const origin = { originConversationId: conversationId, originRunId: runId }
    const added = collections.add({ userId, title, ...state, ...origin })
    handle.change({ collectionId: added.collectionId })
    collections.change(added.collectionId, {})
    const { collectionIds } = conversations.get(conversationId)!
    conversations.change(conversationId, { collectionIds: [...collectionIds, added.collectionId] })
    return added.collectionId
  }

  /** Every result is there, as being worked on, from the start of the editing. */
  const openOutputs = (
    run: StoredRun,
    collectionId: string,
    moments: SourcedMoment[],
  ): Output[] => {
    const { userId, runId, brief } = run
    const failing = plannedFailures > 0 ? moments.length - 1 : -1
    plannedFailures = Math.max(0, plannedFailures - 1)
    const type = brief.goal === 'EDIT' ? 'VIDEO_EDIT' : 'CLIP'
    // A result without a size would be listed as horizontal until it is made.
    const size = DISPLAY_SIZES[brief.format.aspect]
    const outputs = moments.map((moment, index) => {
      const origin = { collectionId, originRunId: runId, originOutput: index + 1 }
      const project = projects.add({ userId, title: moment.title, type, ...size, ...origin })
      return { moment, index, project, isToFail: index === failing }
    })
    collections.change(collectionId, {})
    return outputs
  }

  const isKept = ({ userId, projectId }: StoredProject): boolean =>
    projects.allOf(userId).some((project) => project.projectId === projectId)

  /** Whether the result came about: its owner may delete it while it is being made. */
  const make = async (run: StoredRun, output: Output): Promise<boolean> => {
    const { moment, project, isToFail } = output
    const { projectId } = project
    try {
      if (isToFail) projects.change(projectId, { status: 'FAILED' })
      else {
        projects.change(projectId, { score: moment.score, analysis: analysisFor(moment.score) })
        const { source, sequels, ...cut } = moment
        await clips.fill(
          project,
          source,
          { ...cut, aspect: run.brief.format.aspect, style: run.family },
          sequels,
        )
      }
      return !isToFail
    } catch (error) {
      if (isKept(project)) throw error
      await projects.remove(project)
      return false
    }
  }

  const edit = async (handle: RunHandle, collectionId: string, output: Output): Promise<void> => {
    const { moment, index, project } = output
    const begun = { status: 'EDITING', title: moment.title, startedAt: time() } as const
    handle.change({ progress: changeOutput(running(handle).progress, index, begun, time()) })
    await jobs.pause(SECONDS_PER_OUTPUT)
    const isMade = await make(running(handle), output)
    const { projectIds, progress } = running(handle)
    const ended = { status: isMade ? 'DONE' : 'FAILED', endedAt: time() } as const
    handle.change({
      projectIds: isMade ? [...projectIds, project.projectId] : projectIds,
      progress: changeOutput(progress, index, ended, time()),
    })
    collections.change(collectionId, {})
  }

  /** What an interrupted start of the same run left behind. */
  const removeResultsOf = async (userId: string, runId: string): Promise<void> => {
    const results = projects.allOf(userId).filter(({ originRunId }) => originRunId === runId)
    for (const project of results) await projects.remove(project)
  }

  const waitForPreparation = async (handle: RunHandle): Promise<void> => {
    const { mishap } = running(handle)
    if (mishap?.outcome !== 'preparation') return
    handle.change({ status: 'QUEUED', waitingFor: 'PREPARATION' })
    await sleep(mishap.seconds * 1_000, undefined, { signal: jobs.signal })
  }

  const fail = (handle: RunHandle): StoredRun =>
    handle.change({ status: 'FAILED', reason: 'INTERNAL', finishedAt: time() })

  const iterate = async (handle: RunHandle, projectId: string, charged: number): Promise<void> => {
    await enter(handle, 'EDIT', SECONDS_PER_OUTPUT)
    const { userId, brief } = running(handle)
    const project = projects.find(userId, projectId)
    await collaborators.finishing.retitle(project, brief.request)
    handle.change({ projectIds: [projectId] })
    deliver(handle, project.collectionId, charged)
  }

  const produce = async (handle: RunHandle): Promise<void> => {
    const sources = await waitForMedia(handle)
    await waitForPreparation(handle)
    const { userId, runId, brief } = running(handle)
    await removeResultsOf(userId, runId)
    const { creditsExpected } = estimator.estimate(userId, brief)[levelOf(brief)]
    credits.hold(userId, runId, creditsExpected)
    handle.change({
      status: 'RUNNING',
      waitingFor: null,
      startedAt: time(),
      projectIds: [],
      progress: emptyProgress(brief),
    })
    if (running(handle).mishap?.outcome === 'fail') return void fail(handle)
    if (brief.baseProject) return iterate(handle, brief.baseProject.projectId, creditsExpected)
    return create(handle, sources, creditsExpected)
  }

  const create = async (
    handle: RunHandle,
    sources: StoredMedia[],
    charged: number,
  ): Promise<void> => {
    const { brief } = running(handle)
    const [source] = sources
    const title = titleOf(source!, brief.request)
    const collectionId = openCollection(handle, title, brief.outputs)
    await enter(handle, 'PREPARE', 3)
    for (const each of sources) await collaborators.transcripts.complete(each)
    await enter(handle, 'FIND', 4)
    const moments = momentsFor(brief, sources)
    const outputs = moments.map((moment, index) => ({
      index,
      status: 'PENDING' as const,
      title: moment.title,
      detail: null,
      startedAt: null,
      endedAt: null,
    }))
    const secondsLeft = outputs.length * SECONDS_PER_OUTPUT
    const expectedEndAt = new Date(now() + secondsLeft * 1_000).toISOString()
    const { progress } = running(handle)
    handle.change({ progress: { ...progress, found: moments.length, outputs, expectedEndAt } })
    await enter(handle, 'EDIT', 0)
    for (const output of openOutputs(running(handle), collectionId, moments)) {
      await edit(handle, collectionId, output)
    }
    if (running(handle).projectIds.length === 0) return void fail(handle)
    handle.change({ resources: await collaborators.finishing.dress(running(handle)) })
    await enter(handle, 'DELIVER', 2)
    deliver(handle, collectionId, charged)
  }

  const deliver = (handle: RunHandle, collectionId: string | null, charged: number): void => {
    const { userId, runId, brief, projectIds, progress, conversationId } = running(handle)
    const isShort = projectIds.length < brief.outputs
    const hasFailures = progress.outputs.some(({ status }) => status === 'FAILED')
    handle.change({
      status: 'SUCCEEDED',
      finishedAt: time(),
      // The page takes this reason for a video without enough good moments.
      reasons:
        isShort && !hasFailures
          ? [`${brief.outputs} outputs asked, ${projectIds.length} delivered`]
          : [],
      progress: { ...progress, expectedEndAt: null },
    })
    if (collectionId)
      collections.change(
        collectionId,
        brief.baseProject ? {} : { status: isShort ? 'PARTIAL' : 'COMPLETE' },
      )
    credits.charge(userId, runId, { credits: charged, operationId: runId, collectionId })
    conversations.say(conversationId, {
      role: 'ASSISTANT',
      parts: [
        {
          type: 'text',
          text: brief.baseProject
            ? REPLIES.changed
            : REPLIES[hasFailures ? 'partlyDelivered' : 'delivered'],
        },
        { type: 'projects', projectIds, collectionId },
      ],
    })
  }

  const close = (run: StoredRun): void => {
    const { userId, runId, conversationId, collectionId, projectIds, status } = run
    credits.release(runId)
    for (const project of projects.allOf(userId)) {
      if (project.originRunId !== runId || project.status !== 'PROCESSING') continue
      jobs.run('Removing an unfinished result', () => projects.remove(project))
    }
    if (conversations.get(conversationId)?.activeRunId === runId) {
      conversations.change(conversationId, { activeRunId: null })
    }
    const collection = collections
      .allOf(userId)
      .find((entry) => entry.collectionId === collectionId)
    if (collection?.activeRunId !== runId) return
    const unfinished = status === 'FAILED' ? 'FAILED' : 'CANCELLED'
    collections.change(collection.collectionId, {
      activeRunId: null,
      ...(status !== 'SUCCEEDED' && { status: projectIds.length > 0 ? 'PARTIAL' : unfinished }),
    })
  }

  return {
    close,
    failNextOutput: () => void plannedFailures++,
    perform: async (handle) => {
      try {
        await produce(handle)
        close(running(handle))
      } catch (error) {
        const isEnded = error instanceof RunCancelled || !handle.current()
        // A stopped service takes the run up again at its next start.
        if (jobs.signal.aborted || isEnded) return
        close(fail(handle))
        throw error
      }
    },
  }
}
