/*
 * Brackets each drawing pass of a preview and tears the whole runtime down. A pass begins by
 * finding or rebuilding the compositor, then publishes itself as `runtime.pass`, which the drawing
 * functions require; playbacks and pictures are handled in between, adding their times to it. Its
 * end presents the queued stills and uses the pass number to tell what was left out. Passes do not
 * nest, and one may run without a compositor when no graphics context could be made.
 */
import {
  beginVisualPass,
  createCompositor,
  destroyCompositor,
  endVisualPass,
  loseContext,
} from '../compositor/index.ts'
import type { Compositor } from '../compositor/index.ts'
import { trimMediaCaches } from '../containers/index.ts'
import {
  beginSourcesPass,
  disposeSources,
  endSourcesPass,
  resetVideoSources,
} from '../planning/index.ts'
import { disposeTextLayouts, moveTextLayouts } from '../text/raster/index.ts'
import {
  emptyStills,
  forgetPicture,
  presentQueued,
  releaseLatestImage,
  trimStills,
} from './pictures/index.ts'
import { disposePlayback, stopPlayback } from './playback/index.ts'
import { checkPreviewRuntime, drawTrace, notePassStart } from './runtime/index.ts'
import type { PreviewPass, PreviewRuntime } from './runtime/index.ts'

/**
 * Lets go of whatever was tied to the lost context: rendered images, shown images, cached stills
 * and video sources. Text layouts are parked on the runtime before the compositor is destroyed,
 * and `usableCompositor` hands them to the next one.
 */
const dropLostGraphics = (runtime: PreviewRuntime, visual: Compositor): void => {
  for (const picture of runtime.pictures.values()) {
    releaseLatestImage(picture)
    if (picture.shown) picture.shown.image = undefined
  }
  emptyStills(runtime)
  resetVideoSources(runtime.sources)
  moveTextLayouts(visual, runtime)
  destroyCompositor(visual)
  runtime.graphics = undefined
}

const usableCompositor = (runtime: PreviewRuntime): Compositor | undefined => {
  const current = runtime.graphics?.visual
  if (current && !current.gl.isContextLost()) return current
  // One failed attempt per intent generation. If creation failed in generation 4, further passes
  // of generation 4 run without a compositor, and the first pass of another generation tries
  // again.
  if (runtime.gpuFailure?.generation === runtime.intentGeneration) return undefined
  if (current) dropLostGraphics(runtime, current)
  try {
    const canvas = new OffscreenCanvas(1, 1)
    const visual = createCompositor(canvas)
    runtime.graphics = { canvas, visual }
    runtime.gpuFailure = undefined
    moveTextLayouts(runtime, visual)
    return visual
  } catch (failure) {
    const error = failure instanceof Error ? failure : new Error(String(failure))
    runtime.gpuFailure = { generation: runtime.intentGeneration, error }
    return undefined
  }
}

const beginGraphicsPass = (runtime: PreviewRuntime, visual: Compositor, now: number): void => {
  try {
    beginVisualPass(visual, visual.canvas.width, visual.canvas.height, { clear: false })
    beginSourcesPass(runtime.sources, now)
  } catch (error) {
    // The visual pass may have begun before the sources failed, so it is closed before the error
    // goes on.
    try {
      endVisualPass(visual)
    } catch {
      // The first failure is the one that explains.
    }
    throw error
  }
}

/** Playbacks are updated first, then pictures drawn; `now` is when the pass will be seen. */
export const beginPreviewPass = (
  runtime: PreviewRuntime,
  { now, pixelRatio = 1 }: { now: number; pixelRatio?: number },
): void => {
  checkPreviewRuntime(runtime)
  if (runtime.pass) throw new Error('Preview pass is already active')
  // Written as a negation so that NaN is refused along with zero and negative ratios.
  if (!(pixelRatio > 0)) throw new Error('Preview pass pixel ratio must be positive')
  if (!Number.isFinite(now)) throw new Error('Preview pass needs the time it presents at')
  const startedAt = performance.now()
  // Taken before the new start is noted, since the interval below is measured from the previous
  // pass.
  const { lastPassAt } = runtime.mainThread
  notePassStart(runtime.mainThread, startedAt)
  const visual = usableCompositor(runtime)
  runtime.passNumber += 1
  runtime.lastNow = now
  runtime.presents = []
  if (visual) beginGraphicsPass(runtime, visual, now)
  // Set after the graphics have begun: if that throws, no pass is left active to make the next
  // begin fail.
  runtime.pass = {
    number: runtime.passNumber,
    now,
    startedAt,
    ...(lastPassAt !== undefined && { sinceLastPassMs: startedAt - lastPassAt }),
    visual,
    pixelRatio,
    beginMs: performance.now() - startedAt,
    playbackMs: 0,
    picturesMs: 0,
  }
}

