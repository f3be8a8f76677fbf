/*
 * Turns one frame number at a time into a finished texture and hands it to a callback while that
 * texture is still held. Inside the source and visual passes, a draw moves the shared lookahead to
 * the frame's tick, requests shaders, waits for sources, then plans and paints. Cancels and
 * failures in the passes come back as a StepOutcome instead of a rejection, with a lost context
 * told apart by its own error class. Draws share one compositor and one lookahead, so one must end
 * before the next begins, and dispose comes last.
 */
import { frameDurationTicks, type Tick } from '@kavrix/editor-document'
import { nextTask, settleWithSignal, trimMediaCaches, type VideoDecoding } from '@kavrix/engine'
import { disposeTextLayouts } from '@kavrix/engine/captions'
import {
  acquireTexture,
  beginVisualPass,
  type Compositor,
  type CompositorTexture,
  createCompositor,
  destroyCompositor,
  endVisualPass,
  loseContext,
  releaseTexture,
  requestShaders,
  WebGLContextLostError,
} from '@kavrix/engine/compositor'
import { buildEffectPrograms, listShaderFailures } from '@kavrix/engine/effects'
import {
  beginSourcesPass,
  type CompositionSnapshot,
  createFramePlanner,
  createSourceStore,
  disposeSources,
  drawFramePlan,
  endSourcesPass,
  forgetPassedFrames,
  type FramePlan,
  type MeasureText,
  planFrame,
  registerLookahead,
  type SourceAhead,
  type SourceStore,
  waitForSources,
} from '@kavrix/engine/planning'
import { textContentBounds } from '@kavrix/engine/text-clips'

import { errorOf } from '../encoding/index.ts'
import type { ExportRange } from './export-range.ts'

/** Empty when the step went through. */
export type StepOutcome = { error?: Error; cancelled?: true }

/** Has the frame, its top row last, until it answers. */
export type AfterDraw = (runtime: Compositor, frame: CompositorTexture) => Promise<StepOutcome>

/** Draws the frames of one export, in rising order, on a canvas of its own. */
export type ExportFrameDrawer = {
  draw(
    frameNumber: number,
    signal: AbortSignal | undefined,
    afterDraw: AfterDraw,
  ): Promise<StepOutcome>
  dispose(): void
}

type Drawing = {
  snapshot: CompositionSnapshot
  runtime: Compositor
  store: SourceStore
  ahead: SourceAhead
  measureText: MeasureText
  frameTicks: Tick
}

/**
 * Waiting for sources and looking ahead must use the same prefix, so that both name the same
 * caller: key "a" becomes "export:a" in either place.
 */
const KEY_PREFIX = 'export:'

const now = (): number => performance.now()

/** Waits for code that the caller of an export handed in. */
export async function runStep(
  step: () => unknown,
  signal: AbortSignal | undefined,
  failure: string,
): Promise<StepOutcome> {
  // Promise.try turns a synchronous throw into a rejection, so both kinds of failure arrive here
  // as the cause. An error is reported even if the signal was aborted too.
  const { aborted, error: cause } = await settleWithSignal(Promise.try(step), signal)
  if (cause) return { error: new Error(failure, { cause }) }
  return aborted ? { cancelled: true } : {}
}

/**
 * Gathers every failed shader and every missing source into one error, so a single message names
 * all that stands in the way of the frame. Returns undefined when there is nothing to report.
 */
function obstacleOf(runtime: Compositor, plan: FramePlan, frameNumber: number): Error | undefined {
  const obstacles = [
    ...listShaderFailures(runtime, plan.shaders).map(
      ({ id, message }) => `shader ${id}: ${message}`,
    ),
    ...plan.missing.map(({ assetId, itemId }) => `media ${assetId} of ${itemId} is not open`),
  ]
  if (obstacles.length === 0) return undefined
  return new Error(`Export frame ${frameNumber} cannot be drawn: ${obstacles.join('; ')}`)
}

