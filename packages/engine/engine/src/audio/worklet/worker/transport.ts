/*
 * Keeps the voices by index and decides once per block how loud the whole output is. Messages
 * enter through `handle`, which passes them to a voice or changes what is owed. The first
 * processor to ask for the gains of a block sets off the search for starvation, and the others get
 * the same answer. A hold that is found there lasts until the next play, which turns it into a
 * fade in.
 */
import type { TransportMessage } from '../messages.ts'
import { fillGains } from './output-fade.ts'
import type { OutputFade } from './output-fade.ts'
import { createTraceRing, TRACE } from './trace-ring.ts'
import { coveredUntil, createVoice, receive } from './voice.ts'
import type { Voice } from './voice.ts'

/**
 * Watches that every voice has the sound it owes. Where one runs out, the whole output fades to
 * silence just before, and stays silent until the page says play: a pause in place of a click.
 */

const TRACE_RECORDS = 64

export type Transport = {
  port: MessagePort | undefined
  handle(message: TransportMessage, frame: number): void
  voiceOf(index: number): Voice
  /** The frame up to which a voice must sound. */
  requiredEndOf(voice: Voice): number
  /** The gains of a block, the same for all voices; undefined where all are 1. */
  gains(blockStart: number, length: number): Float32Array | undefined
  notePlayed(): void
}

type Starvation = { frame: number; voiceIndex: number }

/** Where the first voice runs out of the sound that it owes. */
const findStarvation = (
  voices: Iterable<Voice>,
  blockStart: number,
  requiredEndOf: (voice: Voice) => number,
): Starvation | undefined => {
  let earliest: Starvation | undefined
  for (const voice of voices) {
    if (voice.hasEnded) continue
    // Nothing is owed before the coverage starts. A new voice starts at Infinity, so it cannot
    // starve until a message gives it a start.
    const from = Math.max(blockStart, voice.coverageStartFrame)
    const frame = coveredUntil(voice, from)
    const isStarving = frame < requiredEndOf(voice)
    // On a tie the voice that comes first in the map is named.
    if (isStarving && (!earliest || frame < earliest.frame)) {
      earliest = { frame, voiceIndex: voice.index }
    }
  }
  return earliest
}

export const createTransport = (): Transport => {
  const trace = createTraceRing(TRACE_RECORDS)
  const voices = new Map<number, Voice>()
  const fade: OutputFade = { rampFrames: 0 }
  let port: MessagePort | undefined
  let sequence = 0
  /** Nothing is owed before the first play. */
  let owedUntil = 0
  // Infinity means that no wake is asked for.
  let wakeFrame = Infinity
  let knownBlock: number | undefined
  let buffer = new Float32Array(0)
  let known: Float32Array | undefined

  const voiceOf = (index: number): Voice => {
    // The player and the messages may come in either order; whichever is first creates the voice
    // that both then share.
    const voice = voices.get(index) ?? createVoice(index)
    voices.set(index, voice)
    return voice
  }

  // The end is the later of what was sent and what was promised, cut by a stop. A hold with a fade
  // cuts it too, so the planned pause is not counted as missing sound. A hold without a fade cuts
  // nothing, and the missing frames are still tracked as silence.
  const requiredEndOf = ({ coverageEndFrame, requiredEndFrame }: Voice): number => {
    const { hold } = fade
    const isFading = hold !== undefined && hold.fadeFrame < hold.holdFrame
    return Math.min(
      Math.max(coverageEndFrame, requiredEndFrame),
      owedUntil,
      isFading ? hold.holdFrame : Infinity,
    )
  }

  const holdBeforeStarvation = (blockStart: number, blockEnd: number): void => {
    const starvation = findStarvation(voices.values(), blockStart, requiredEndOf)
    // Waits until the block in which the fade must begin. With a ramp of 480 and sound up to 2400,
    // that is the block holding frame 1920.
    if (!starvation || starvation.frame - fade.rampFrames >= blockEnd) return
    const { frame, voiceIndex } = starvation
    // Where less than a ramp is left, the fade is shorter: found at 2304 with sound up to 2400, it
    // takes 96 frames. With nothing left it has no length.
    const fadeFrame = Math.min(frame, Math.max(blockStart, frame - fade.rampFrames))
    fade.hold = { holdFrame: frame, fadeFrame }
    trace.write(TRACE.hold, blockStart, voiceIndex, frame, frame - fadeFrame)
    trace.flush(port)
    // The sequence is that of the last play, which tells the page which play starved.
    port?.postMessage({ type: 'starved', frame, voiceIndex, sequence })
  }

  const computeGains = (blockStart: number, length: number): Float32Array | undefined => {
    const blockEnd = blockStart + length
    // Told once, in the first block that reaches past the wake frame, since the frame is cleared
    // first.
    if (blockEnd > wakeFrame) {
      wakeFrame = Infinity
      port?.postMessage({ type: 'woken' })
    }
    // While a hold stands no other is looked for, so its frame stays fixed until play.
    if (!fade.hold) holdBeforeStarvation(blockStart, blockEnd)
    const { resumeFrame = Infinity, rampFrames } = fade
    // Once the fade in is over, later blocks can return undefined and skip the multiplication.
    if (blockStart >= resumeFrame + rampFrames) fade.resumeFrame = undefined
    if (!fade.hold && fade.resumeFrame === undefined) return undefined
    // One array serves all blocks, so a result is valid only until the next block is computed.
    if (buffer.length !== length) buffer = new Float32Array(length)
    fillGains(buffer, fade, blockStart)
    return buffer
  }

  const play = (message: Extract<TransportMessage, { type: 'play' }>, frame: number): void => {
    sequence = message.sequence
    fade.rampFrames = message.rampFrames
    owedUntil = Infinity
    // Without a hold the output is already sounding, so a play changes only the ramp, the sequence
    // and what is owed.
    if (!fade.hold) return
    trace.write(TRACE.resume, frame, message.frame, message.frame - fade.hold.holdFrame)
    fade.hold = undefined
    fade.resumeFrame = message.frame
  }

  return {
    get port() {
      return port
    },
    set port(value) {
      port = value
    },
    voiceOf,
    requiredEndOf,
    handle(message, frame) {
      if (message.type === 'voice') {
        const voice = voiceOf(message.voiceIndex)
        receive(voice, message.message, frame, fade.hold?.holdFrame ?? Infinity)
        // The index is free again for a new voice. The player still holds the old object and stops
        // by its `hasEnded`.
        if (voice.hasEnded) voices.delete(voice.index)
        return
      }
      // Gains computed before this message may no longer hold for the block.
      knownBlock = undefined
      if (message.type === 'play') play(message, frame)
      if (message.type === 'stop') owedUntil = message.frame
      if (message.type === 'wake') wakeFrame = message.frame
    },
    gains(blockStart, length) {
      // Keyed by the start alone, so all processors must arrive at the same start for a block.
      if (knownBlock !== blockStart) {
        known = computeGains(blockStart, length)
        knownBlock = blockStart
      }
      return known
    },
    notePlayed: () => port?.postMessage({ type: 'played' }),
  }
}
