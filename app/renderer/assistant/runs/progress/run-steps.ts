import {
  type AgentRun,
  RUN_STAGES,
  type RunStage,
  type RunWaitingFor,
} from '../../../foundation/api/index.ts'

export type RunStep = {
  stage: RunStage
  label: 'prepare' | 'find_edit' | 'find_clips' | 'edit' | 'deliver'
  state: 'done' | 'current' | 'upcoming'
  count: { kind: 'moments' | 'clips' | 'videos'; done: number; count: number } | null
}

export function hasClipsGoal({ progress, brief }: AgentRun): boolean {
  return ['CLIPS', 'TEASER'].includes(progress?.goal ?? brief.goal)
}

function currentStageOf(
  { status, progress }: AgentRun,
  waitingFor: RunWaitingFor,
): RunStage | null {
  if (status === 'QUEUED' && waitingFor === 'PREPARATION') return 'PREPARE'
  return status === 'QUEUED' || status === 'RUNNING' ? (progress?.stage ?? 'PREPARE') : null
}

function stateOf(
  { progress }: AgentRun,
  stage: RunStage,
  current: RunStage | null,
): RunStep['state'] {
  if (!current) return 'upcoming'
  if (stage === current) return 'current'
  const hasEnded = progress?.stages.some((entry) => entry.stage === stage && entry.endedAt)
  return hasEnded || RUN_STAGES.indexOf(stage) < RUN_STAGES.indexOf(current) ? 'done' : 'upcoming'
}

function countOf(run: AgentRun, stage: RunStage): RunStep['count'] {
  const { outputs = [], found } = run.progress ?? {}
  if (stage === 'EDIT' && outputs.length > 0) {
    const done = outputs.filter(({ status }) => status === 'DONE').length
    return { kind: hasClipsGoal(run) ? 'clips' : 'videos', done, count: outputs.length }
  }
  return stage === 'FIND' && hasClipsGoal(run) && found && found > 0
    ? { kind: 'moments', done: found, count: found }
    : null
}

export function runStepsOf(run: AgentRun, waitingFor: RunWaitingFor): RunStep[] {
  const current = currentStageOf(run, waitingFor)
  const labels = {
    PREPARE: 'prepare',
    FIND: hasClipsGoal(run) ? 'find_clips' : 'find_edit',
    EDIT: 'edit',
    DELIVER: 'deliver',
  } as const
  return RUN_STAGES.map((stage) => ({
    stage,
    label: labels[stage],
    state: stateOf(run, stage, current),
    count: countOf(run, stage),
  }))
}
