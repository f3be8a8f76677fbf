/*
 * Composes the image of one picture at one time, or tells what it is still waiting for.
 * `renderPicture` plans the frame, resolves a source for each demand and composes into a pooled
 * texture once nothing is awaited; until then it answers with the last image. Between passes the
 * `PreviewPicture` holds the last plan, the last image, the lookahead and the moment since which a
 * frame has been missing. Plans and lookahead are reused only while snapshot, compositor and
 * screen scale stay the same.
 */
import type { Tick } from '@kavrix/editor-document'

import { acquireFilledTexture } from '../../compositor/index.ts'
import type { Compositor, CompositorTexture } from '../../compositor/index.ts'
import {
  createFramePlanner,
  drawFramePlan,
  planFrame,
  registerLookahead,
  resolveVisualSource,
} from '../../planning/index.ts'
import type { FramePlan, MeasureText, VisualSource } from '../../planning/index.ts'
import { textContentBounds } from '../../text/clips/index.ts'
import type { PreviewIssue } from '../intent/index.ts'
import {
  describeMainThreadStall,
  drawTrace,
  frameWaitOf,
  holdAttribution,
  isFrameReady,
  missingMediaUsesOf,
} from '../runtime/index.ts'
import type {
  PictureRequest,
  PlanningBasis,
  PlaybackWait,
  PreviewImage,
  PreviewPass,
  PreviewPicture,
  PreviewRuntime,
  WaitingSource,
} from '../runtime/index.ts'
import { releaseLatestImage, scaledSize } from './outputs.ts'
import { graphicsIssues, lastingIssues, sourceIssue } from './picture-issues.ts'

const PRESENT_STALL_MS = 500

type How = { kind: 'playback'; playing: boolean } | { kind: 'still'; place: number }

/**
 * `wait` is set only when a frame is not ready. Without a compositor both `wait` and `image` are
 * absent.
 */
export type RenderedPicture = {
  ready: boolean
  /** An older frame while the asked one is not ready. */
  image?: PreviewImage
  errors: PreviewIssue[]
  wait?: PlaybackWait
}

/**
 * Encoding as JSON keeps the parts distinct whatever characters the ids contain, so two pairs
 * cannot run together into one key.
 */
export const callerKeyOf = ({ id }: PreviewPicture, demandKey: string): string =>
  JSON.stringify([id, demandKey, 'picture'])

/**
 * The larger ratio wins, so neither side gets too few pixels. A 1920x1080 project in 960x270 at
 * pixel ratio 2 gives max(0.5, 0.25) * 2 = 1.
 */
export const screenScaleOf = ({ snapshot, size }: PictureRequest, pixelRatio: number): number => {
  const { display } = snapshot.project
  return Math.max(size.width / display.width, size.height / display.height) * pixelRatio
}

/**
 * Compared by identity: a snapshot changed in place would go on using its old plan.
 */
const hasBasis = (made: PlanningBasis, basis: PlanningBasis): boolean =>
  made.snapshot === basis.snapshot &&
  made.screenScale === basis.screenScale &&
  made.visual === basis.visual

const measureWith =
  (visual: Compositor): MeasureText =>
  (layout) =>
    textContentBounds(visual, layout)

const planPicture = (picture: PreviewPicture, basis: PlanningBasis, ticks: Tick): FramePlan => {
  // One plan is remembered, which spares replanning while the same time is drawn again, as when
  // paused or waiting.
  const { planned } = picture
  if (planned?.ticks === ticks && hasBasis(planned, basis)) return planned.plan
  const { snapshot, visual, screenScale } = basis
  const plan = planFrame(snapshot.project, snapshot.media, ticks, measureWith(visual), screenScale)
  picture.planned = { ...basis, ticks, plan }
  return plan
}

const resolveSources = (
  runtime: PreviewRuntime,
  picture: PreviewPicture,
  plan: FramePlan,
  how: How,
) => {
  // Stills queue at their place, while playback wants its sources now, even when it is paused.
  const due =
    how.kind === 'still' ? { due: 'queued' as const, place: how.place } : { due: 'now' as const }
  const sources = new Map<string, VisualSource>()
  const waiting: WaitingSource[] = []
  const errors: PreviewIssue[] = []
  for (const demand of plan.demands) {
    const caller = callerKeyOf(picture, demand.key)
    // A source and an error can come together: the source is then used and the error still
    // reported. Only a demand without a source is waited for.
    const { source, error } = resolveVisualSource(runtime.sources, caller, demand, due)
    if (error) errors.push(sourceIssue(picture, demand, error))
    if (source) sources.set(demand.key, source)
    else waiting.push({ demand, caller })
  }
  return { sources, waiting, errors }
}

const lookAhead = (
  runtime: PreviewRuntime,
  picture: PreviewPicture,
  basis: PlanningBasis,
  ticks: Tick,
): void => {
  // Time going backwards also needs a new planner, because the present one has been told to forget
  // up to a later time.
  if (!picture.ahead || !hasBasis(picture.ahead, basis) || picture.ahead.sources.ticks > ticks) {
    const { project, media } = basis.snapshot
    const plan = createFramePlanner(project, media, measureWith(basis.visual), basis.screenScale)
    const caller = (key: string) => callerKeyOf(picture, key)
    picture.ahead = { ...basis, sources: { plan, ticks, caller } }
  }
  const { sources } = picture.ahead
  // The registered object is kept and its time moved on, so the planner carries over from pass to
  // pass.
  sources.ticks = ticks
  sources.plan.forget(ticks)
  registerLookahead(runtime.sources, sources)
}

