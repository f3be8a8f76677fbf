/*
 * Finds the rows that count as caption rows, then settles which of several captions a video draws.
 * The rows are gathered as a set of the stored objects themselves, so a candidate must carry that
 * same layer object, not a copy. Each caption that loses is reported.
 */
import type { ImportIssue, ReportIssue } from '../issues/index.ts'
import { customDataValue, recordOrEmpty, recordsOf, type SavedRecord } from '../saved-values.ts'
import type { Candidate } from './read-candidate.ts'

/** The rows that the older editor kept for captions. */
export function captionLayersOf(document: SavedRecord): Set<SavedRecord> {
  const special = recordOrEmpty(customDataValue(document, 'specialLayers'))
  const ids = [
    special.captionLayerId,
    ...Object.values(recordOrEmpty(special.captionLayerIdsBySource)),
  ]
  // A row that is not marked still counts if it holds nothing but captions; one picture among them
  // is enough to rule it out. A row without clips passes this test too.
  const layers = recordsOf(recordOrEmpty(document.timeline).layers).filter(
    (layer) =>
      ids.includes(layer.id) ||
      customDataValue(layer, 'captionLayer') === true ||
      recordsOf(layer.clips).every(({ type }) => type === 'CaptionClip'),
  )
  return new Set(layers)
}

/** A video draws one caption: its own on a caption row, else its own, else the first. */
export function chooseCaption(
  candidates: readonly Candidate[],
  captionLayers: ReadonlySet<SavedRecord>,
  report: ReportIssue,
): Candidate | undefined {
  const own = candidates.filter(({ borrowed }) => !borrowed)
  const kept = own.find(({ layer }) => captionLayers.has(layer)) ?? own[0] ?? candidates[0]
  for (const candidate of candidates) {
    if (candidate !== kept) report(droppedIssueOf(candidate, kept!))
  }
  return kept
}

function droppedIssueOf(
  { clipId, path, borrowed, video }: Candidate,
  kept: Candidate,
): ImportIssue {
  const details = { clipId, videoClipId: video.id }
  // Two captions of the video's own are duplicates. As soon as either one is borrowed from another
  // clip, it is a collision.
  if (!borrowed && !kept.borrowed) {
    const message = `Dropped duplicate stray caption on video ${video.id} (main bug, project 151559)`
    return { code: 'duplicate-stray-caption', path, message, details }
  }
  return {
    code: 'caption-owner-collision',
    path,
    message: `Caption dropped: video ${video.id} already draws caption ${kept.clipId} and a clip draws one caption; main draws both at once`,
    details: { ...details, keptClipId: kept.clipId },
  }
}
