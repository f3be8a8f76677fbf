import type { AgentRun } from '../../foundation/api/index.ts'

const ACTIVE_RUN_STATUSES: readonly string[] = ['WAITING_MEDIA', 'QUEUED', 'RUNNING']
const FINISHED_RUN_STATUSES: readonly string[] = ['SUCCEEDED', 'FAILED', 'CANCELLED']
export const RUN_STATUSES: readonly string[] = [
  ...ACTIVE_RUN_STATUSES,
  ...FINISHED_RUN_STATUSES,
  'REFUSED',
]

/** A refused run is neither active nor finished. */
export const isRunActive = (status: string | undefined): boolean =>
  ACTIVE_RUN_STATUSES.includes(status ?? '')
export const isRunFinished = (status: string | undefined): boolean =>
  FINISHED_RUN_STATUSES.includes(status ?? '')

export const isRunStatus = (status: string): status is AgentRun['status'] =>
  RUN_STATUSES.includes(status)

const STARTING_RUN_PREFIX = 'starting:'
const START_OVER_PREFIX = 'start-over-'

/** Stands for a run until the service has answered its start, and is never sent there. */
export const startingRunIdOf = (briefMessageId: string): string =>
  STARTING_RUN_PREFIX + briefMessageId
export const isStartingRunId = (runId: string): boolean => runId.startsWith(STARTING_RUN_PREFIX)

export const startOverMessageId = (runId: string): string => START_OVER_PREFIX + runId
export const isStartOverMessageId = (clientMessageId: string): boolean =>
  clientMessageId.startsWith(START_OVER_PREFIX)
