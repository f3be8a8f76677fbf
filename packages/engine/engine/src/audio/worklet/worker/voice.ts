/*
 * Holds the state of one voice and applies the messages that change it. Chunks are kept sorted by
 * start frame, which `coveredUntil` needs to find the first gap in one pass. The coverage edges
 * and the required end say where sound is due, apart from what the queue really holds, so that the
 * two can be compared. A silence is opened by the player but can be closed from here, by a rebase
 * or an end.
 */
import type { VoiceMessage } from '../messages.ts'
import { createTraceRing, TRACE } from './trace-ring.ts'
import type { TraceRing } from './trace-ring.ts'

/** What one voice has to play, and from when to when it must sound. */

export type Chunk = { startFrame: number; frameCount: number; channels: Float32Array[] }

/**
 * All frames count on the clock of the audio context, and each end is the first frame after the
 * span.
 */
export type Voice = {
  index: number
  port?: MessagePort
  trace: TraceRing
  /** By start frame. */
  queue: Chunk[]
  hasEnded: boolean
  coverageStartFrame: number
  coverageEndFrame: number
  requiredEndFrame: number
  /** What ends before this frame may be forgotten. */
  releasedFrame: number
  silence?: { frames: number; hasLateChunk: boolean }
}

export type SilenceEnd = 'late_chunk' | 'starved' | 'ended'

const TRACE_RECORDS = 256
/**
 * A record holds the position in this list, so the order must match the enum declared for
 * SILENCE_END.
 */
const SILENCE_ENDS: readonly SilenceEnd[] = ['late_chunk', 'starved', 'ended']

export const endOf = ({ startFrame, frameCount }: Chunk): number => startFrame + frameCount

/**
 * The edges start so that any chunk moves them: the start at Infinity, the end at 0. A release at
 * -Infinity lets nothing be forgotten yet.
 */
export const createVoice = (index: number): Voice => ({
  index,
  trace: createTraceRing(TRACE_RECORDS),
  queue: [],
  hasEnded: false,
  coverageStartFrame: Infinity,
  coverageEndFrame: 0,
  requiredEndFrame: 0,
  releasedFrame: -Infinity,
})

/**
 * Does nothing where no silence is open, so callers need not check.
 */
export const endSilence = (voice: Voice, cause: SilenceEnd, frame: number): void => {
  if (!voice.silence) return
  const { frames } = voice.silence
  voice.trace.write(TRACE.silenceEnd, frame, voice.index, frames, SILENCE_ENDS.indexOf(cause))
  voice.silence = undefined
}

/** The first frame from `from` on that the queue does not cover. */
export const coveredUntil = ({ queue }: Voice, from: number): number => {
  let frame = from
  for (const chunk of queue) {
    // The queue is sorted, so no later chunk can close this gap. With chunks 200 to 700 and 700 to
    // 1000, 300 gives 1000 and 100 gives 100.
    if (chunk.startFrame > frame) break
    frame = Math.max(frame, endOf(chunk))
  }
  return frame
}

/**
 * Cuts a chunk to a span and shifts it by `delta`. An empty cut gives an empty list, which
 * `flatMap` drops; the samples are views on the same memory.
 */
const part = (chunk: Chunk, from: number, to: number, delta: number): Chunk[] => {
  const startFrame = Math.max(chunk.startFrame, from)
  const end = Math.min(endOf(chunk), to)
  if (end <= startFrame) return []
  const offset = startFrame - chunk.startFrame
  const channels = chunk.channels.map((samples) =>
    samples.subarray(offset, offset + end - startFrame),
  )
  return [{ startFrame: startFrame + delta, frameCount: end - startFrame, channels }]
}

const inOrder = (chunks: Chunk[]): Chunk[] => chunks.toSorted((a, b) => a.startFrame - b.startFrame)

type MessageOf<Type> = Extract<VoiceMessage, { type: Type }>

const addChunk = (voice: Voice, message: MessageOf<'chunk'>, frame: number): void => {
  const { startFrame, frameCount, requiredEndFrame } = message
  const channels = message.channels.map((samples) => new Float32Array(samples))
  voice.queue = inOrder([...voice.queue, { startFrame, frameCount, channels }])
  voice.coverageStartFrame = Math.min(voice.coverageStartFrame, startFrame)
  voice.coverageEndFrame = Math.max(voice.coverageEndFrame, startFrame + frameCount)
  // A chunk without a required end leaves the earlier promise in force.
  if (requiredEndFrame !== undefined) voice.requiredEndFrame = requiredEndFrame
  if (voice.silence) voice.silence.hasLateChunk = true
  voice.trace.write(TRACE.chunkReceived, frame, voice.index, startFrame, frameCount)
}

/**
 * Moves everything from `fromFrame` on. With 800 and -100, a chunk from 500 to 1500 becomes one
 * from 700 to 1400. The part before stays where it is when the move is forward; when it is
 * backward that part is dropped, as the moved sound would run into it.
 */
const rebase = (voice: Voice, message: MessageOf<'rebase'>, frame: number): void => {
  const { fromFrame, delta, requiredEndFrame } = message
  voice.queue = inOrder(
    voice.queue.flatMap((chunk) => [
      ...(delta >= 0 ? part(chunk, -Infinity, fromFrame, 0) : []),
      ...part(chunk, fromFrame, Infinity, delta),
    ]),
  )
  const move = (edge: number): number => Math.max(edge, fromFrame) + delta
  // Infinity and 0 mean that there is no edge yet. Moving the 0 would make up coverage for a voice
  // without sound.
  if (voice.coverageStartFrame !== Infinity) {
    voice.coverageStartFrame = move(voice.coverageStartFrame)
  }
  if (voice.coverageEndFrame !== 0) voice.coverageEndFrame = move(voice.coverageEndFrame)
  voice.requiredEndFrame = requiredEndFrame
  // Set outright, unlike in a release, so it may also go back.
  voice.releasedFrame = fromFrame + delta
  endSilence(voice, 'late_chunk', frame)
}

const end = (voice: Voice, frame: number): void => {
  voice.trace.write(TRACE.endReceived, frame, voice.index)
  // Closed before the flush below, so that the end of the silence still goes out.
  endSilence(voice, 'ended', frame)
  voice.hasEnded = true
  voice.queue = []
  voice.trace.flush(voice.port)
}

/** `holdFrame` is where the whole output has been stopped, if it has. */
export const receive = (
  voice: Voice,
  message: VoiceMessage,
  frame: number,
  holdFrame: number,
): void => {
  switch (message.type) {
    case 'chunk':
      addChunk(voice, message, frame)
      break
    case 'owe':
      voice.coverageStartFrame = message.startFrame
      voice.requiredEndFrame = message.endFrame
      break
    case 'rebase':
      rebase(voice, message, frame)
      break
    case 'release':
      // Sound from the hold on is kept, since it has not been heard and a play may bring it back.
      // The released frame does not go back here.
      voice.releasedFrame = Math.max(voice.releasedFrame, Math.min(message.beforeFrame, holdFrame))
      break
    case 'end':
      end(voice, frame)
      break
  }
}
