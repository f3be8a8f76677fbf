import { ticksToSeconds } from '@kavrix/editor-document'
import {
  addAudioPlanItem,
  type AudioSampleSource,
  closeOfflineAudio,
  emptyAudioPlan,
  planOfflineAudio,
  renderVoicesOffline,
} from '@kavrix/engine'
import { useEffect, useState } from 'react'

import { createPeakMeter, peakBucketCount, type Wave } from './peaks.ts'
import { createSharedLoads } from './shared-loads.ts'

const BLOCK_SECONDS = 4
const decodedWaves = createSharedLoads<Wave>(64)

async function decodedAudioPeaks(source: AudioSampleSource, signal: AbortSignal): Promise<Wave> {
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
      signal.throwIfAborted()
      if (!block.channels) throw block.error
      meter.add(block.channels[0]!)
    }
  } finally {
    closeOfflineAudio(render)
  }
  return { peaks: meter.amplitudes, peaksPerSecond: meter.amplitudes.length / seconds }
}

/** The waveform of an opened sound. A sound that cannot be read has none; playback reports why. */
export function useDecodedWave(source: AudioSampleSource | undefined): Wave | undefined {
  const [, showLoaded] = useState<Wave>()
  useEffect(() => {
    if (!source) return
    const { result, release } = decodedWaves.take(source.version, (signal) =>
      decodedAudioPeaks(source, signal),
    )
    result.then(showLoaded, () => {})
    return release
  }, [source])
  return source && decodedWaves.peek(source.version)
}
