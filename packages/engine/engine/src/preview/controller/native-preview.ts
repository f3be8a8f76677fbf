import type { Tick } from '@kavrix/editor-document'

import type { EngineCapabilityIssue } from '../../opening/index.ts'
import type { CompositionSnapshot } from '../../planning/index.ts'
import type { PictureResult, PreviewIssue } from '../intent/index.ts'

/** Hands out a new snapshot object for every change, and the same one otherwise. */
export type PreviewSource = {
  getSnapshot: () => CompositionSnapshot
  getRevision: () => number
  subscribe: (listener: () => void) => () => void
}

/** One more picture of a preview. */
export type PreviewView = {
  output: HTMLCanvasElement | OffscreenCanvas
  getSnapshot: () => CompositionSnapshot
  /** In CSS pixels; the canvas's own by default. */
  size?: { width: number; height: number }
  /** Stills are decoded in the order of their `place`. */
  time: 'playhead' | { stillTicks: Tick; place: number }
}

export type PreviewCallbacks = {
  onErrors?: (issues: readonly PreviewIssue[]) => void
  onViewDrawn?: (view: PreviewView, result: PictureResult) => void
}

/** Four bytes a pixel, top row first. */
export type PreviewPixels = { rgba: Uint8Array<ArrayBuffer>; width: number; height: number }

export type MeasuredPlay = { from: number; to: number; frames: number; presented: Tick[] }

/** Times are in seconds. */
export type NativePreview = {
  /** Pauses there, and completes when the picture shows it. */
  seek: (seconds: number) => Promise<void>
  /** Keeps playing if it was, and does not wait. */
  jump: (seconds: number) => void
  play: () => Promise<void>
  pause: () => Promise<void>
  playFor: (seconds: number) => Promise<MeasuredPlay>
  frame: () => PreviewPixels & { time: number }
  setOutput: (canvas: HTMLCanvasElement | null) => void
  setView: (id: string, view: PreviewView | undefined) => void
  readView: (id: string) => Promise<PreviewPixels>
  /** Stops drawing until the next command. */
  inspect: () => void
  resume: () => void
  audioOutput: () => { sampleRate: number; latency: number } | undefined
  webgl: () => WebGL2RenderingContext | null
  dispose: () => void
}

export class EngineUnsupportedError extends Error {
  override readonly name = 'EngineUnsupportedError'
  readonly errors: readonly EngineCapabilityIssue[]

  constructor(errors: readonly EngineCapabilityIssue[]) {
    const lacking = errors.map(({ message }) => message).join('; ')
    super(`This browser lacks what the engine needs: ${lacking}`)
    this.errors = errors
  }
}
