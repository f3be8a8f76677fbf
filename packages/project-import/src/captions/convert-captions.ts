/*
 * Turns the caption clips of a saved document into the captions of an existing project, which it
 * changes in place. It first indexes the project's videos, then reads each stored caption as a
 * candidate for one of them, lets one candidate per video win and attaches the winners together.
 * The videos must therefore be in the project before this runs. Problems with a caption are
 * collected as issues and returned, and the rest carry on.
 */
import { type Composition, secondsToTicks, walkItems } from '@kavrix/editor-document'

import type { AddAsset } from '../asset-request.ts'
import { errorMessageOf, type ImportIssue, type ReportIssue } from '../issues/index.ts'
import {
  customDataValue,
  isFilledText,
  listOf,
  recordOrEmpty,
  type SavedRecord,
} from '../saved-values.ts'
import { attachCaptions } from './attach-captions.ts'
import type { StoredCaption } from './caption-settings.ts'
import { captionLayersOf, chooseCaption } from './choose-captions.ts'
import {
  type Candidate,
  type CaptionOwner,
  type CaptionReading,
  readCandidate,
  visibleSecondsOf,
} from './read-candidate.ts'

/** From a caption's id to the video that draws it in place of its own clip, or to none. */
type Reroutes = ReadonlyMap<string, string | undefined>

/** Sets the project's captions and those of its videos from the stored caption clips. */
export function convertCaptions(
  document: SavedRecord,
  project: Composition,
  addAsset: AddAsset,
  reroutes: Reroutes = new Map(),
): ImportIssue[] {
  const issues: ImportIssue[] = []
  const report: ReportIssue = (issue) => void issues.push(issue)
  const reading: CaptionReading = { project, addAsset, report, wordLists: new Map() }
  const owners = ownersOf(project)
  // Each video gets a list up front, so the lookup below finds one for any candidate whose video
  // is in the project. The order of the videos also becomes the order of the kept captions.
  const candidates = new Map([...owners.keys()].map((id) => [id, [] as Candidate[]]))
  for (const caption of storedCaptionsOf(document, report)) {
    const candidate = candidateOf(caption, owners, reroutes, reading)
    if (candidate) candidates.get(candidate.video.id)!.push(candidate)
  }
  const captionLayers = captionLayersOf(document)
  const kept = [...candidates.values()].flatMap(
    (ofVideo) => chooseCaption(ofVideo, captionLayers, report) ?? [],
  )
  // Without a kept caption the project's captions stay untouched, rather than being set to
  // defaults.
  if (kept.length > 0) attachCaptions(project, kept, report)
  return issues
}

/**
 * Keys are of unknown type because saved ids are looked up as they are. An id that is saved as a
 * number does not match the same digits as text.
 */
function ownersOf(project: Composition): Map<unknown, CaptionOwner> {
  const owners = new Map<unknown, CaptionOwner>()
  for (const layer of project.timeline.layers) {
    for (const { item, startTicks } of walkItems(layer.clips)) {
      if (item.kind === 'video') owners.set(item.id, { video: item, startTicks })
    }
  }
  return owners
}

function* storedCaptionsOf(document: SavedRecord, report: ReportIssue): Generator<StoredCaption> {
  // Entries that are no records are replaced, not filtered out, so that the indexes in reported
  // paths still point at the saved document.
  const layers = listOf(recordOrEmpty(document.timeline).layers).map(recordOrEmpty)
  for (const [row, layer] of layers.entries()) {
    for (const [index, clip] of listOf(layer.clips).map(recordOrEmpty).entries()) {
      const path = `timeline.layers[${row}].clips[${index}]`
      // This only reports; a caption clip with such a link is still handed on below.
      if (isFilledText(clip.subtitlesId) && clip.type !== 'subtitles') {
        report({
          code: 'sdk-only-subtitles',
          path: `${path}.subtitlesId`,
          message:
            'SDK SubtitlesManager attachment is outside pinned main caption authoring; main creates CaptionClip, not SDK subtitle links',
        })
      }
      // A clip trimmed to nothing is passed over in silence. A negative length is let through on
      // purpose of the comparison with zero and ends as an invalid caption.
      if (clip.type === 'CaptionClip' && secondsToTicks(visibleSecondsOf(clip)) !== 0) {
        yield { clip, clipId: String(clip.id), layer, path }
      }
    }
  }
}

function candidateOf(
  caption: StoredCaption,
  owners: ReadonlyMap<unknown, CaptionOwner>,
  reroutes: Reroutes,
  reading: CaptionReading,
): Candidate | undefined {
  const { clipId, path } = caption
  const videoClipId = customDataValue(caption.clip, 'videoClipId')
  // Being listed is what counts, not the value: a caption listed with undefined is dropped
  // quietly, while one that is not listed goes to the video it names itself.
  const borrowed = reroutes.has(clipId)
  if (borrowed && reroutes.get(clipId) === undefined) return undefined
  const owner = owners.get(borrowed ? reroutes.get(clipId) : videoClipId)
  if (!owner) {
    const message = `Caption owner is missing: ${videoClipId}; caption omitted`
    reading.report({
      code: 'caption-owner-missing',
      path,
      message,
      details: { clipId, videoClipId },
    })
    return undefined
  }
  // Reading may throw for bad settings or words; caught here, that costs one caption and not the
  // conversion.
  try {
    return readCandidate(caption, owner, borrowed, reading)
  } catch (error) {
    const message = `${errorMessageOf(error)}; caption omitted`
    reading.report({ code: 'invalid-caption', path, message, details: { clipId } })
    return undefined
  }
}
