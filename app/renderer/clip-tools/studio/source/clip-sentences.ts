import { createContext, useMemo } from 'react'

import { formatClock } from '../../../design-system/index.ts'
import type { CollectionResult, ResultRange } from '../../../features/collection-results/index.ts'
import type { TimedWord } from '../../words/index.ts'
import { useProjectWords } from './transcript-words.ts'

const SENTENCE_GAP_SECS = 0.8
const SENTENCE_MAX_WORDS = 22
const CAPTION_LINE_WORDS = 5
const SENTENCE_END = /[.?!…]["»”]?$/

export type TranscriptStatus = 'missing' | 'loading' | 'failed' | 'silent' | 'ready'

/** Times count from the start of the clip. */
export type ClipSentence = {
  at: string
  text: string
  timedWords: { text: string; startSecs: number; endSecs: number }[]
}

export type ResultTranscript = {
  status: TranscriptStatus
  sentences: ClipSentence[]
  captionLines: { at: string; words: string[] }[]
}

/** The transcript of the selected result, handed down by the collection's page. */
export const ResultTranscriptContext = createContext<ResultTranscript | null>(null)

export const hasNoSpeech = (status: TranscriptStatus): boolean =>
  status === 'missing' || status === 'silent'

function groupsOf(words: TimedWord[], isFull: (group: TimedWord[], next: TimedWord) => boolean) {
  const groups: TimedWord[][] = []
  for (const word of words) {
    const group = groups.at(-1)
    if (group && !isFull(group, word)) group.push(word)
    else groups.push([word])
  }
  return groups
}

export function clipSentencesOf(all: readonly TimedWord[], { start, end }: ResultRange) {
  const words = all.filter(({ startTime, endTime }) => startTime >= start && endTime <= end)
  const clockOf = ([first]: TimedWord[]) => formatClock(first!.startTime - start)
  const sentences = groupsOf(
    words,
    (group, next) =>
      group.length >= SENTENCE_MAX_WORDS ||
      SENTENCE_END.test(group.at(-1)!.text) ||
      next.startTime - group.at(-1)!.endTime > SENTENCE_GAP_SECS,
  )
  return {
    sentences: sentences.map((group) => ({
      at: clockOf(group),
      text: group.map(({ text }) => text).join(' '),
      timedWords: group.map(({ text, startTime, endTime }) => ({
        text,
        startSecs: startTime - start,
        endSecs: endTime - start,
      })),
    })),
    captionLines: groupsOf(words, ({ length }) => length >= CAPTION_LINE_WORDS).map((group) => ({
      at: clockOf(group),
      words: group.map(({ text }) => text),
    })),
  }
}

export function useClipSentences(
  result: CollectionResult | null | undefined,
  project: { id: string } | null | undefined,
): ResultTranscript {
  const range = project && result?.sourceRange
  const { data: words, isError } = useProjectWords(range && project.id)
  return useMemo(() => {
    const empty = { sentences: [], captionLines: [] }
    if (!range) return { status: 'missing', ...empty }
    if (!words) return { status: isError ? 'failed' : 'loading', ...empty }
    return { status: words.length > 0 ? 'ready' : 'silent', ...clipSentencesOf(words, range) }
  }, [range, words, isError])
}
