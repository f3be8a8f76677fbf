/*
 * Groups a clip's caption words into the phrases that show together and finds the phrase at a
 * given time. Words are chosen in the time of the source video, broken into blocks with the
 * measured style, and their times then converted to the timeline with `clipTimeAt`. The measurer
 * can be replaced, so the grouping also works without the engine's own measurements.
 */
import {
  type Composition,
  resolveClipCaptions,
  type Tick,
  type VideoClip,
} from '@kavrix/editor-document'
import {
  breakCaptionIntoLines,
  cachedTextLayout,
  type CaptionMeasure,
  measureCaptionStyle,
} from '@kavrix/engine/captions'

import { clipTimeAt } from './phrases/index.ts'
import { requireCaptions } from './settings/index.ts'

/** Words that are on screen together; the times are those of the timeline. */
export type CaptionPhrase = {
  clipId: string
  /** Among all the words of the clip. */
  first: number
  count: number
  lines: number
  textWidth: number
  text: string
  startTicks: Tick
  endTicks: Tick
}

export type CaptionMeasurer = (clip: VideoClip, project: Composition) => CaptionMeasure

const LAYOUT_OWNER = {}

export const captionMeasurements: CaptionMeasurer = (clip, project) => {
  const { style } = resolveClipCaptions(requireCaptions(project), clip).settings
  const slots = project.palette?.slots
  // The key holds both inputs of the measurement, so an edit to anything else in the project finds
  // the cached result.
  const key = JSON.stringify(['caption-measurements', style, slots])
  return cachedTextLayout(LAYOUT_OWNER, key, () => measureCaptionStyle(style, slots))
}

export function captionPhrases(
  project: Composition,
  clip: VideoClip,
  measurer: CaptionMeasurer = captionMeasurements,
): CaptionPhrase[] {
  if (!project.captions) return []
  const { settings, words, fromTicks, toTicks } = resolveClipCaptions(project.captions, clip)
  const from = Math.max(fromTicks, clip.contentInTicks)
  // The clip's length counts in source time: 2 seconds at speed 2, trimmed to begin at 1 second,
  // reach up to 5 seconds.
  const to = Math.min(toTicks, clip.contentInTicks + clip.durationTicks * (clip.speed ?? 1))
  const indexes: number[] = []
  words.forEach(({ startTicks }, index) => {
    // A word belongs to the part in which it starts, so one that began before the trim is left out
    // even if it ends inside.
    if (from <= startTicks && startTicks < to) indexes.push(index)
  })
  const { padding, measureLine } = measurer(clip, project)
  const blocks = breakCaptionIntoLines(
    indexes.map((index) => words[index]!),
    settings.layout,
    project.display.width * settings.layout.maxWidth - padding[1] - padding[3],
    measureLine,
    settings.style.textTransform,
  )
  // Blocks use up the chosen words in order, so this count leads back to the clip's numbering:
  // with indexes 3 to 7 and blocks of two and three words, the phrases start at 3 and 5.
  let passed = 0
  return blocks.map(({ lines, textWidth, startTicks, endTicks }) => {
    const texts = lines.flatMap((line) => line.words.map(({ text }) => text))
    const first = indexes[passed]!
    passed += texts.length
    return {
      clipId: clip.id,
      first,
      count: texts.length,
      lines: lines.length,
      textWidth,
      text: texts.join(' '),
      startTicks: clipTimeAt(clip, startTicks),
      endTicks: clipTimeAt(clip, endTicks),
    }
  })
}

export function phraseAt<Phrase extends Pick<CaptionPhrase, 'startTicks' | 'endTicks'>>(
  phrases: readonly Phrase[],
  ticks: Tick,
): Phrase | undefined {
  // Both ends count, so where one phrase ends as the next starts, the earlier in the list wins.
  return phrases.find(({ startTicks, endTicks }) => startTicks <= ticks && ticks <= endTicks)
}
