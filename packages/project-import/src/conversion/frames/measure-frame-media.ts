/*
 * Asks the caller's loader for the pixel sizes of media and collects them by clip id, in the form
 * that the conversion takes as its frame sizes. The clips are measured one after another, in saved
 * order. A failure becomes a finding for its clip, and the walk goes on with the next one. The
 * document may be any value, so its levels are read through helpers that do not count on their
 * shape.
 */
import { errorMessageOf, type ImportIssue } from '../../issues/index.ts'
import {
  isFilledText,
  isRecord,
  listOf,
  ownValue,
  recordOrEmpty,
  recordsOf,
  type SavedRecord,
} from '../../saved-values.ts'
import { clipPathOf } from '../saved-rows.ts'
import { convertFrameClip, type FrameClipShape } from './frame-clip.ts'

export type MediaSize = { width: number; height: number }

/** By clip id. */
export type FrameSizes = ReadonlyMap<string, MediaSize>

type PictureKind = FrameClipShape['kind']

export type MediaInfoLoader = (url: string, kind: PictureKind) => Promise<MediaSize>

/**
 * Narrows the type too, so that the clip's own type can be handed to the loader as the kind.
 */
export function isPictureKind(type: unknown): type is PictureKind {
  return type === 'video' || type === 'image' || type === 'gif'
}

/** Measures the media whose size the stored project does not tell: in frames, or saved as zero. */
export async function measureFrameMedia(
  document: unknown,
  mediaInfo?: MediaInfoLoader,
): Promise<{ dimensions: FrameSizes; issues: ImportIssue[] }> {
  const { timeline, library } = recordOrEmpty(document)
  const dimensions = new Map<string, MediaSize>()
  const issues: ImportIssue[] = []
  for (const [rowIndex, row] of listOf(ownValue(timeline, 'layers')).entries()) {
    for (const [position, clip] of listOf(ownValue(row, 'clips')).entries()) {
      if (!isRecord(clip)) continue
      const path = clipPathOf(rowIndex, position)
      try {
        if (clip.type === 'FrameClip') {
          // The await has to stand inside the try, or a rejected measurement would end the whole
          // walk. If an id occurs twice, the later size replaces the earlier one.
          dimensions.set(String(clip.id), await measureFrame(clip, mediaInfo))
        } else if (isPictureKind(clip.type) && isSavedWithoutSize(recordOrEmpty(clip.style))) {
          // Thrown for the catch below, so a missing loader costs one finding for each clip that
          // needs it, and none if no clip does.
          if (!mediaInfo) throw new Error('A zero saved size requires a media dimensions loader')
          dimensions.set(String(clip.id), await mediaInfo(libraryUrlOf(library, clip), clip.type))
        }
      } catch (error) {
        issues.push(failureOf(clip, path, errorMessageOf(error)))
      }
    }
  }
  return { dimensions, issues }
}

function measureFrame(clip: SavedRecord, mediaInfo?: MediaInfoLoader): Promise<MediaSize> {
  // Throws at once and not through the promise; the caller's try covers both ways.
  if (!mediaInfo) throw new Error('Frame cover fit requires a media dimensions loader')
  // The source of 1 by 1 only gets past the check for positive sides. The URL and the kind do not
  // depend on it, and the crop that does is not used.
  const { mediaUrl, kind } = convertFrameClip(clip, 1, 1)
  return mediaInfo(mediaUrl, kind)
}

/** A clip scaled to nothing has no size on purpose. */
function isSavedWithoutSize({ width, height, scale }: SavedRecord): boolean {
  // A width of 0 with a scale of [1, 1] is measured, but with [0, 1] it is not, and neither is a
  // clip without a list as its scale.
  return (width === 0 || height === 0) && Array.isArray(scale) && !scale.includes(0)
}

/**
 * Takes the first library entry with the clip's media id and prefers its permanent URL; without a
 * filled URL it throws, and the clip gets a finding.
 */
function libraryUrlOf(library: unknown, { mediaDataId }: SavedRecord): string {
  const entry = recordsOf(ownValue(library, 'media')).find(({ id }) => id === mediaDataId)
  const url = [entry?.permanentUrl, entry?.url].find(isFilledText)
  if (url === undefined) throw new Error('Saved media has no URL to measure')
  return url
}

function failureOf({ type }: SavedRecord, path: string, reason: string): ImportIssue {
  if (type === 'FrameClip') return { code: 'frame-media-unavailable', path, message: reason }
  const message = `Saved size is zero; main measures the media on load: ${reason}; clip omitted`
  return { code: 'media-size-unavailable', path, message }
}
