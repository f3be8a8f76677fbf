/*
 * Renders the audio plan offline and feeds it to the multiplexer as samples. The caller repeats
 * `encodeUntil` with later times; each call renders blocks until the mix has reached that time,
 * and each block is handed over in pieces of one second. The position lives in `mix.nextFrame`, so
 * a call for a time already covered does nothing. `dispose` closes the mix.
 */
import { type Tick, ticksToSeconds } from '@kavrix/editor-document'
import {
  type AudioPlan,
  closeOfflineAudio,
  offlineAudioFormat,
  planOfflineAudio,
  renderVoicesOffline,
} from '@kavrix/engine'
import { AudioSample, AudioSampleSource, type Output } from 'mediabunny'

import { AUDIO_FORMAT, type AudioCodec } from './audio-codec.ts'
import type { EncodingRun } from './encoding-run.ts'

const EXPORT_AUDIO_BLOCK_SECONDS = 8

export type AudioTrack = {
  /**
   * Encodes the sound up to a time of the timeline, in whole blocks. A fragment needs both tracks,
   * so sound that lagged would keep all the pictures in memory.
   */
  encodeUntil(ticks: Tick): Promise<void>
  dispose(): void
}

function sampleOf(channels: readonly Float32Array[], firstFrame: number): AudioSample {
  const { sampleRate, numberOfChannels } = AUDIO_FORMAT
  const frames = channels[0]!.length
  const data = new Float32Array(frames * numberOfChannels)
  // Planar data holds one whole channel after the other: with 48,000 frames the second channel
  // starts at index 48,000.
  channels.forEach((samples, channel) => data.set(samples, channel * frames))
  const timestamp = firstFrame / sampleRate
  return new AudioSample({ data, format: 'f32-planar', numberOfChannels, sampleRate, timestamp })
}

export function addAudioTrack(
  run: EncodingRun,
  output: Output,
  codec: AudioCodec,
  plan: AudioPlan,
  range: { startTicks: Tick; endTicks: Tick },
): AudioTrack {
  const { sampleRate, bitrate } = AUDIO_FORMAT
  const source = new AudioSampleSource({ codec, bitrate })
  output.addAudioTrack(source)
  const mix = planOfflineAudio(offlineAudioFormat(AUDIO_FORMAT), plan, range)

  const encodeBlock = async (): Promise<void> => {
    // Read before rendering, which moves `nextFrame` on; the timestamps of the pieces count from
    // here.
    const firstFrame = mix.nextFrame
    const frames = EXPORT_AUDIO_BLOCK_SECONDS * sampleRate
    const { channels, error } = await renderVoicesOffline(mix, frames, { signal: run.signal })
    if (error) run.fail(error)
    if (!channels) return
    // The encoder holds its caller back by the number of pieces that wait, whatever their length.
    for (let from = 0; from < channels[0]!.length && !run.signal.aborted; from += sampleRate) {
      const second = channels.map((samples) => samples.subarray(from, from + sampleRate))
      const sample = sampleOf(second, firstFrame + from)
      // The sample is closed whether or not the encoder took it.
      await run.wait(source.add(sample).finally(() => sample.close()))
    }
  }
  return {
    async encodeUntil(ticks) {
      // Limited to the length of the mix, so a time beyond its end does not keep the loop running.
      // A call for 3 seconds renders a whole block of 8, and the next one for 6 seconds finds its
      // sound already encoded.
      const wanted = Math.min(mix.frameCount, ticksToSeconds(ticks - range.startTicks) * sampleRate)
      while (mix.nextFrame < wanted && !run.signal.aborted) await encodeBlock()
    },
    dispose: () => closeOfflineAudio(mix),
  }
}
