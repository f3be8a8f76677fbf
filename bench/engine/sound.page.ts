/*
 * Times the offline mix of a minute of stereo sound, once at its own speed and once stretched. The
 * mix builds a plan with a single item, renders it piece by piece to the end and throws the sound
 * away, so that only the rendering is measured. It is exported because the waveform benchmark uses
 * it as a yardstick.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'

import { openAudioAsset } from '../../packages/engine/engine/src/containers/index.ts'
import {
  addAudioPlanItem,
  closeOfflineAudio,
  emptyAudioPlan,
  offlineAudioFormat,
  planOfflineAudio,
  renderVoicesOffline,
} from '../../packages/engine/engine/src/index.ts'
import type { AudioSampleSource } from '../../packages/engine/engine/src/index.ts'
import { freshSource, secondsOf } from './comparing.page.ts'
import type { Plan } from './plan.page.ts'

const RATE = 48_000
const SOURCE_SECONDS = 60

export const mix = async (
  source: AudioSampleSource,
  speed: number,
  sourceTicks = SOURCE_SECONDS * TICKS_PER_SECOND,
): Promise<void> => {
  // Speed shortens the item on the timeline: 60 seconds of source at 1.25 last 48.
  const endTicks = sourceTicks / speed
  const plan = addAudioPlanItem(emptyAudioPlan(), {
    id: 'song',
    source,
    timelineStartTicks: 0,
    durationTicks: endTicks,
    sourceStartTicks: 0,
    speed,
  })
  const format = offlineAudioFormat({ sampleRate: RATE, numberOfChannels: 2 })
  const offline = planOfflineAudio(format, plan, { startTicks: 0, endTicks })
  // The loop relies on each render to move nextFrame forward. A failure comes back as a value, so
  // it has to be thrown here to end the run.
  while (offline.nextFrame < offline.frameCount) {
    const { error } = await renderVoicesOffline(offline, RATE)
    if (error) throw error
  }
  closeOfflineAudio(offline)
}

export const measureMixing = async ({ urls }: Plan): Promise<string[]> => {
  const file = freshSource(urls.song)
  const source = await openAudioAsset({ assetId: 'song', key: file.id, source: file })
  const lines: string[] = []
  for (const [name, speed] of [
    ['plain', 1],
    ['stretched', 1.25],
  ] as const) {
    // The better of two runs counts, which keeps one-time costs of the first out of the result.
    const seconds = Math.min(
      await secondsOf(() => mix(source, speed)),
      await secondsOf(() => mix(source, speed)),
    )
    // The result is timeline time over elapsed time: the 48 stretched seconds mixed in half a
    // second give 96.
    const times = SOURCE_SECONDS / speed / seconds
    lines.push(`mixing a minute of ${name} stereo: ${times.toFixed(0)} times real time`)
  }
  return lines
}
