/*
 * Reads one stored caption against the video that may draw it, giving a `Candidate` with its
 * words, settings and span in that video's source time. Unknown settings, bad words and entries
 * that will look different are reported and do not stop the reading, but a span that cannot be
 * computed throws. Captions read with the same `CaptionReading` share its `wordLists`, so cuts
 * that hold the same stored array also get the same array of words.
 */
import {
  type CaptionOverride,
  type CaptionWord,
  type Composition,
  secondsToTicks,
  type Tick,
  ticksToSeconds,
  type VideoClip,
} from '@kavrix/editor-document'

import type { AddAsset } from '../asset-request.ts'
import { joinIssuePath, type ReportIssue } from '../issues/index.ts'
import { recordOrEmpty, type SavedRecord } from '../saved-values.ts'
import { fieldsOutside } from '../text/index.ts'
import { convertCaptionAnimations } from './caption-animations.ts'
import { captionSettingsOf, type StoredCaption } from './caption-settings.ts'
import { entrySecondsOf } from './entry-animations.ts'
import { millisecondsToTicks, readSubtitleWords } from './subtitle-words.ts'

/**
 * Settings outside this set are reported by name, and the caption is still converted.
 */
const CONFIG_FIELDS = new Set([
  'maxLines',
  'maxWordsPerLine',
  'maxWidth',
  'maxSilentDuration',
  'scale',
  'bottomOffset',
  'baseStyle',
  'activeWordStyle',
  'activeLineStyle',
  'keepWordStyle',
  'keepLineStyle',
  'wordAnimation',
  'lineAnimation',
  'wordAnimationDuration',
  'lineAnimationDuration',
  'loopAnimation',
  'loopAnimationDuration',
  'loopAnimationAmplitude',
  'loopAnimationParams',
])

/** The entries that the older editor left half played when the next word cut them short. */
const INTERRUPTED_ENTRIES = [
  { trigger: 'word', frozen: 'offset', names: ['slideUp', 'flick', 'floatDown', 'waveUp'] },
  { trigger: 'line', frozen: 'tilt', names: ['flick'] },
] as const

/**
 * `startTicks` must be on the same timeline as the caption's `startTime`, because `spanOf`
 * subtracts one from the other.
 */
export type CaptionOwner = { video: VideoClip; startTicks: Tick }

/** A caption that could be its video's. The span and the offset are in the video's source time. */
export type Candidate = StoredCaption & {
  video: VideoClip
  /** The caption was made for another clip, so its words are no transcript of this video. */
  borrowed: boolean
  settings: CaptionOverride
  words: CaptionWord[]
  from: Tick
  to: Tick
  /**
   * What to add to a word's time, once that is multiplied by the video's speed, to get source
   * time.
   */
  wordOffset: Tick
}

export type CaptionReading = {
  project: Composition
  addAsset: AddAsset
  report: ReportIssue
  /** By stored list: the cuts of one recording share theirs, and it is read once. */
  wordLists: Map<unknown, CaptionWord[]>
}

/**
 * A duration of 10 with trims of 2 and 1 leaves 7 seconds. Missing trims count as 0, but a missing
 * duration gives NaN.
 */
export function visibleSecondsOf({ duration, leftTrim, rightTrim }: SavedRecord): number {
  return Number(duration) - Number(leftTrim ?? 0) - Number(rightTrim ?? 0)
}

/** Throws when the caption cannot be carried over. */
export function readCandidate(
  caption: StoredCaption,
  owner: CaptionOwner,
  borrowed: boolean,
  reading: CaptionReading,
): Candidate {
  const { clip, clipId, path } = caption
  const { project, addAsset, report } = reading
  for (const field of fieldsOutside(CONFIG_FIELDS, recordOrEmpty(clip.config))) {
    report({
      code: 'unknown-caption-field',
      path: joinIssuePath(`${path}.config`, field),
      message: `Unrecognized caption configuration: ${field}`,
      details: { clipId, field },
    })
  }
  const words = wordsOf(caption, reading)
  const { animations, issues } = convertCaptionAnimations(clip.config, `${path}.config`)
  issues.forEach(report)
  reportInterruptedEntries(caption, words, reading)
  const settings = captionSettingsOf(caption, animations, project.display, addAsset, report)
  // The span comes last, so when it throws, the issues found above have already been reported.
  return { ...caption, video: owner.video, borrowed, settings, words, ...spanOf(clip, owner) }
}

