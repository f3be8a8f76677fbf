import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import type { AudioSampleSource } from '../../containers/index.ts'
import type { PacketPlace } from '../decoding/decode-packets.ts'
import type { WorkerAudioDecoder } from '../decoding/worker-audio-decoder.ts'
import type { Channels } from '../dsp/index.ts'
import type { AudioPlan, AudioPlanItem } from '../plan/audio-plan.ts'
import type { DecodedSound, SoundQueue } from '../voices/decoded-sound.ts'
import { audioItemSpan } from '../voices/item-span.ts'
import type { AudioItemSpan } from '../voices/item-span.ts'
import type { VoiceDsp } from '../voices/voice-dsp.ts'

/** One decoder for all cuts of a source that follow each other. */
export type OfflineStream = {
  source: AudioSampleSource
  decodeBiasTicks: Tick
  nextSampleIndex: number
  /** Where the last of its entries ends in the source. */
  endTicks: Tick
  /** Outputs that an entry may still need. */
  decoded: DecodedSound[]
  packetPlace: PacketPlace
  decoder?: WorkerAudioDecoder
  ended: boolean
  error?: Error
}

export type OfflineVoice = {
  dsp: VoiceDsp
  queue: SoundQueue
  /** The last stream output that was taken. */
  taken?: DecodedSound
  /** No more input will come. */
  fed: boolean
  /** Produced and not mixed yet. */
  output: Channels
  outputStart: number
}

export type OfflineEntry = {
  item: AudioPlanItem
  span: AudioItemSpan
  /** Frames of the export. */
  firstFrame: number
  endFrame: number
  stream: OfflineStream
  /** The cut that goes on with the same stream. */
  next?: OfflineEntry
  voice?: OfflineVoice
  done: boolean
}

export type OfflineAudioFormat = { sampleRate: number; channels: number }

export type OfflineAudioPlan = OfflineAudioFormat & {
  /** Of the span's start on the timeline. */
  baseFrame: number
  frameCount: number
  nextFrame: number
  /** In the plan's order. */
  entries: OfflineEntry[]
  /** In the order in which they begin. */
  starts: OfflineEntry[]
}

export const offlineAudioFormat = ({
  sampleRate,
  numberOfChannels,
}: {
  sampleRate: number
  numberOfChannels: number
}): OfflineAudioFormat => ({ sampleRate, channels: numberOfChannels })

const createStream = ({ item, span }: Pick<OfflineEntry, 'item' | 'span'>): OfflineStream => ({
  source: item.source,
  decodeBiasTicks: span.decodeBiasTicks,
  nextSampleIndex: span.nextSampleIndex,
  endTicks: span.sourceMaxTicks,
  decoded: [],
  packetPlace: {},
  ended: false,
})

type PlannedEntry = Omit<OfflineEntry, 'stream'>

const continues = (entry: PlannedEntry, last: OfflineEntry): boolean => {
  const { source } = entry.item
  const packetAt = (ticks: Tick): number => source.firstSampleAtTicks(ticks)
  const packetsBetween = packetAt(entry.span.startSourceTicks) - packetAt(last.span.sourceMaxTicks)
  return (
    source.version === last.item.source.version &&
    entry.firstFrame >= last.endFrame &&
    entry.span.startSourceTicks >= last.span.startSourceTicks &&
    Math.abs(packetsBetween) <= 1
  )
}

/** Gives each entry its stream: that of the cut it goes on from, or one of its own. */
const assignStreams = (planned: readonly PlannedEntry[]): OfflineEntry[] => {
  const lastOfChains: OfflineEntry[] = []
  return planned.map((entry) => {
    const chain = lastOfChains.findIndex((last) => continues(entry, last))
    const last = lastOfChains[chain]
    const assigned: OfflineEntry = { ...entry, stream: last?.stream ?? createStream(entry) }
    if (last) {
      last.next = assigned
      last.stream.endTicks = Math.max(last.stream.endTicks, entry.span.sourceMaxTicks)
      lastOfChains[chain] = assigned
    } else {
      lastOfChains.push(assigned)
    }
    return assigned
  })
}

export const planOfflineAudio = (
  format: OfflineAudioFormat,
  plan: AudioPlan,
  { startTicks, endTicks }: { startTicks: Tick; endTicks: Tick },
): OfflineAudioPlan => {
  const frameOf = (ticks: Tick): number =>
    Math.round((ticks * format.sampleRate) / TICKS_PER_SECOND)
  const baseFrame = frameOf(startTicks)
  const planned = plan.items.flatMap((item): PlannedEntry[] => {
    const isHeard =
      item.timelineStartTicks + item.durationTicks > startTicks && !item.muted && item.gain !== 0
    if (!isHeard) return []
    const from = Math.max(startTicks, item.timelineStartTicks)
    const span = audioItemSpan(item, from, format.sampleRate)
    if (span.frameCount <= 0) return []
    const firstFrame = frameOf(span.startTimelineTicks) - baseFrame
    return [{ item, span, firstFrame, endFrame: firstFrame + span.frameCount, done: false }]
  })
  const inOrder = planned.toSorted(
    (a, b) => a.firstFrame - b.firstFrame || a.span.startSourceTicks - b.span.startSourceTicks,
  )
  const starts = assignStreams(inOrder)
  const entries = plan.items.flatMap(({ id }) => starts.filter(({ item }) => item.id === id))
  const frameCount = Math.max(0, frameOf(endTicks) - baseFrame)
  return { ...format, baseFrame, frameCount, nextFrame: 0, entries, starts }
}
