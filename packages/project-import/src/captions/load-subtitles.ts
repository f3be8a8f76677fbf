import { type LegacyProjectDocument, storedClipsOf } from '../format/index.ts'
import {
  checkKnownFields,
  errorMessageOf,
  type ImportIssue,
  type ReportIssue,
} from '../issues/index.ts'
import { withClipFields } from '../replace-clips.ts'
import { isFilledText, recordOrEmpty, type SavedRecord } from '../saved-values.ts'
import { readSubtitleWords, storedWordOf } from './subtitle-words.ts'

type JsonLoader = (url: string) => Promise<unknown>

/**
 * Fills in the words of captions that only say where to fetch them. Clips that name one address
 * share one list, and what is wrong inside it is reported once, at the first of them.
 */
export async function loadCaptionSubtitles(
  document: LegacyProjectDocument,
  loader?: JsonLoader,
): Promise<{ input: LegacyProjectDocument; issues: ImportIssue[] }> {
  const issues: ImportIssue[] = []
  const changes = new Map<SavedRecord, SavedRecord>()
  const loads = new Map<string, Promise<unknown[]>>()

  async function loadWords(url: string, path: string): Promise<unknown[]> {
    if (!loader) throw new Error('No subtitles loader was supplied')
    return wordsOfFile(await loader(url), path, (issue) => issues.push(issue))
  }

  async function fill(clip: SavedRecord, path: string): Promise<void> {
    try {
      const url = clip.subtitlesUrl
      if (!isFilledText(url))
        throw new Error('Caption has neither embedded words nor a subtitles URL')
      if (!loads.has(url)) loads.set(url, loadWords(url, path))
      changes.set(clip, { subtitles: await loads.get(url) })
    } catch (error) {
      issues.push({ code: 'caption-subtitles-unavailable', path, message: errorMessageOf(error) })
    }
  }

  const waiting = storedClipsOf(document).filter(({ clip }) => lacksWords(clip))
  await Promise.all(waiting.map(({ clip, path }) => fill(clip, `${path}.subtitlesUrl`)))
  return { input: withClipFields(document, changes), issues }
}

function lacksWords({ type, subtitles, subtitlesUrl }: SavedRecord): boolean {
  if (type !== 'CaptionClip') return false
  return !Array.isArray(subtitles) || (subtitles.length === 0 && Boolean(subtitlesUrl))
}

/** A file holds a list of words, or a record with that list and the whole text. */
function wordsOfFile(file: unknown, path: string, report: ReportIssue): unknown[] {
  const isList = Array.isArray(file)
  const { words: listed = file, transcription_text: transcript } = recordOrEmpty(file)
  if (!isList) checkKnownFields(file, ['words', 'transcription_text'], path).forEach(report)
  if (typeof (transcript ?? '') !== 'string') {
    report({
      code: 'invalid-caption-subtitles',
      path: `${path}.transcription_text`,
      message: 'Expected aggregate transcript string or null',
    })
  }
  const { words, issues } = readSubtitleWords(listed, isList ? path : `${path}.words`)
  issues.forEach(report)
  return words.map(storedWordOf)
}