async function drawFrame(
  { snapshot: { project, media }, runtime, store, ahead, measureText, frameTicks }: Drawing,
  output: CompositorTexture,
  frameNumber: number,
  signal: AbortSignal | undefined,
): Promise<StepOutcome> {
  // Ticks are multiplied out from the frame number, not added up from frame to frame, so no error
  // can build up and a drawer may start at any frame.
  const ticks: Tick = frameNumber * frameTicks
  ahead.ticks = ticks
  ahead.plan.forget(ticks)
  const { demands, shaders } = ahead.plan.at(ticks)
  requestShaders(runtime, buildEffectPrograms(shaders), true)
  const waiting = waitForSources(store, demands, { keyPrefix: KEY_PREFIX, now, signal })
  // Registered after the wait has begun but before it is awaited, so the sources of later frames
  // can be prepared while this frame's are still on their way.
  registerLookahead(store, ahead)
  const { sources, ...interruption } = await waiting
  // Without sources, what is left of the answer is the error or cancel itself, and it is passed on
  // as the outcome.
  if (!sources) return interruption
  // Afresh, because only now are the fonts there that give texts their size.
  const plan = planFrame(project, media, ticks, measureText)
  const error = obstacleOf(runtime, plan, frameNumber)
  if (error) return { error }
  try {
    drawFramePlan({ project, runtime, plan, sources, output })
  } catch (thrown) {
    // That a program does not compile may show only when it is first used.
    return { error: obstacleOf(runtime, plan, frameNumber) ?? errorOf(thrown) }
  }
  // WebGL calls on a lost context do not throw, so a frame may seem drawn and yet hold nothing.
  // Without this check it would go on to the callback.
  return runtime.gl.isContextLost() ? { error: new WebGLContextLostError() } : {}
}

async function inPasses(
  { snapshot, runtime, store }: Drawing,
  work: (output: CompositorTexture) => Promise<StepOutcome>,
): Promise<StepOutcome> {
  const { width, height } = snapshot.project.display
  // Each scope is closed in its own finally, in the reverse of the order of opening, so an error
  // or a cancel leaves neither the texture nor a pass open for the next frame.
  beginSourcesPass(store, now())
  try {
    beginVisualPass(runtime, width, height, { clear: false })
    try {
      const output = acquireTexture(runtime.texturePool, width, height)
      try {
        return await work(output)
      } finally {
        releaseTexture(runtime.texturePool, output)
      }
    } finally {
      endVisualPass(runtime)
    }
  } finally {
    endSourcesPass(store)
    forgetPassedFrames(store)
    trimMediaCaches()
  }
}

export function createExportFrameDrawer(
  snapshot: CompositionSnapshot,
  { startFrame, frameCount, frameRate }: ExportRange,
  decoding?: VideoDecoding,
): ExportFrameDrawer {
  const { project, media } = snapshot
  const frameTicks = frameDurationTicks(frameRate)
  const runtime = createCompositor(
    new OffscreenCanvas(project.display.width, project.display.height),
  )
  const store = createSourceStore(() => runtime, { size: 'source' }, decoding)
  const measureText: MeasureText = (input) => textContentBounds(runtime, input)
  // One object for the whole export: each draw moves its ticks forward. The plan's end is the tick
  // just after the last frame, so 5 frames from frame 10 end at 15 times frameTicks.
  const ahead: SourceAhead = {
    plan: createFramePlanner(
      project,
      media,
      measureText,
      1,
      (startFrame + frameCount) * frameTicks,
    ),
    ticks: startFrame * frameTicks,
    caller: (key) => KEY_PREFIX + key,
  }
  const drawing = { snapshot, runtime, store, ahead, measureText, frameTicks }
  return {
    async draw(frameNumber, signal, afterDraw) {
      // A frame whose sources are all there waits for nothing: the page would not hear a cancel.
      await nextTask()
      if (signal?.aborted) return { cancelled: true }
      // The callback runs inside the passes, because the texture goes back to the pool as soon as
      // they end.
      const outcome = await inPasses(drawing, async (output) => {
        const drawn = await drawFrame(drawing, output, frameNumber, signal)
        return drawn.error || drawn.cancelled ? drawn : afterDraw(runtime, output)
      }).catch((thrown: unknown): StepOutcome => ({ error: errorOf(thrown) }))
      if (!outcome.error) return signal?.aborted ? { cancelled: true } : outcome
      // Whatever else fails on a lost context fails because of it.
      return runtime.gl.isContextLost() ? { error: new WebGLContextLostError() } : outcome
    },
    dispose() {
      // Sources and text layouts go first, while the compositor they were made with still exists.
      disposeSources(store)
      disposeTextLayouts(runtime)
      destroyCompositor(runtime)
      // A page has only so many contexts, and the oldest, the preview's, would be taken for a new one.
      loseContext(runtime.gl)
    },
  }
}
