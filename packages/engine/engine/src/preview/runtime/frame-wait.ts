import { requestShaders } from '../../compositor/index.ts'
import type { Compositor } from '../../compositor/index.ts'
import { buildEffectPrograms, listShaderFailures } from '../../effects/index.ts'
import type { ShaderFailure } from '../../effects/index.ts'
import { describeSourceWait } from '../../planning/index.ts'
import type { CompositionSnapshot, FramePlan, SourceDemand } from '../../planning/index.ts'
import { decoderActiveAt } from '../../video/index.ts'
import { MAIN_THREAD_STALL_MS } from './main-thread.ts'
import type { StallDescription } from './main-thread.ts'
import type { PreviewRuntime } from './preview-runtime.ts'

export type WaitingSource = { demand: SourceDemand; caller: string; error?: { message: string } }

/** What keeps a frame from being shown. */
export type PlaybackWait = {
  sources: WaitingSource[]
  compiling: string[]
  failed: ShaderFailure[]
  missing: { assetId: string; itemId: string; reason: string }[]
  audio?: string
}

export type HoldAttribution = {
  holdCause: string
  sourceKind: string
  assetId: string
  itemId: string
  waits: number
}

export const waitForOnly = (sources: WaitingSource[]): PlaybackWait => ({
  sources,
  compiling: [],
  failed: [],
  missing: [],
})

/** Adds what the plan needs besides its sources, and starts compiling its programs. */
export const frameWaitOf = (
  runtime: PreviewRuntime,
  { visual, snapshot }: { visual: Compositor; snapshot: CompositionSnapshot },
  plan: FramePlan,
  sources: WaitingSource[],
): PlaybackWait => ({
  sources,
  compiling: requestShaders(visual, buildEffectPrograms(plan.shaders), true),
  failed: listShaderFailures(visual, plan.shaders),
  missing: (runtime.blanksMissingMedia ? [] : plan.missing).map(({ assetId, itemId }) => ({
    assetId,
    itemId,
    reason: snapshot.missingMedia?.get(assetId) ?? 'not open',
  })),
})

const frameWaitCount = ({ sources, compiling, failed, missing }: PlaybackWait): number =>
  sources.length + compiling.length + failed.length + missing.length

export const isFrameReady = (wait: PlaybackWait): boolean => frameWaitCount(wait) === 0

export const describeWait = (runtime: PreviewRuntime, wait: PlaybackWait): string =>
  [
    ...wait.sources.map(({ demand, caller, error }) => {
      const text = describeSourceWait(runtime.sources, caller, demand)
      return error ? `${text} (${error.message})` : text
    }),
    ...wait.compiling.map((id) => `shader ${id}: compiling`),
    ...wait.failed.map(({ id, message }) => `shader ${id}: failed: ${message}`),
    ...wait.missing.map(
      ({ assetId, itemId, reason }) => `media ${assetId} of ${itemId}: ${reason}`,
    ),
    ...(wait.audio ? [wait.audio] : []),
  ].join('; ') || 'nothing identified'

export const assetIdOf = (demand: SourceDemand): string | undefined =>
  'asset' in demand ? demand.asset.assetId : undefined

const subjectOf = ({ missing, sources, compiling, failed, audio }: PlaybackWait) => {
  const demand = sources[0]?.demand
  const shader = compiling[0] ?? failed[0]?.id
  if (missing[0]) {
    return { sourceKind: 'none', assetId: missing[0].assetId, itemId: missing[0].itemId }
  }
  if (demand) {
    return { sourceKind: demand.kind, assetId: assetIdOf(demand) ?? '', itemId: demand.key }
  }
  if (shader !== undefined) return { sourceKind: 'shader', assetId: '', itemId: shader }
  return { sourceKind: audio ? 'audio' : 'none', assetId: '', itemId: '' }
}

export const holdAttribution = (
  runtime: PreviewRuntime,
  stall: StallDescription,
  since: number,
  wait: PlaybackWait,
  frameBudget = 0,
): HoldAttribution => {
  const demand = wait.sources[0]?.demand
  const decodingSince =
    demand?.kind === 'video'
      ? decoderActiveAt(runtime.sources.video, demand.asset, demand.sourceFrameNumber)
      : undefined
  const causes: [string, boolean][] = [
    ['main-thread', stall.mainThreadBlockedMs >= MAIN_THREAD_STALL_MS],
    ['host', stall.hostStallMs >= MAIN_THREAD_STALL_MS],
    ['frame-budget', frameBudget > 0],
    ['browser', decodingSince !== undefined && decodingSince <= since],
    ['missing-media', wait.missing.length > 0],
    ['font', demand?.kind === 'text'],
    ['source', demand !== undefined],
    ['shader', wait.compiling.length + wait.failed.length > 0],
    ['audio', wait.audio !== undefined],
  ]
  return {
    holdCause: causes.find(([, applies]) => applies)?.[0] ?? 'unknown',
    ...subjectOf(wait),
    waits: frameWaitCount(wait) + (wait.audio ? 1 : 0),
  }
}
