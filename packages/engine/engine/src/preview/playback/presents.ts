import type { Tick } from '@kavrix/editor-document'

import type { FramePlan, VideoDemand } from '../../planning/index.ts'
import { countBudgetLostFrames } from '../../video/index.ts'
import {
  describeMainThreadStall,
  drawTrace,
  holdAttribution,
  NO_STALL_CAUSE,
  videoLayoutFingerprint,
  waitForOnly,
} from '../runtime/index.ts'
import { refreshMsOf, TICKS_PER_MS } from './clock.ts'
import type { PlaybackUpdate } from './playback-update.ts'

/** A hidden page plays on without frames; planning all of those would freeze it on its return. */
const MOST_FRAMES_SEARCHED = 120

type Skip = { demand: VideoDemand; frames: Set<number> }

const videoDemandsOf = ({ demands }: FramePlan): VideoDemand[] =>
  demands.filter((demand) => demand.kind === 'video')

const skipsBetween = (
  from: FramePlan,
  to: FramePlan,
  frameTicks: Tick,
  planAt: (ticks: Tick) => FramePlan,
): Skip[] => {
  const skips = new Map<string, Skip>()
  const end = Math.min(to.timeTicks, from.timeTicks + MOST_FRAMES_SEARCHED * frameTicks)
  for (let ticks = from.timeTicks + frameTicks; ticks < end; ticks += frameTicks) {
    for (const demand of videoDemandsOf(planAt(ticks))) {
      const skip = skips.get(demand.key) ?? { demand, frames: new Set() }
      skip.frames.add(demand.sourceFrameNumber)
      skips.set(demand.key, skip)
    }
  }
  for (const { key, sourceFrameNumber } of [from, to].flatMap(videoDemandsOf)) {
    skips.get(key)?.frames.delete(sourceFrameNumber)
  }
  return [...skips.values()].filter(({ frames }) => frames.size > 0)
}

const reportSkip = ({ runtime, playback }: PlaybackUpdate, skip: Skip, since: number): void => {
  const { demand } = skip
  const frames = [...skip.frames]
  const frameBudget = countBudgetLostFrames(runtime.sources.video, demand.asset, frames)
  const label = `${frames.length} skipped ${frames.length === 1 ? 'frame' : 'frames'} over a present gap of`
  const stall = describeMainThreadStall(runtime, label, since, performance.now())
  const wait = waitForOnly([{ demand, caller: playback.id }])
  const budgetCause =
    `frame budget: ${frameBudget} of them refused or evicted to keep decoded frames within it; ` +
    stall.cause.replace(`; ${NO_STALL_CAUSE}`, '')
  drawTrace.SOURCE_SKIP({
    playback: playback.id,
    source: demand.key,
    firstSkippedFrame: frames[0],
    skipped: frames.length,
    frameBudget,
    ...stall,
    cause: frameBudget > 0 ? budgetCause : stall.cause,
    ...holdAttribution(runtime, stall, since, wait, frameBudget),
  })
}

const checkPresentTime = ({ playback, grid }: PlaybackUpdate, targetTicks: Tick): void => {
  const { id, playheadTicks: ticksAtPresent } = playback
  const refreshTicks = refreshMsOf(playback) * TICKS_PER_MS
  const errorTicks = ticksAtPresent - targetTicks
  if (Math.abs(errorTicks) <= grid.frameTicks + Math.max(grid.frameTicks, 2 * refreshTicks)) return
  drawTrace.PRESENT_ERROR({ playback: id, targetTicks, ticksAtPresent, errorTicks })
}

/** Notes a frame that will be shown, and tells of those left out since the last one. */
export const notePresent = (
  update: PlaybackUpdate,
  plan: FramePlan,
  planAt: (ticks: Tick) => FramePlan,
): void => {
  const { playback, grid } = update
  const last = playback.lastPresent
  const sourceSkipKey = videoLayoutFingerprint(update.snapshot)
  const isSameRun = last?.continuityGeneration === playback.continuityGeneration
  if (isSameRun && last.sourceSkipKey === sourceSkipKey) {
    for (const skip of skipsBetween(last.plan, plan, grid.frameTicks, planAt)) {
      reportSkip(update, skip, last.perf)
    }
  }
  if (playback.resetContinuityAfterPresent) playback.continuityGeneration += 1
  playback.resetContinuityAfterPresent = false
  const { continuityGeneration } = playback
  playback.lastPresent = { plan, perf: performance.now(), continuityGeneration, sourceSkipKey }
  if (playback.status === 'playing') checkPresentTime(update, plan.timeTicks)
}
