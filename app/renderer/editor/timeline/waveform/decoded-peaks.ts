/*
 * Measures the waveform of an opened sound by rendering it offline, a few seconds at a time. Each
 * block goes straight into the peak meter, so the rendered sound is never held whole.
 */
import { ticksToSeconds } from '@kavrix/editor-document'
import {
  addAudioPlanItem,
  type AudioSampleSource,
  closeOfflineAudio,
  emptyAudioPlan,
  planOfflineAudio,
  renderVoicesOffline,
} from '@kavrix/engine'

import { createPeakMeter, peakBucketCount, type Wave } from './peaks.ts'

const BLOCK_SECONDS = 4

export async function decodedAudioPeaks(
  source: AudioSampleSource,
  signal: AbortSignal,
): Promise<Wave> {
  const { durationTicks, sampleRate, channels } = source
  const whole = addAudioPlanItem(emptyAudioPlan(), {
    id: 'waveform',
    source,
    timelineStartTicks: 0,
    sourceStartTicks: 0,
    durationTicks,
  })
  const format = { sampleRate, channels: Math.min(2, channels) }
  const render = planOfflineAudio(format, whole, { startTicks: 0, endTicks: durationTicks })
  const seconds = ticksToSeconds(durationTicks)
  const meter = createPeakMeter(render.frameCount, peakBucketCount(seconds))
  try {
    while (render.nextFrame < render.frameCount) {
      const block = await renderVoicesOffline(render, BLOCK_SECONDS * sampleRate, { signal })
      // Comes before the error check, so an abort surfaces as an abort.
      signal.throwIfAborted()
      if (!block.channels) throw block.error
      // Only the first channel is measured, even when two are rendered.
      meter.add(block.channels[0]!)
    }
  } finally {
    closeOfflineAudio(render)
  }
  // Derived from the real bucket count, which is capped: 2000 s give 100,000 buckets, so 50 per
  // second.
  return { peaks: meter.amplitudes, peaksPerSecond: meter.amplitudes.length / seconds }
}
