/*
 * Builds the client calls for agent runs: reading one, estimating a brief, overriding refused
 * checks, replacing media and cancelling. Calls that answer a run pass through one function that
 * parses its progress and waiting state, while the estimate hands back the answer's data. The
 * finished set is wrapped together, so one list of error codes and one error class serve every
 * operation here.
 */
import type { AgentRun } from '@kavrix/service-records'
import type { AgentBrief, LevelEstimates } from '@kavrix/service-records'
import { agentRunProgressSchema, waitingForSchema } from '@kavrix/service-records'

import { dataOf } from '../answer.ts'
import type { ApiError } from '../api-error.ts'
import type { ApiTransport } from '../api-transport.ts'
import type { HttpAnswer } from '../http-client.ts'
import { path } from './path.ts'
import { AreaRefusal, refusalMapper, withFailures } from './refusals.ts'

const AGENT_RUN_ERROR_CODES = [
  'AgentRunNotFoundException',
  'AgentRunAlreadyFinishedException',
  'InvalidAgentBriefException',
  'AgentRunMediaNotFoundException',
  'AgentRunMediaNotUsableException',
  'AgentRunBaseProjectNotFoundException',
  'AgentRunnerUnavailableException',
]

class AgentRunError extends AreaRefusal {
  override readonly name = 'AgentRunError'

  constructor(error: ApiError) {
    super('Agent runs', error)
  }
}

export function createAgentRunsContext({ http }: Pick<ApiTransport, 'http'>) {
  const operations = {
    get: (runId: string) => http.get<AgentRun>(path`agentruns/${runId}`).then(runOf),

    /** What each level of the brief would take; null for a level it does not offer. */
    estimate: (brief: AgentBrief, signal?: AbortSignal) =>
      http.post<LevelEstimates>('agentruns/estimate', { brief }, { signal }).then(dataOf),

    /** Answers the new run that replaces the refused one. */
    override: (runId: string, checks: string[]) =>
      http.post<AgentRun>(path`agentruns/${runId}/override`, { checks }).then(runOf),

    replaceMedia: (runId: string, mediaIds: string[]) =>
      http.post<AgentRun>(path`agentruns/${runId}/replace-media`, { mediaIds }).then(runOf),

    cancel: (runId: string) => http.post<AgentRun>(path`agentruns/${runId}/cancel`).then(runOf),
  }
  return withFailures(
    operations,
    refusalMapper(AGENT_RUN_ERROR_CODES, (error) => new AgentRunError(error)),
  )
}

/**
 * The type argument on the http call checks nothing at run time, so the two nested parts are
 * parsed here and replace the raw values, which is why they follow the spread. The other fields
 * are copied as they came. A parse that throws rejects the promise of the call.
 */
function runOf({ data }: HttpAnswer<AgentRun>): AgentRun {
  return {
    ...data,
    progress: agentRunProgressSchema.parse(data.progress),
    waitingFor: waitingForSchema.parse(data.waitingFor),
  }
}
