/*
 * Finds out how long the media behind the stored video and audio clips last, by asking an optional
 * loader. It walks the clips, looks each medium up in the saved library and awaits one answer
 * before the next question. Failures are collected as issues beside the lengths already found.
 */
import { isCompanionClip } from '../conversion/index.ts'
import { storedClipsOf, storedMediaOf } from '../format/index.ts'
import { errorMessageOf, type ImportIssue } from '../issues/index.ts'
import { isFiniteNumber, recordsOf } from '../saved-values.ts'
import { type ImportMediaSource, storedMediaSource } from './stored-media-source.ts'

/** Answers the length of a medium in seconds. */
export type MediaDurationLoader = (media: {
  id: string
  kind: 'video' | 'audio'
  source: ImportMediaSource
}) => Promise<number>

/** Measures every video and sound once, one after the other; `seconds` is keyed by media id. */
export async function measureMediaDurations(
  document: unknown,
  mediaDuration?: MediaDurationLoader,
): Promise<{ seconds: Map<string, number>; issues: ImportIssue[] }> {
  const seconds = new Map<string, number>()
  const issues: ImportIssue[] = []
  if (!mediaDuration) return { seconds, issues }
  // Should two entries share an id, the later one wins.
  const library = new Map(recordsOf(storedMediaOf(document)).map((entry) => [entry.id, entry]))
  const tried = new Set<string>()
  for (const { clip, path } of storedClipsOf(document)) {
    const { type: kind, mediaDataId: id } = clip
    if (kind !== 'video' && kind !== 'audio') continue
    // A companion clip is skipped before its id is marked, so another clip of the same medium can
    // still have it measured.
    if (typeof id !== 'string' || tried.has(id) || isCompanionClip(clip)) continue
    // Marked before the attempt: a failing medium used by three clips gives one issue, at the
    // first clip's path.
    tried.add(id)
    try {
      const entry = library.get(id)
      if (!entry) throw new Error(`Saved media ${id} is not in the library`)
      const length = await mediaDuration({ id, kind, source: storedMediaSource(entry, id) })
      // Zero, negative, infinite and NaN lengths are all refused.
      if (!isFiniteNumber(length) || length <= 0)
        throw new Error(`Media ${id} reported no duration`)
      seconds.set(id, length)
    } catch (error) {
      issues.push({
        code: 'media-duration-unavailable',
        path,
        message: `${errorMessageOf(error)}; its clips keep their saved duration`,
        details: { mediaId: id },
      })
    }
  }
  return { seconds, issues }
}
