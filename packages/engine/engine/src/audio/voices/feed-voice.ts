/*
 * Turns a voice's demand for packets into decoded sound. A step starts once the source hands over
 * the demanded chunks: the demand is cleared, nextSampleIndex moves past them and pendingDecode
 * stays set until the step settles. Decoder output arrives by callback, joins the voice's queue
 * and goes on to processing. Since the voice can be replaced during a wait, what runs afterwards
 * checks that it is still current.
 */
import type { Tick } from '@kavrix/editor-document'

import type { AudioChunk } from '../../containers/index.ts'
import { decodePackets, whenQueueEmpty } from '../decoding/decode-packets.ts'
import { createWorkerAudioDecoder } from '../decoding/worker-audio-decoder.ts'
import type { WorkerAudioDecoder } from '../decoding/worker-audio-decoder.ts'
import type { AudioRuntime } from '../runtime/audio-runtime.ts'
import type { AudioVoice } from './audio-voice.ts'
import { takeDecodedSound } from './decoded-sound.ts'
import { processVoiceAudio } from './process-voice.ts'
import { coversLead, secondsUntil, timelineTicksOfPacket } from './voice-coverage.ts'
import { matchDecodedRate } from './voice-dsp.ts'
import {
  failAudioVoice,
  isCurrentVoice,
  isFinalReadError,
  markEnded,
  releaseStep,
} from './voice-life-cycle.ts'

const READ_RETRY_MS = 250

const openDecoder = (runtime: AudioRuntime, voice: AudioVoice): WorkerAudioDecoder => {
  const { source } = voice.item
  const decoder = createWorkerAudioDecoder({
    output: (audio) => {
      // Sound can still arrive after the voice was replaced or its decoder dropped. Nobody takes
      // it over then, so it has to be closed here to free its memory.
      if (!isCurrentVoice(runtime, voice) || voice.decoder !== decoder) {
        audio.close()
        return
      }
      runtime.decodedChunks += 1
      try {
        const sound = takeDecodedSound(audio, source, voice.span.decodeBiasTicks)
        // This must come before any sound is processed, because the resampler is no longer
        // exchanged once it holds input or has given output.
        matchDecodedRate(voice.dsp, sound.sampleRate)
        voice.decoded.add(sound)
        processVoiceAudio(runtime, voice, false)
      } catch (error) {
        failAudioVoice(runtime, voice, error as Error)
      }
    },
    error: (error) => failAudioVoice(runtime, voice, error),
  })
  decoder.configure(source.decoderConfig)
  return decoder
}

export const hasPacketsLeft = ({ item, span, nextSampleIndex }: AudioVoice): boolean => {
  const next = item.source.sampleAt(nextSampleIndex)
  return next !== undefined && next.timestampTicks < span.sourceMaxTicks
}

const decodeStep = async (
  runtime: AudioRuntime,
  voice: AudioVoice,
  chunks: readonly AudioChunk[],
): Promise<void> => {
  const decoder = (voice.decoder ??= openDecoder(runtime, voice))
  await decodePackets(
    decoder,
    voice.item.source,
    chunks,
    voice.span.decodeBiasTicks,
    voice.packetPlace,
  )
  // nextSampleIndex already points past these chunks, as the caller moves it before the step
  // starts, so this tells whether another step will follow.
  const isExhausted = !hasPacketsLeft(voice)
  // After the last packet a flush brings out the sound that the decoder still holds back. Between
  // steps it is enough that its queue runs empty.
  if (isExhausted) await decoder.flush()
  else await whenQueueEmpty(decoder)
  if (!isCurrentVoice(runtime, voice) || voice.decoder !== decoder) return
  if (isExhausted) markEnded(runtime, voice)
  processVoiceAudio(runtime, voice, isExhausted)
}

/** A read that failed is tried again only when it is asked for, and a hidden page draws nothing. */
const askAgain = (runtime: AudioRuntime, voice: AudioVoice): void => {
  // Only one timer runs at a time: failures that come while it is pending add no further update.
  voice.readRetry ??= setTimeout(() => {
    voice.readRetry = undefined
    runtime.requestUpdate()
  }, READ_RETRY_MS)
}

/** Fetches the packets that a voice has asked for, and decodes them once they are there. */
export const feedVoiceDecoder = (runtime: AudioRuntime, voice: AudioVoice, ticks: Tick): void => {
  const { sampleDemand, item } = voice
  if (!sampleDemand || voice.ended || voice.hasFailed) return
  const now = runtime.output.now()
  const { start, end } = sampleDemand
  const playsAt = timelineTicksOfPacket(voice, start) ?? ticks
  // With the lead covered, the read may take until its first packet plays: a packet 2 seconds
  // after the position is due at now + 2000 ms. Otherwise, or when the packet is unknown, it is
  // due at once.
  const due = coversLead(runtime, voice, ticks) ? now + secondsUntil(ticks, playsAt) * 1000 : now
  const { chunks, error } = item.source.requestSamples(runtime.reads, start, end, now, due)
  voice.readError = error
  if (error && isFinalReadError(error)) {
    releaseStep(voice)
    voice.hasFailed = true
    runtime.requestUpdate()
  } else if (error) {
    askAgain(runtime, voice)
  }
  // After anything but a final error the demand is still set here, so the next call asks for the
  // same samples again.
  if (!chunks) return
  voice.sampleDemand = undefined
  voice.nextSampleIndex = end
  voice.pendingDecode = true
  decodeStep(runtime, voice, chunks).then(
    () => {
      if (!isCurrentVoice(runtime, voice)) return
      releaseStep(voice)
      runtime.requestUpdate()
    },
    (reason: unknown) => {
      const failure = reason instanceof Error ? reason : new Error(String(reason))
      failAudioVoice(runtime, voice, failure)
    },
  )
}
