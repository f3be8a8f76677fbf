import type { ConversationShelf } from '../../assistant/conversation/conversation-shelf.ts'
import type { CollectionShelf } from '../../collections/collection-shelf.ts'
import type { Credits } from '../../credits/credits.ts'
import type { SeenVideos } from '../../faces/seen-videos.ts'
import type { Jobs } from '../../jobs.ts'
import type { Nearness } from '../../meaning/likely-passages.ts'
import type { MediaShelf } from '../../media/media-shelf.ts'
import type { Transcripts } from '../../media/transcripts.ts'
import type { ClipMaker } from '../../projects/clip-maker.ts'
import type { ProjectShelf } from '../../projects/project-shelf.ts'
import type { Log } from '../../server/web-server.ts'
import { levelOf } from '../brief.ts'
import type { ClipVersions } from '../dressing/clip-versions.ts'
import type { EarlierPictures } from '../dressing/earlier-pictures.ts'
import type { Finishing } from '../dressing/finishing.ts'
import type { Foresight } from '../foresight/foresight.ts'
import type { Estimator } from '../price/estimates.ts'
import type { KnownResults } from '../price/known-results.ts'
import type { Pace } from '../price/pace.ts'
import { emptyProgress } from '../record/run-progress.ts'
import type { StoredRun } from '../record/stored-run.ts'
import { lossAmong } from './lost-sources.ts'
import { createRunChanging } from './run-changing.ts'
import type { RunCollections } from './run-collections.ts'
import { createRunEnding } from './run-ending.ts'
import { fail, RunCancelled, type RunHandle, running } from './run-handle.ts'
import { createRunMaking } from './run-making.ts'
import { createRunOpening } from './run-opening.ts'
import { createRunResults } from './run-results.ts'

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
  runCollections: RunCollections
  clips: ClipMaker
  transcripts: Transcripts
  seenVideos: SeenVideos
  credits: Credits
  estimator: Estimator
  knownResultsFor: KnownResults
  finishing: Finishing
  versions: ClipVersions
  mayShow: EarlierPictures
  foresee: Foresight
  meanings: Pick<Nearness, 'readAhead'>
  pace: Pace
  jobs: Jobs
  log: Log
}

export function createRunWork(collaborators: Collaborators, now: () => number): RunWork {
  const { media, estimator, credits, jobs } = collaborators
  const opening = createRunOpening(collaborators)
  const results = createRunResults(collaborators, now)
  const ending = createRunEnding(collaborators, now)
  const make = createRunMaking({ ...collaborators, opening, results, ending }, now)
  const change = createRunChanging({ ...collaborators, ending }, now)
  const time = (): string => new Date(now()).toISOString()

  const produce = async (handle: RunHandle): Promise<void> => {
    const sources = await opening.waitForSources(handle)
    const run = running(handle)
    const { userId, runId, brief, mishap } = run
    results.removeOf(run)
    const { creditsExpected } = estimator.estimate(userId, brief)[levelOf(brief)]
    credits.hold(userId, runId, creditsExpected)
    handle.change({
      status: 'RUNNING',
      waitingFor: null,
      startedAt: time(),
      projectIds: [],
      moments: [],
      makings: [],
      repeats: 0,
      progress: emptyProgress(brief),
    })
    if (mishap?.outcome === 'fail') return void fail(handle, time())
    if (brief.baseProject) return change(handle, brief.baseProject.projectId)
    if (brief.outputs === 0) return ending.arrange(handle)
    return make(handle, sources, creditsExpected)
  }

  const perform = async (handle: RunHandle): Promise<void> => {
    try {
      await produce(handle)
      ending.close(running(handle))
    } catch (error) {
      const isEnded = error instanceof RunCancelled || handle.signal.aborted || !handle.current()
      // A stopped service takes the run up again at its next start.
      if (jobs.signal.aborted || isEnded) return
      const loss = lossAmong(running(handle), media)
      if (loss) return ending.close(ending.refuse(handle, loss))
      ending.close(fail(handle, time()))
      throw error
    }
  }

  return { perform, close: ending.close, failNextOutput: results.failNext }
}
