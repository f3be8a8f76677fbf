/*
 * Splits the chosen captions into settings that the whole project shares and what each video keeps
 * of its own. The shared settings come first, by a vote on each field, then the transcripts, and
 * both are written to the project before the loop over the videos. Each override is measured
 * against these two, so that order has to stay. If the shared settings are invalid, nothing is
 * attached at all, whereas a failing override costs only its own video.
 */
import {
  CaptionOverride,
  CaptionStyle,
  type CaptionWord,
  type Composition,
  deepEqual,
} from '@kavrix/editor-document'

import { errorMessageOf, type ReportIssue } from '../issues/index.ts'
import type { SavedRecord } from '../saved-values.ts'
import { validated } from '../text/index.ts'
import { mostCommon } from './most-common.ts'
import type { Candidate } from './read-candidate.ts'
import { agreesWithTranscript, isShifted, shiftedWordsOf, transcriptsOf } from './transcripts.ts'

/** What most captions share becomes the project's; each video keeps what it has of its own. */
export function attachCaptions(
  project: Composition,
  captions: readonly Candidate[],
  report: ReportIssue,
): void {
  let shared: CaptionStyle
  try {
    shared = validated(CaptionStyle, { ...commonSettingsOf(captions), transcripts: {} })
  } catch (error) {
    const message = `${errorMessageOf(error)}; captions omitted`
    report({
      code: 'invalid-caption',
      path: 'captions',
      message,
      details: { captions: captions.length },
    })
    return
  }
  // These words were validated as they were read.
  const transcripts = transcriptsOf(captions)
  project.captions = { ...shared, transcripts: Object.fromEntries(transcripts) }

  for (const caption of captions) {
    const { video, clipId, path } = caption
    try {
      // An override with nothing in it is still assigned, as its presence is what marks the video
      // as captioned.
      video.captioned = overrideOf(caption, shared, transcripts.get(video.video.assetId) ?? [])
    } catch (error) {
      const message = `${errorMessageOf(error)}; caption omitted`
      report({ code: 'invalid-caption', path, message, details: { clipId, videoClipId: video.id } })
    }
  }
}

function commonSettingsOf(captions: readonly Candidate[]): SavedRecord {
  const all: SavedRecord[] = captions.map(({ settings }) => settings)
  const fields = new Set(all.flatMap((settings) => Object.keys(settings)))
  // Each top-level field is voted on as a whole. One caption with three lines among two with two
  // lines loses the vote on layout and later keeps its entire layout as an override.
  return Object.fromEntries(
    [...fields].map((field) => [
      field,
      mostCommon(all.map((settings) => ({ value: settings[field], weight: 1 }))),
    ]),
  )
}

function overrideOf(
  caption: Candidate,
  shared: SavedRecord,
  transcript: readonly CaptionWord[],
): CaptionOverride {
  const { contentInTicks, durationTicks, speed = 1 } = caption.video
  const { from, to, borrowed, words } = caption
  // The source time at which the video ends: content from 10 s, shown for 2 s at speed 2, ends at
  // 14 s. A caption that ends there needs no toTicks.
  const contentEnd = Math.round(contentInTicks + durationTicks * speed)
  const differing = Object.entries(caption.settings).filter(
    ([field, value]) => value !== undefined && !deepEqual(value, shared[field]),
  )
  const override = validated(CaptionOverride, {
    ...Object.fromEntries(differing),
    ...(from !== contentInTicks && { fromTicks: from }),
    ...(to !== contentEnd && { toTicks: to }),
    ...(isShifted(caption) && { words: shiftedWordsOf(caption) }),
  })
  // Shifted words are already in the override. Other words may be left to the shared transcript
  // only if the caption is the video's own and agrees with it.
  if (override.words || (!borrowed && agreesWithTranscript(caption, transcript))) return override
  return { ...override, words }
}