const dropUntouched = (runtime: PreviewRuntime, pass: PreviewPass): void => {
  for (const playback of runtime.playbacks.values()) {
    const isLeftOut = playback.active && playback.lastUpdatedPassNumber !== pass.number
    if (isLeftOut) stopPlayback(playback, pass.now)
  }
  // Without a compositor a picture may have gone undrawn for that reason alone, so pictures and
  // stills are kept.
  if (!pass.visual) return
  for (const picture of runtime.pictures.values()) {
    if (picture.lastDrawnPassNumber !== pass.number) forgetPicture(runtime, picture)
  }
  trimStills(runtime)
}

/**
 * Runs every step even if some throw, then throws the first failure, so that one broken step
 * cannot keep the later ones from cleaning up.
 */
const runAll = (steps: readonly (() => void)[]): void => {
  const failures: unknown[] = []
  for (const step of steps) {
    try {
      step()
    } catch (error) {
      failures.push(error)
    }
  }
  if (failures.length > 0) throw failures[0]
}

const traceDraws = (runtime: PreviewRuntime, pass: PreviewPass, endStartedAt: number): void => {
  const { startedAt, sinceLastPassMs, beginMs, playbackMs, picturesMs } = pass
  const endedAt = performance.now()
  const passMs = endedAt - startedAt
  const endMs = endedAt - endStartedAt
  // What remains for the code between the measured parts. A pass of 12 ms with 2 to begin, 3 to
  // end, 1 for playback and 4 for pictures leaves 2 ms.
  const callerMs = passMs - beginMs - endMs - playbackMs - picturesMs
  const ofPass = { sinceLastPassMs, passMs, beginMs, playbackMs, endMs, callerMs }
  for (const { id, draw } of runtime.pictures.values()) {
    // Most pictures of a timeline are stills that were drawn long ago.
    if (draw?.pass !== pass.number) continue
    const { pass: _pass, ...ofPicture } = draw
    drawTrace.DRAW({ picture: id, ...ofPicture, ...ofPass })
  }
}

/** Shows the queued stills, and stops or forgets whatever the pass did not touch. */
export const endPreviewPass = (runtime: PreviewRuntime): void => {
  checkPreviewRuntime(runtime)
  const { pass } = runtime
  if (!pass) throw new Error('Preview pass is not active')
  const startedAt = performance.now()
  const { visual } = pass
  // Stills are presented before untouched pictures are forgotten and the cache is trimmed, while
  // their textures are still there to copy. The pass is cleared in a step of its own, so a failure
  // in an earlier one does not block the next pass.
  runAll([
    () => presentQueued(runtime),
    () => dropUntouched(runtime, pass),
    ...(visual ? [() => endSourcesPass(runtime.sources), () => endVisualPass(visual)] : []),
    () => (runtime.pass = undefined),
    trimMediaCaches,
  ])
  traceDraws(runtime, pass, startedAt)
}

/**
 * Works in the middle of a pass too: the pass is dropped first, and `runPass` skips its end once
 * `disposed` is set. Playbacks, pictures and stills go before the compositor, whose context is
 * given up last.
 */
export const disposePreviewRuntime = (runtime: PreviewRuntime): void => {
  checkPreviewRuntime(runtime)
  runtime.pass = undefined
  for (const playback of runtime.playbacks.values()) disposePlayback(runtime, playback)
  for (const picture of runtime.pictures.values()) forgetPicture(runtime, picture)
  emptyStills(runtime)
  runtime.mainThread.observer?.disconnect()
  runtime.untrackMemory()
  disposeSources(runtime.sources)
  runtime.disposed = true
  disposeTextLayouts(runtime)
  const visual = runtime.graphics?.visual
  runtime.graphics = undefined
  if (!visual) return
  disposeTextLayouts(visual)
  destroyCompositor(visual)
  loseContext(visual.gl)
}