/**
 * The caller owns the returned texture and has to release it. A 1920x1080 project at render scale
 * 0.5 gives 960x540.
 */
export const composeFrame = (
  { snapshot: { project }, visual }: PlanningBasis,
  plan: FramePlan,
  sources: Map<string, VisualSource>,
): CompositorTexture => {
  const { width, height } = scaledSize(project.display, plan.renderScale)
  return acquireFilledTexture(visual.texturePool, width, height, (output) =>
    drawFramePlan({ project, runtime: visual, plan, sources, output }),
  )
}

/** Laps leave out the time spent on uploads, which is told apart. */
const startStopwatch = (visual: Compositor) => {
  const uploadedAtStart = visual.uploadMs
  // Upload time is subtracted from the clock itself. From 100 to 130 ms with 12 ms of uploads
  // between, the lap is 118 - 100 = 18 ms.
  let last = performance.now() - visual.uploadMs
  return {
    lap(): number {
      const from = last
      last = performance.now() - visual.uploadMs
      return last - from
    },
    uploadMs: () => visual.uploadMs - uploadedAtStart,
  }
}

const reportMismatches = ({ id }: PreviewPicture, sources: Map<string, VisualSource>): void => {
  for (const source of sources.values()) {
    const frames = source.kind === 'picture' ? source.frames : undefined
    if (!frames || frames.demanded === frames.delivered) continue
    const { demanded: requestedFrame, delivered: deliveredFrame } = frames
    drawTrace.SOURCE_MISMATCH({ picture: id, requestedFrame, deliveredFrame })
  }
}

const reportPresentStall = (
  runtime: PreviewRuntime,
  picture: PreviewPicture,
  wait: PlaybackWait,
  now: number,
): void => {
  // The first pass without a ready frame sets the start. `renderPicture` clears it with the flag
  // once a frame is ready, so a gap is reported once, and only after more than 500 ms.
  const since = (picture.missingSince ??= now)
  if (picture.stallReported || now - since <= PRESENT_STALL_MS) return
  picture.stallReported = true
  const stall = describeMainThreadStall(runtime, 'present stall', since, now)
  const attribution = holdAttribution(runtime, stall, since, wait)
  drawTrace.SHARED_PRESENT_STALL({
    picture: picture.id,
    gapMs: now - since,
    ...stall,
    ...attribution,
  })
}

/**
 * A change of output size that leaves the render scale alone reuses the image, as presenting
 * scales it anyway.
 */
const isLatest = ({ latestImage }: PreviewPicture, request: PictureRequest, plan: FramePlan) =>
  latestImage?.snapshot === request.snapshot &&
  latestImage.compositionTimeTicks === request.ticks &&
  latestImage.plan.renderScale === plan.renderScale

export const renderPicture = (
  runtime: PreviewRuntime,
  pass: PreviewPass,
  picture: PreviewPicture,
  request: PictureRequest,
  how: How,
): RenderedPicture => {
  const { snapshot, ticks } = request
  const { visual } = pass
  missingMediaUsesOf(snapshot)
  if (!visual) return { ready: false, errors: graphicsIssues(runtime, picture) }

  const stopwatch = startStopwatch(visual)
  const basis = { snapshot, visual, screenScale: screenScaleOf(request, pass.pixelRatio) }
  const plan = planPicture(picture, basis, ticks)
  const planMs = stopwatch.lap()
  const { sources, waiting, errors } = resolveSources(runtime, picture, plan, how)
  const wait = frameWaitOf(runtime, basis, plan, waiting)
  errors.push(...lastingIssues(picture, wait))
  const isPlaying = how.kind === 'playback' && how.playing
  // Runs before the readiness check, so coming frames are registered even while this one is
  // missing.
  if (isPlaying) lookAhead(runtime, picture, basis, ticks)
  else picture.ahead = undefined
  const sourcesMs = stopwatch.lap()

  if (!isFrameReady(wait)) {
    const needed = plan.demands.length
    drawTrace.NEED({ picture: picture.id, targetTicks: ticks, needed, ready: sources.size })
    if (how.kind === 'playback') reportPresentStall(runtime, picture, wait, pass.now)
    return { ready: false, image: picture.latestImage, errors, wait }
  }
  if (!isLatest(picture, request, plan)) {
    // Composed before the old image is released: if this throws, the picture keeps a valid last
    // image.
    const texture = composeFrame(basis, plan, sources)
    releaseLatestImage(picture)
    picture.latestImage = { snapshot, compositionTimeTicks: ticks, visual, texture, plan }
    const times = {
      planMs,
      sourcesMs,
      compositeMs: stopwatch.lap(),
      uploadMs: stopwatch.uploadMs(),
    }
    picture.draw = { pass: pass.number, targetTicks: ticks, exact: isPlaying ? 0 : 1, ...times }
    reportMismatches(picture, sources)
  }
  // Also reached when the last image is reused, since that too ends a gap.
  picture.missingSince = undefined
  picture.stallReported = false
  return { ready: true, image: picture.latestImage, errors }
}
