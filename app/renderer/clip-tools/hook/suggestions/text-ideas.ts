import { appealOf, isLongSentence, quoteOf } from '@kavrix/speech/sentences'

import type { TimedWord } from '../../words/index.ts'
import type { KeptRange } from '../ranges/index.ts'
import { spokenSentencesOf } from './spoken-sentences.ts'

const HOOK_IDEA_COUNT = 3
const SILENT_START_SECS = 1

export type Opening = { issue: 'silent_start' | 'long_opener' | null; silenceSecs: number }

/** The title, then the clip's strongest sentences. */
export function pickQuoteHooks(title: string, words: readonly TimedWord[], current: string) {
  const quotes = spokenSentencesOf(words)
    .map(({ text }) => text)
    .filter((sentence) => appealOf(sentence) > 0)
    .sort((a, b) => appealOf(b) - appealOf(a))
    .map(quoteOf)
  const taken = new Set(['', current.trim().replace(/\s+/g, ' ').toLowerCase()])
  const isNew = (idea: string) => !taken.has(idea.toLowerCase()) && taken.add(idea.toLowerCase())
  return [title.trim(), ...quotes].filter(isNew).slice(0, HOOK_IDEA_COUNT)
}

export function openingIssueOf(words: readonly TimedWord[], scenes: readonly KeptRange[]): Opening {
  const [first] = spokenSentencesOf(words)
  if (!first || !scenes[0]) return { issue: null, silenceSecs: 0 }
  const silenceSecs = Math.max(0, first.startTime - scenes[0].startTime)
  if (silenceSecs >= SILENT_START_SECS) return { issue: 'silent_start', silenceSecs }
  return { issue: isLongSentence(first.text) ? 'long_opener' : null, silenceSecs }
}