/**
 * The lookup goes by the identity of the stored array, not by its content. Issues inside a shared
 * list are therefore reported once, under the path of the first caption that holds it. The
 * returned array is shared too and must not be changed in place; `transcriptsOf` counts its uses
 * by identity.
 */
function wordsOf({ clip, path }: StoredCaption, { report, wordLists }: CaptionReading) {
  const known = wordLists.get(clip.subtitles)
  if (known) return known
  // Null becomes an empty list here, so a caption without words gets just the report about loading
  // them and not a second one about a wrong type.
  const { words, issues } = readSubtitleWords(clip.subtitles ?? [], `${path}.subtitles`)
  issues.forEach(report)
  if (Array.isArray(clip.subtitles)) {
    wordLists.set(clip.subtitles, words)
  } else {
    report({
      code: 'caption-subtitles-unavailable',
      path: `${path}.subtitlesUrl`,
      message: 'Caption words must be loaded before synchronous import',
    })
  }
  return words
}

function reportInterruptedEntries(
  { clip, clipId, path }: StoredCaption,
  words: readonly CaptionWord[],
  { project, report }: CaptionReading,
): void {
  const config = recordOrEmpty(clip.config)
  for (const { trigger, frozen, names } of INTERRUPTED_ENTRIES) {
    const animation = names.find((name) => name === config[`${trigger}Animation`])
    if (!animation) continue
    const seconds = entrySecondsOf(config, trigger)
    // With an entry of 0.2 s at 25 fps the limit is 0.24 s: a word of 0.23 s counts as
    // interrupted, one of 0.24 s does not.
    const limit = seconds + 1 / project.timeline.fps
    let shortWords = 0
    for (const word of words)
      if (ticksToSeconds(word.endTicks - word.startTicks) < limit) shortWords++
    if (shortWords === 0) continue
    const counted = `${shortWords} ${shortWords === 1 ? 'word is' : 'words are'}`
    report({
      code: 'stateful-caption-entry',
      path: `${path}.config.${trigger}Animation`,
      message: `Main keeps an interrupted ${animation} ${trigger} entry at its last drawn ${frozen} (main bug); ${counted} shorter than the ${seconds} s entry plus a frame, and native draws the settled pose`,
      details: { clipId, trigger, animation, shortWords },
    })
  }
}

/**
 * Take a video at speed 2 that starts at 4 s with no content trimmed, and a caption shown from 5 s
 * for 3 s. Its span is 2 s to 8 s of the source. A `subtitlesOffset` of 500 ms makes `wordOffset`
 * 1 s, so a word stored at 0.5 s lands on 0.5 × 2 + 1 = 2 s, the start of the span.
 */
function spanOf(clip: SavedRecord, { video, startTicks }: CaptionOwner) {
  const { contentInTicks, speed = 1 } = video
  const shownTicks = secondsToTicks(Number(clip.startTime ?? 0) + Number(clip.leftTrim ?? 0))
  const from = Math.round(contentInTicks + (shownTicks - startTicks) * speed)
  const to = from + secondsToTicks(visibleSecondsOf(clip) * speed)
  // Catches NaN from unreadable saved numbers as well as a reversed span; an empty span, where
  // both ends are equal, passes.
  if (!Number.isSafeInteger(from) || !Number.isSafeInteger(to) || to < from) {
    throw new Error('Invalid caption content span')
  }
  const wordOffset = from - millisecondsToTicks(Number(clip.subtitlesOffset ?? 0) * speed)
  return { from, to, wordOffset }
}
