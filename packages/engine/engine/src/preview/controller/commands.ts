/*
 * Carries out the commands of a preview on one shared `PreviewLoop`. A command that changes the
 * playback writes the wanted position or play state to the store and starts the loop; most then
 * wait through `until` for a pass result that fits. `playFor` is built from `play` and `pause`,
 * while `captureFrame` runs a pass itself and waits for nothing. Seconds come in from callers, but
 * comparisons are made in whole ticks.
 */
import {
  compositionDurationTicks,
  frameDurationTicks,
  TICKS_PER_SECOND,
} from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import { PreviewDisposedError, SupersededIntentError } from '../intent/index.ts'
import type { PreviewPassResult } from '../intent/index.ts'
import { readPictureOutput } from '../pictures/index.ts'
import { preparePlaybackAudio } from '../playback/index.ts'
import type { MeasuredPlay, PreviewPixels } from './native-preview.ts'
import { runPass, startLoop } from './preview-loop.ts'
import type { PreviewLoop } from './preview-loop.ts'
import { waitForReadiness } from './readiness.ts'

export const checkAlive = ({ disposed }: PreviewLoop): void => {
  if (disposed) throw new PreviewDisposedError()
}

const ticksOf = (seconds: number): Tick => Math.round(seconds * TICKS_PER_SECOND)

export const observedTicks = ({ store }: PreviewLoop): Tick => ticksOf(store.getObservation().time)

const durationOf = ({ source }: PreviewLoop): Tick =>
  compositionDurationTicks(source.getSnapshot().project)

/**
 * The start of the last frame, not the end of the project: 59/30 s for two seconds at 30 fps. An
 * empty project gives 0.
 */
export const lastFrameTicks = (loop: PreviewLoop): Tick =>
  Math.max(0, durationOf(loop) - frameDurationTicks(loop.source.getSnapshot().project.timeline.fps))

const until = (loop: PreviewLoop, isReached: (result: PreviewPassResult) => boolean) =>
  waitForReadiness(loop.store, () => checkAlive(loop), isReached)

export const moveTo = (loop: PreviewLoop, seconds: number, playing: boolean): Tick => {
  checkAlive(loop)
  const ticks = ticksOf(seconds)
  // Written as a negation so that NaN is refused too. The end itself lies outside, but the 1 lets
  // an empty project accept tick 0.
  if (!(seconds >= 0 && ticks < Math.max(1, durationOf(loop)))) {
    throw new Error('Seek outside native project duration')
  }
  loop.store.setPosition(ticks, playing)
  startLoop(loop)
  return ticks
}

export const seek = async (loop: PreviewLoop, seconds: number): Promise<void> => {
  const ticks = moveTo(loop, seconds, false)
  // Without a picture in the result, the playback alone tells whether the seek has arrived.
  await until(loop, ({ picture, playback }) =>
    picture
      ? picture.ready && picture.image?.compositionTimeTicks === ticks
      : playback.status === 'paused' && playback.playheadTicks === ticks,
  )
}

export const play = async (loop: PreviewLoop): Promise<void> => {
  const { store, source, runtime, playback } = loop
  checkAlive(loop)
  if (durationOf(loop) <= 0) throw new Error('Cannot play an empty project')
  // Remembered because preparing the sound takes time: a seek or pause in between changes the
  // command, and starting to play afterwards would override it.
  const command = store.getCommand()
  // If the preview was disposed meanwhile, this check replaces whatever the preparation answered,
  // even its own failure.
  await preparePlaybackAudio(runtime, playback, source.getSnapshot()).finally(() =>
    checkAlive(loop),
  )
  if (store.getCommand() !== command) throw new SupersededIntentError()
  // Playing from the last frame would end at once, so it starts over.
  if (observedTicks(loop) >= lastFrameTicks(loop)) store.setPosition(0, true)
  else store.setPlaying(true)
  startLoop(loop)
}

export const pause = async (loop: PreviewLoop): Promise<void> => {
  checkAlive(loop)
  loop.store.setPlaying(false)
  startLoop(loop)
  await until(
    loop,
    ({ picture, playback }) => (picture?.ready ?? true) && playback.status === 'paused',
  )
}

export const playFor = async (loop: PreviewLoop, seconds: number): Promise<MeasuredPlay> => {
  checkAlive(loop)
  const { store, frames: framesBefore } = loop
  const from = store.getObservation().time
  const end = Math.min(lastFrameTicks(loop), ticksOf(from + seconds))
  // Refuses NaN, infinity, zero and negative spans, and a playhead that is already on the last
  // frame.
  if (!Number.isFinite(seconds) || end <= observedTicks(loop)) {
    throw new Error('Checkpoint leaves no room for playback monitoring')
  }
  // The loop and the result share this one array; `finally` detaches it even when playing fails.
  const presented: Tick[] = (loop.presented = [])
  try {
    await play(loop)
    // A late pass can step over the last frame, straight to the end.
    await until(
      loop,
      ({ playback: { status, playheadTicks, ended } }) =>
        ended || (status === 'playing' && playheadTicks >= end),
    )
    const to = store.getObservation().time
    await pause(loop)
    return { from, to, frames: loop.frames - framesBefore, presented }
  } finally {
    loop.presented = undefined
  }
}

export const captureFrame = (loop: PreviewLoop): PreviewPixels & { time: number } => {
  checkAlive(loop)
  // Runs a pass at once, so the check and the pixels below belong to the current state and not to
  // an earlier pass.
  runPass(loop, performance.now())
  const { store, runtime, output } = loop
  const picture = store.getResult()?.picture
  if (!output || !picture?.ready || !picture.image || store.getIntent().playing) {
    throw new Error('Cannot capture an unready/playing native preview')
  }
  const time = picture.image.compositionTimeTicks / TICKS_PER_SECOND
  return { ...readPictureOutput(runtime, output), time }
}

export const readView = async (loop: PreviewLoop, id: string): Promise<PreviewPixels> => {
  checkAlive(loop)
  const entry = loop.views.get(id)
  if (!entry) throw new Error(`No preview view ${id}`)
  const { time, output } = entry.view
  await until(loop, ({ playback }) => {
    // Setting a view again stores a new entry, so a reader of the old one must give up rather than
    // return the pixels of another view.
    if (loop.views.get(id) !== entry) throw new SupersededIntentError()
    const image = entry.result?.ready ? entry.result.image : undefined
    if (!image) return false
    // A paused playhead has one right image, so an older one must not pass. While it plays, or for
    // a still, a ready image is enough.
    const followsPause = time === 'playhead' && playback.status === 'paused'
    return !followsPause || image.compositionTimeTicks === playback.ticks
  })
  return readPictureOutput(loop.runtime, output)
}
