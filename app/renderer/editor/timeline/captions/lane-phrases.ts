/*
 * Prepares a clip's caption phrases for the lane, adding a key, the clip and the neighbours on
 * either side. The layout is remembered per clip object, which also keeps phrase identities stable
 * between renders. It also works out visibility for a row and the moment at which a phrase is
 * worth seeking to.
 */
import {
  allLayers,
  type Composition,
  frameDurationTicks,
  resolveClipCaptions,
  type Tick,
  type VideoClip,
} from '@kavrix/editor-document'

import {
  captionMeasurements,
  type CaptionPhrase,
  captionPhrases,
  clipTimeAt,
  requireCaptions,
} from '../../captions/index.ts'

/** A phrase with the neighbours that it has in its clip. */
export type LanePhrase = CaptionPhrase & {
  key: string
  clip: VideoClip
  previous?: CaptionPhrase
  next?: CaptionPhrase
}

/**
 * The key names a position and not the words: when phrase `talk:0` is deleted, the next one takes
 * over that key and its component.
 */
export const captionPhraseKey = (clipId: string, first: number): string => `${clipId}:${first}`

export function videoClipsOfRow(project: Composition, layerId: string): VideoClip[] {
  const layer = allLayers(project).find(({ id }) => id === layerId)
  return layer?.clips.filter((clip) => clip.kind === 'video') ?? []
}

export function layerShowsCaptions(project: Composition, layerId: string): boolean {
  const { captions } = project
  // A project without any captions counts as showing them, so its lane is not dimmed.
  if (!captions) return true
  return videoClipsOfRow(project, layerId).some(
    (clip) => clip.captioned && !resolveClipCaptions(captions, clip).hidden,
  )
}

/**
 * Keyed by the clip object, so an edited clip starts without an entry and the old one can be
 * collected.
 */
const laidOut = new WeakMap<VideoClip, { inputs: unknown[]; phrases: LanePhrase[] }>()

/** Laying words out is costly, so it is done again only when something it reads has changed. */
export function lanePhrasesOf(project: Composition, clip: VideoClip): LanePhrase[] {
  if (!project.captions || !clip.captioned) return []
  const inputs = [project.captions, project.display.width, captionMeasurements(clip, project)]
  const known = laidOut.get(clip)
  // Inputs are compared by identity, so a replaced captions object causes a new layout even if its
  // contents are equal.
  if (known?.inputs.every((input, index) => input === inputs[index])) return known.phrases
  const phrases = captionPhrases(project, clip).map((phrase, index, all) => ({
    ...phrase,
    key: captionPhraseKey(clip.id, phrase.first),
    clip,
    previous: all[index - 1],
    next: all[index + 1],
  }))
  laidOut.set(clip, { inputs, phrases })
  return phrases
}

/** The moment at which a phrase has fully appeared. */
export function phraseRevealTime(
  project: Composition,
  clip: VideoClip,
  phrase: CaptionPhrase,
): Tick {
  const frame = frameDurationTicks(project.timeline.fps)
  const { settings, words } = resolveClipCaptions(requireCaptions(project), clip)
  const entranceTicks = (trigger: 'line' | 'word') => {
    for (const animation of settings.animations ?? []) {
      if (animation.phase !== 'in' || animation.trigger !== trigger) continue
      // The duration is divided by the clip's speed: at speed 2 an animation of one second takes
      // half a second on the timeline.
      return animation.durationTicks / (clip.speed ?? 1)
    }
    return undefined
  }
  const [line, word] = [entranceTicks('line'), entranceTicks('word')]
  // Without any entrance, one frame after the start is enough.
  let reveal = phrase.startTicks + (line ?? frame)
  if (line === undefined && word !== undefined) {
    // With only a word entrance, the phrase is complete when its last word has arrived, so that
    // word's start counts.
    reveal = clipTimeAt(clip, words[phrase.first + phrase.count - 1]!.startTicks) + word
  }
  // Stays at least one frame before the end, or the phrase would already be gone. For a phrase
  // shorter than a frame, the start wins.
  return Math.round(Math.min(reveal, Math.max(phrase.startTicks, phrase.endTicks - frame)))
}
