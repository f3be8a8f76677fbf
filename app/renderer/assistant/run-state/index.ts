export {
  isRunActive,
  isRunFinished,
  isStartingRunId,
  isStartOverMessageId,
  RUN_STATUSES,
  startOverMessageId,
} from './run-identity.ts'
export {
  type BriefRunStates,
  briefRunStatesOf,
  runIdOf,
  type StartOverState,
  startOverStateOf,
} from './thread-runs.ts'
export { useRunQuery } from './use-run-query.ts'
export { useSingleRequest } from './use-single-request.ts'
export { useStartRun } from './use-start-run.ts'
