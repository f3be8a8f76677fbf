/*
 * Registers two processors that work on one transport. In each block the player of a voice drops
 * old chunks, copies the rest to its output, applies the common gains and then compares what was
 * covered with what was required. Missing frames open a silence on the voice, which stays open
 * over the blocks until the sound is back, no more is required, or a message ends it. The
 * transport's own processor takes in all messages and asks for the gains even where no player
 * does.
 */
import { TRACE } from './trace-ring.ts'
import type { Transport } from './transport.ts'
import { coveredUntil, endOf, endSilence } from './voice.ts'
import type { Voice } from './voice.ts'

/** Plays the chunks of one voice at their exact frames, and notices where they are missing. */

const BLOCK_FRAMES = 128
/**
 * At 128 frames a block this is every 12,288 frames.
 */
const BLOCKS_PER_FLUSH = 96

/**
 * Copies the overlap of each chunk with the block. For a block 128 to 256 and a chunk from 200,
 * the chunk's first 56 samples land at 72. Samples are set, not added, so where chunks overlap the
 * one that starts later wins.
 */
const mixQueue = (voice: Voice, output: Float32Array[], start: number, transport: Transport) => {
  const end = start + (output[0]?.length ?? BLOCK_FRAMES)
  for (const chunk of voice.queue) {
    const from = Math.max(start, chunk.startFrame)
    const to = Math.min(end, endOf(chunk))
    if (to <= from) continue
    output.forEach((samples, channel) => {
      // A chunk with fewer channels than the output repeats its last one.
      const source = chunk.channels[Math.min(channel, chunk.channels.length - 1)]!
      samples.set(source.subarray(from - chunk.startFrame, to - chunk.startFrame), from - start)
    })
    // This holds in the one block where the chunk's last frame falls, not in each block that it
    // spans.
    if (to === endOf(chunk)) transport.notePlayed()
  }
}

const applyGains = (output: Float32Array[], gains: Float32Array): void => {
  for (const samples of output) {
    for (let frame = 0; frame < samples.length; frame += 1) {
      samples[frame] = samples[frame]! * gains[frame]!
    }
  }
}

const beginSilence = (voice: Voice, start: number, frame: number, requiredUntil: number): void => {
  const { index: voiceIndex, trace, port } = voice
  trace.write(TRACE.silenceBegin, start, voiceIndex, frame, frame, requiredUntil)
  // Records that led up to the silence leave at once, ahead of the message about the breach.
  trace.flush(port)
  const data = { voiceIndex, atFrame: frame, coveredUntil: frame, requiredUntil }
  port?.postMessage({ type: 'trace-breach', name: 'SILENCE_BEGIN', data })
  voice.silence = { frames: 0, hasLateChunk: false }
}

/** How many frames of a span no chunk covers. */
const countUncovered = ({ queue }: Voice, from: number, to: number): number => {
  // Walks the queue by start frame, with `frame` as the end of what is accounted for. In a span 0
  // to 128 with one chunk from 100 on, 100 frames are uncovered.
  let frame = from
  let uncovered = 0
  for (const chunk of queue) {
    if (endOf(chunk) <= frame || chunk.startFrame >= to) continue
    uncovered += Math.max(0, chunk.startFrame - frame)
    frame = endOf(chunk)
  }
  return uncovered + Math.max(0, to - frame)
}

/**
 * Opens, extends or closes the silence of a voice for one block, looking only at the part of it
 * that must sound.
 */
const trackSilence = (voice: Voice, start: number, end: number, requiredEnd: number): void => {
  const from = Math.max(start, voice.coverageStartFrame)
  const to = Math.min(end, requiredEnd)
  if (to <= from) {
    // Past the required end an open silence is over; before the coverage starts it is left as it
    // is.
    if (start >= requiredEnd) endSilence(voice, 'starved', start)
    return
  }
  const uncovered = countUncovered(voice, from, to)
  if (uncovered === 0) {
    // The cause depends on whether a chunk came in while the silence was open.
    endSilence(voice, voice.silence?.hasLateChunk ? 'late_chunk' : 'starved', start)
    return
  }
  if (!voice.silence) beginSilence(voice, start, coveredUntil(voice, from), requiredEnd)
  voice.silence!.frames += uncovered
}

export const registerVoicePlayer = (name: string, transport: Transport): void => {
  registerProcessor(
    name,
    class extends AudioWorkletProcessor {
      readonly #voice: Voice
      #blocks = 0
      #lastEnd = 0

      constructor({ processorOptions }: { processorOptions?: { voiceIndex: number } }) {
        super()
        this.#voice = transport.voiceOf(processorOptions!.voiceIndex)
        // The voice needs the port to send its records; until now they have stayed in its ring.
        this.#voice.port = this.port
      }

      process(_inputs: Float32Array[][], outputs: Float32Array[][]): boolean {
        const voice = this.#voice
        if (voice.hasEnded) return false
        const output = outputs[0] ?? []
        const length = output[0]?.length ?? BLOCK_FRAMES
        const start = Math.max(currentFrame, this.#lastEnd)
        // The first block has no predecessor, so a late start of the node is no gap.
        if (this.#blocks > 0 && start > this.#lastEnd) {
          voice.trace.write(TRACE.renderGap, start, voice.index, start, start - this.#lastEnd)
          voice.trace.flush(voice.port)
        }
        this.#lastEnd = start + length
        // A chunk goes only when it is both past and released, because a rebase may still move
        // sound that has been played.
        const forgotten = Math.min(start, voice.releasedFrame)
        while (voice.queue[0] && endOf(voice.queue[0]) <= forgotten) voice.queue.shift()
        mixQueue(voice, output, start, transport)
        // Must come after the mixing, as it scales the samples in place, and before
        // `requiredEndOf`, as it may set the hold that shortens what is required.
        const gains = transport.gains(start, length)
        if (gains) applyGains(output, gains)
        trackSilence(voice, start, start + length, transport.requiredEndOf(voice))
        this.#blocks += 1
        if (this.#blocks % BLOCKS_PER_FLUSH === 0) voice.trace.flush(voice.port)
        return true
      }
    },
  )
}

/** A silent node that runs in every block, so that starvation is seen while no voice plays. */
export const registerTransport = (name: string, transport: Transport): void => {
  registerProcessor(
    name,
    class extends AudioWorkletProcessor {
      #lastEnd = 0

      constructor() {
        super()
        transport.port = this.port
        this.port.onmessage = ({ data }) => transport.handle(data, currentFrame)
      }

      process(_inputs: Float32Array[][], outputs: Float32Array[][]): boolean {
        const length = outputs[0]?.[0]?.length ?? BLOCK_FRAMES
        // The same reckoning as in the players, so that the gains are shared for the block.
        const start = Math.max(currentFrame, this.#lastEnd)
        this.#lastEnd = start + length
        // Called for what it sets off, the search for starvation and the wake; the gains
        // themselves are not needed here.
        transport.gains(start, length)
        return true
      }
    },
  )
}
