/*
 * Turns decoder output into planar samples with a start in ticks, and queues them for processing.
 * A queue trims each added sound to its span, puts silence where the file has a hole, and hands
 * out joined stretches on request. Silence is kept as a bare frame count without samples, which is
 * why the total and the held frames are counted apart. Pieces leave in the order they were added,
 * so sounds must be added in the order of time.
 */
import { microsecondsToTicks, TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import type { AudioSampleSource } from '../../containers/index.ts'
import { SMALLEST_HOLE_TICKS } from '../decoding/decode-packets.ts'
import { emptyChannels, MOST_OUTPUT_FRAMES } from '../dsp/index.ts'
import type { Channels } from '../dsp/index.ts'

class AudioChannelMismatchError extends Error {
  override readonly name = 'AudioChannelMismatchError'

  constructor(source: AudioSampleSource, decoded: number) {
    super(`Audio of ${source.id} declares ${source.channels} channel(s) but decodes to ${decoded}`)
  }
}

export type DecodedSound = { startTicks: Tick; sampleRate: number; channels: Channels }

/**
 * All channels are taken to be as long as the first; without channels the length is 0.
 */
const framesOf = ({ channels }: { channels: Channels }): number => channels[0]?.length ?? 0

export const endTicksOf = (sound: DecodedSound): Tick =>
  sound.startTicks + (framesOf(sound) * TICKS_PER_SECOND) / sound.sampleRate

/**
 * Takes over the AudioData: it is closed on success, on a channel mismatch and on a failed copy,
 * so the caller must not use it afterwards.
 */
export const takeDecodedSound = (
  audio: AudioData,
  source: AudioSampleSource,
  biasTicks: Tick,
): DecodedSound => {
  const { numberOfChannels, numberOfFrames, sampleRate, timestamp } = audio
  try {
    if (numberOfChannels !== source.channels) {
      throw new AudioChannelMismatchError(source, numberOfChannels)
    }
    const channels = emptyChannels(numberOfChannels, numberOfFrames)
    channels.forEach((samples, planeIndex) => {
      audio.copyTo(samples, { planeIndex, format: 'f32-planar' })
    })
    // The decoder's timestamp is in microseconds and still contains the bias, which is taken off
    // after conversion.
    return { startTicks: microsecondsToTicks(timestamp) - biasTicks, sampleRate, channels }
  } finally {
    audio.close()
  }
}

/** The part of a decoded sound inside a span, cut at the nearest frames. */
const trimDecodedAudio = (
  sound: DecodedSound,
  fromTicks: Tick,
  toTicks: Tick,
): DecodedSound | undefined => {
  const { startTicks, sampleRate, channels } = sound
  const frameOf = (ticks: Tick): number =>
    Math.round(((ticks - startTicks) * sampleRate) / TICKS_PER_SECOND)
  // For a sound of 48000 frames at 48 kHz that starts at 0, a span from 0.5 s to 2 s gives frames
  // 24000 to 48000. The start is then computed again from the rounded frame, and the channels are
  // views on the same memory, not copies.
  const from = Math.max(0, frameOf(fromTicks))
  const to = Math.min(framesOf(sound), frameOf(toTicks))
  // A sound wholly outside the span, or one that rounds to no frames, is dropped.
  if (to <= from) return undefined
  return {
    startTicks: startTicks + (from * TICKS_PER_SECOND) / sampleRate,
    sampleRate,
    channels: channels.map((samples) => samples.subarray(from, to)),
  }
}

/** Decoded sound that waits to be processed, with the holes of the file as silence. */
export type SoundQueue = {
  add(sound: DecodedSound): void
  /** Up to about so many frames; undefined when nothing waits. */
  take(mostFrames: number): Channels | undefined
  readonly frames: number
  /** Those that are more than silence, and so take memory. */
  readonly heldFrames: number
}

type Piece = { frames: number; channels?: Channels }

export const createSoundQueue = (
  span: { fromTicks: Tick; toTicks: Tick },
  channelCount: number,
): SoundQueue => {
  const pieces: Piece[] = []
  /** Where the sound so far ends, packets that overlap in the file included. */
  let endTicks = span.fromTicks
  let frames = 0
  let heldFrames = 0

  const push = (piece: Piece, sampleRate: number): void => {
    if (piece.frames <= 0) return
    pieces.push(piece)
    // The end moves by what was queued, not to the sound's own end. If two packets overlap by 24
    // frames, both are queued whole and the end runs 24 frames ahead, so a later hole of 100
    // frames is filled with 76 at most.
    endTicks += (piece.frames * TICKS_PER_SECOND) / sampleRate
    frames += piece.frames
    if (piece.channels) heldFrames += piece.frames
  }

  const join = (taken: readonly Piece[], length: number): Channels => {
    const joined = emptyChannels(channelCount, length)
    let at = 0
    for (const piece of taken) {
      // A silent piece writes nothing and just moves the place for the next one.
      piece.channels?.forEach((samples, channel) => joined[channel]!.set(samples, at))
      at += piece.frames
    }
    return joined
  }

  return {
    add(sound) {
      const trimmed = trimDecodedAudio(sound, span.fromTicks, span.toTicks)
      if (!trimmed) return
      const { sampleRate, channels } = trimmed
      const hole = trimmed.startTicks - endTicks
      // Smaller holes and overlaps add no silence; the sound follows directly on the last.
      if (hole > SMALLEST_HOLE_TICKS) {
        push({ frames: Math.round((hole * sampleRate) / TICKS_PER_SECOND) }, sampleRate)
      }
      push({ frames: framesOf(trimmed), channels }, sampleRate)
    },
    take(mostFrames) {
      const taken: Piece[] = []
      let length = 0
      // Silence is split to fit, but a sound piece is taken whole, so the result can exceed the
      // request. Asked for 1000 frames, a sound of 1024 gives 1024, while a silence of 3000 gives
      // 1000 and leaves 2000 waiting.
      while (length < mostFrames && pieces[0]) {
        const [piece] = pieces
        const isLongSilence = !piece.channels && piece.frames > mostFrames - length
        if (isLongSilence) {
          const part = mostFrames - length
          // Shortens the piece that stays at the head of the queue. Held frames do not change, as
          // silence never counted there.
          piece.frames -= part
          taken.push({ frames: part })
          length += part
        } else {
          pieces.shift()
          taken.push(piece)
          length += piece.frames
          if (piece.channels) heldFrames -= piece.frames
        }
      }
      frames -= length
      return length === 0 ? undefined : join(taken, length)
    },
    get frames() {
      return frames
    },
    get heldFrames() {
      return heldFrames
    },
  }
}

export { MOST_OUTPUT_FRAMES as BATCH_FRAMES }
