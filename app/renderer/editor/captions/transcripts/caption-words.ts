/*
 * Fetches a transcript and turns it into caption words, whether the words come as a bare list or
 * under `words` in an object. Each word loses two fields before the subtitle reader checks it.
 */
import type { CaptionWord } from '@kavrix/editor-document'
import { importIssueSeverity, readSubtitleWords } from '@kavrix/project-import'

import { fetchMediaJson } from '../../media-files.ts'

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export async function fetchCaptionWords(url: string): Promise<CaptionWord[]> {
  const transcript = await fetchMediaJson(url)
  const stored = isObject(transcript) && 'words' in transcript ? transcript.words : transcript
  // Anything but a list goes on unchanged, so that the reader judges it.
  const spoken = Array.isArray(stored) ? stored.map(withoutRecognitionFacts) : stored
  const { words, issues } = readSubtitleWords(spoken, 'words')
  // Issues below the severity of an error don't stop the words from being returned.
  if (issues.some(({ code }) => importIssueSeverity[code] === 'error')) {
    // A fault of the format is reported once for every word.
    const messages = new Set(issues.map(({ message }) => message))
    throw new Error(`Unreadable subtitles ${url}: ${[...messages].join('; ')}`)
  }
  return words
}

function withoutRecognitionFacts(word: unknown): unknown {
  if (!isObject(word)) return word
  const { confidence: _confidence, speaker: _speaker, ...rest } = word
  return rest
}
