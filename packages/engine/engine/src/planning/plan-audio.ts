/*
 * Turns a composition into a flat list of timed audio items. Each span of an unmuted row can give
 * two sounds, that of its outgoing transition and that of the clip itself. Both are first
 * described as a placed sound and then go through the same cutting step, which keeps only what
 * lies inside the allowed range and inside the source. Gains multiply on the way: track and
 * timeline for both sounds, and the row's gain for clip sounds alone.
 */
import {
  allLayers,
  type AudioTrack,
  type Composition,
  compositionDurationTicks,
  isHeardClip,
  isVisualClip,
  type ItemSpan,
  type Tick,
  ticksToSeconds,
  walkItems,
} from '@kavrix/editor-document'

import { type AudioPlan, type AudioPlanItem, normalizeAudioItem } from '../audio/index.ts'
import type { AudioSampleSource } from '../containers/index.ts'
import { audioSourceOf, isOpenedVideo } from '../opening/index.ts'
import type { MediaMap } from './plans/index.ts'

/** A sound as it is placed, before its source and its surroundings cut it. */
type PlacedSound = {
  id: string
  source: AudioSampleSource
  track: AudioTrack
  startTicks: Tick
  durationTicks: Tick
  contentInTicks: Tick
  speed?: number
  preservePitch?: boolean
  /** Of what the sound stands in: the timeline, and for clips their row. */
  outerGain: number
}

/** The fades stay where the whole sound has them. */
function audiblePartOf(sound: PlacedSound, fromTicks: Tick, toTicks: Tick): AudioPlanItem[] {
  const { id, source, track, startTicks, durationTicks, contentInTicks } = sound
  const { speed = 1, preservePitch = true } = sound
  const { gain = 1, muted = false, fadeIn, fadeOut } = track
  // A negative content start means that the sound is placed before its source begins, so the
  // audible start moves later. With startTicks 1000, contentInTicks -200 and speed 2, it is 1000 +
  // 200 / 2 = 1100.
  const from = Math.max(fromTicks, startTicks + Math.max(0, -contentInTicks) / speed)
  const sourceEnd = startTicks + (source.durationTicks - contentInTicks) / speed
  const to = Math.min(toTicks, startTicks + durationTicks, sourceEnd)
  if (to <= from) return []
  // The source position follows the cut start: in the example above, -200 + (1100 - 1000) * 2 = 0.
  // The envelope keeps the uncut start and duration, so cutting a sound does not shift its fades.
  return [
    normalizeAudioItem({
      id,
      source,
      timelineStartTicks: from,
      durationTicks: to - from,
      sourceStartTicks: contentInTicks + Math.round((from - startTicks) * speed),
      speed,
      preservePitch,
      gain: gain * sound.outerGain,
      muted,
      ...(fadeIn && {
        fadeInSeconds: ticksToSeconds(fadeIn.durationTicks),
        fadeInEasing: fadeIn.easing,
      }),
      ...(fadeOut && {
        fadeOutSeconds: ticksToSeconds(fadeOut.durationTicks),
        fadeOutEasing: fadeOut.easing,
      }),
      envelopeStartTicks: startTicks,
      envelopeDurationTicks: durationTicks,
    }),
  ]
}

function transitionSoundOf(
  { item, startTicks, scopeFromTicks, scopeToTicks }: ItemSpan,
  media: MediaMap,
  outerGain: number,
  endTicks: Tick,
): AudioPlanItem[] {
  const transition = isVisualClip(item) ? item.transitionOut : undefined
  const track = transition?.sound
  const asset = track && media.get(track.assetId)
  if (!asset) return []
  const source = audioSourceOf(asset)
  if (!source) throw new Error(`Transition sound ${track.assetId} has no audio track`)
  const { speed = 1, contentInTicks = 0, preservePitch } = track
  // What is left of the source, in timeline ticks: 3000 ticks entered at 1000 with speed 2 last
  // 1000. A content start past the end gives 0, and the cutting step then yields no item.
  const restTicks = Math.max(0, Math.round((source.durationTicks - contentInTicks) / speed))
  const sound = {
    id: `${item.id}:transition-sound`,
    source,
    track,
    startTicks: startTicks + item.durationTicks! - transition.beforeTicks + track.offsetTicks,
    durationTicks: track.durationTicks ?? restTicks,
    contentInTicks,
    speed,
    preservePitch,
    outerGain,
  }
  // The limits come from the scope and not from the clip's own range, so the sound may ring on
  // after its clip has ended.
  return audiblePartOf(sound, Math.max(0, scopeFromTicks), Math.min(endTicks, scopeToTicks))
}

function clipSoundOf(
  { item, startTicks, fromTicks, toTicks }: ItemSpan,
  media: MediaMap,
  outerGain: number,
): AudioPlanItem[] {
  if (toTicks <= fromTicks || !isHeardClip(item)) return []
  // A frozen video picture is silent.
  if (item.kind === 'video' && item.video.freezeTicks !== undefined) return []
  const { audio: track } = item
  const asset = track && media.get(track.assetId)
  if (!asset) return []
  const source = audioSourceOf(asset)
  if (source) {
    return audiblePartOf({ ...item, source, track, startTicks, outerGain }, fromTicks, toTicks)
  }
  // A video without an audio track is legitimate and stays silent; other media without one are an
  // error.
  if (isOpenedVideo(asset)) return []
  throw new Error(`Asset ${track.assetId} has no audio track for clip ${item.id}`)
}

/** Every sound of a project. Hidden rows still sound; sounds whose media are missing do not. */
export function planAudio(project: Composition, media: MediaMap): AudioPlan {
  const durationTicks = compositionDurationTicks(project)
  const { gain: timelineGain = 1 } = project.timeline
  const items: AudioPlanItem[] = []
  for (const { clips, muted, gain = 1 } of allLayers(project)) {
    // Skipping the row also drops its transition sounds, whereas a muted track still yields an
    // item that carries the flag.
    if (muted) continue
    for (const span of walkItems(clips)) {
      items.push(
        ...transitionSoundOf(span, media, timelineGain, durationTicks),
        ...clipSoundOf(span, media, gain * timelineGain),
      )
    }
  }
  return { durationTicks, items }
}
