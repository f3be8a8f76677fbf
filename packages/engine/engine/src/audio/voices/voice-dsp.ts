import { TICKS_PER_SECOND } from '@kavrix/editor-document'

import {
  createResampler,
  createStretcher,
  endOf,
  resampleAudio,
  stretchAudio,
} from '../dsp/index.ts'
import type { Channels, Resampler, Stretcher } from '../dsp/index.ts'
import type { AudioPlanItem } from '../plan/audio-plan.ts'
import type { AudioItemSpan } from './item-span.ts'

/** Brings an item's sound to the output's rate and to its speed. */
export type VoiceDsp = {
  /** Of the decoded sound. */
  sourceRate: number
  resampler: Resampler
  stretcher?: Stretcher
}

export const createVoiceDsp = (
  item: AudioPlanItem,
  span: AudioItemSpan,
  rate: number,
): VoiceDsp => {
  const { source, speed, preservePitch } = item
  const channels = Math.max(1, source.channels)
  const isStretched = preservePitch && speed !== 1
  const sourceSeconds = (span.sourceMaxTicks - span.startSourceTicks) / TICKS_PER_SECOND
  const resampler = createResampler({
    sourceRate: source.sampleRate * (isStretched ? 1 : speed),
    targetRate: rate,
    channels,
    outputFrames: isStretched ? Math.round(sourceSeconds * rate) : span.frameCount,
  })
  const dsp = { sourceRate: source.sampleRate, resampler }
  if (!isStretched) return dsp
  return { ...dsp, stretcher: createStretcher(rate, channels, speed, span.frameCount) }
}

/** Some streams decode to another rate than they declare, which shows before the first sound. */
export const matchDecodedRate = (dsp: VoiceDsp, decodedRate: number): void => {
  const { resampler, sourceRate } = dsp
  const isUsed = resampler.nextOutput > 0 || endOf(resampler.pending) > 0
  if (decodedRate === sourceRate || isUsed) return
  dsp.sourceRate = decodedRate
  dsp.resampler = createResampler({
    sourceRate: (resampler.sourceRate * decodedRate) / sourceRate,
    targetRate: resampler.targetRate,
    channels: resampler.pending.channels.length,
    outputFrames: resampler.outputFrames,
  })
}

/** Lets the sound end with its source frames so far and `waiting` more; gives its new length. */
export const endVoiceDsp = ({ resampler, stretcher }: VoiceDsp, waiting: number): number => {
  const { sourceRate, targetRate } = resampler
  const sourceFrames = endOf(resampler.pending) + waiting
  const reachable = sourceFrames === 0 ? 0 : Math.floor((sourceFrames * targetRate) / sourceRate)
  resampler.outputFrames = Math.min(resampler.outputFrames, reachable)
  if (!stretcher) return resampler.outputFrames
  const stretched = Math.floor(resampler.outputFrames / stretcher.speed)
  stretcher.outputFrames = Math.min(stretcher.outputFrames, stretched)
  return stretcher.outputFrames
}

const lengthOf = (channels: Channels): number => channels[0]!.length

/** Gives output a batch at a time, until the input given so far is used up. */
export function* runVoiceDsp(
  { resampler, stretcher }: VoiceDsp,
  input: Channels,
  isFinal: boolean,
): Generator<void | Channels, void> {
  let pending = input
  let hasMore = true
  while (hasMore) {
    const resampled: Channels = yield* resampleAudio(resampler, pending, isFinal)
    pending = []
    hasMore = lengthOf(resampled) > 0
    if (!stretcher) {
      if (hasMore) yield resampled
      continue
    }
    const isResampled = resampler.nextOutput >= resampler.outputFrames
    let stretched: Channels = yield* stretchAudio(stretcher, resampled, isFinal && isResampled)
    while (lengthOf(stretched) > 0) {
      yield stretched
      stretched = yield* stretchAudio(stretcher, [], isFinal && isResampled)
    }
  }
}
