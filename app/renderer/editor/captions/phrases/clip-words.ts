/*
 * Connects word edits with the clips of a composition: it converts between source and timeline
 * time, reads the words in force for a clip and deletes a phrase or the clip's captions.
 */
import {
  type CaptionWord,
  type Composition,
  resolveClipCaptions,
  setCaptionWords,
  type Tick,
  type VideoClip,
} from '@kavrix/editor-document'

import { findVideoClip, removeClipCaptions, requireCaptions } from '../settings/index.ts'
import { removeWordRange } from './phrase-words.ts'

type TimedClip = Pick<VideoClip, 'startTicks' | 'contentInTicks' | 'speed'>

export function clipTimeAt(
  { startTicks, contentInTicks, speed = 1 }: TimedClip,
  content: Tick,
): Tick {
  // For a clip at 10 seconds with source start 4 and speed 2, source time 8 becomes 12;
  // `contentTimeAt` turns 12 back into 8, apart from rounding.
  return Math.round(startTicks + (content - contentInTicks) / speed)
}

export function contentTimeAt(
  { startTicks, contentInTicks, speed = 1 }: TimedClip,
  ticks: Tick,
): Tick {
  return Math.round(contentInTicks + (ticks - startTicks) * speed)
}

export function captionWordsOf(project: Composition, clip: VideoClip): CaptionWord[] {
  return resolveClipCaptions(requireCaptions(project), clip).words
}

export function deleteSelectedCaption(
  project: Composition,
  { clipId, phrase }: { clipId: string; phrase?: { first: number; count: number } },
): Composition {
  // Without a phrase the selection means the captions of the whole clip.
  if (!phrase) return removeClipCaptions(project, [clipId])
  const words = captionWordsOf(project, findVideoClip(project, clipId).clip)
  return setCaptionWords(project, clipId, removeWordRange(words, phrase.first, phrase.count))
}
