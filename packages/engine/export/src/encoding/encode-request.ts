/*
 * Describes what an MP4 encoding is asked for and what it reports back, and holds the two rules
 * that go with it: how a frame index becomes a time, and which requests are refused before any
 * work begins.
 */
import type { Tick } from '@kavrix/editor-document'
import type { AudioPlan } from '@kavrix/engine'

import type { OutputSink } from './output-sink.ts'

/** In microseconds, from the start of the export. */
export type FrameTiming = { timestamp: number; duration: number }

/**
 * Rounds from the index and does not add up durations, so rounding errors cannot accumulate. At 30
 * frames per second, indexes 1, 2 and 3 give 33333, 66667 and exactly 100000, with a duration of
 * 33333 for each.
 */
export const frameTimingOf = (index: number, frameRate: number): FrameTiming => ({
  timestamp: Math.round((index * 1_000_000) / frameRate),
  duration: Math.round(1_000_000 / frameRate),
})

/** Answers with one of the three. The frame belongs to the encoder from then on. */
export type RenderFrame = (
  request: FrameTiming & { frameNumber: number; timeTicks: Tick; signal: AbortSignal },
) => Promise<{ frame?: VideoFrame; error?: Error; cancelled?: true }>

export type ExportProgress = { encodedFrames: number; totalFrames: number }

export type ExportWarning = {
  code: 'audio-codec-fallback'
  codec: 'opus'
  reason: 'aac-unsupported'
}

export type Mp4EncodeRequest = {
  startFrame?: number
  frameCount: number
  frameRate: number
  width: number
  height: number
  sink: OutputSink
  signal?: AbortSignal
  /** Without a sound in it, the file gets no audio track. */
  audioPlan?: AudioPlan
  renderFrame: RenderFrame
  onProgress?: (progress: ExportProgress) => void
}

export type Mp4EncodeOutcome = {
  frameCount: number
  durationSeconds: number
  elapsedMs: number
  bytesWritten: number
  audioCodec?: 'aac' | 'opus'
  warnings: ExportWarning[]
  error?: Error
  cancelled?: true
}

export function checkEncodeRequest(request: Mp4EncodeRequest): void {
  const { frameCount, frameRate, startFrame = 0 } = request
  if (!Number.isInteger(frameCount) || frameCount < 1) {
    throw new Error(`Invalid frame count ${frameCount}`)
  }
  // Put as a negation so that NaN, which fails every comparison, is refused along with zero and
  // negative rates.
  if (!(frameRate > 0)) throw new Error(`Invalid frame rate ${frameRate}`)
  if (!Number.isInteger(startFrame) || startFrame < 0) {
    throw new Error(`Invalid start frame ${startFrame}`)
  }
}
