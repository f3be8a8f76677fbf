import { appealOf, sentencesOf, sentenceTextOf } from '@kavrix/speech/sentences'

import type { SpokenWord } from '../media/speech.ts'
import type { AskedTopic } from './asked-topic.ts'
import { stemOf, wordsIn } from './english.ts'

export type Sentence = {
  text: string
  startMs: number
  endMs: number
  appeal: number
  /** What it holds of the topic that was asked for. */
  topical: string[]
}

/** After a silence of this length nobody takes the next word for the same sentence. */
const SENTENCE_BREAK_MS = 2_000

export const wordsWithin = (
  words: SpokenWord[],
  { startMs, endMs }: { startMs: number; endMs: number },
): SpokenWord[] => words.filter(({ start, end }) => start >= startMs && end <= endMs)

function brokenAtSilences(words: SpokenWord[]): SpokenWord[][] {
  const parts: SpokenWord[][] = []
  for (const word of words) {
    const last = parts.at(-1)?.at(-1)
    if (last && word.start - last.end < SENTENCE_BREAK_MS) parts.at(-1)!.push(word)
    else parts.push([word])
  }
  return parts
}

export function spokenSentencesOf(words: SpokenWord[], topic?: AskedTopic): Sentence[] {
  return brokenAtSilences(words)
    .flatMap(sentencesOf)
    .map((spoken) => {
      const text = sentenceTextOf(spoken)
      const said = new Set(topic && wordsIn(text).map(stemOf))
      return {
        text,
        startMs: spoken[0]!.start,
        endMs: spoken.at(-1)!.end,
        appeal: appealOf(text),
        topical: topic?.stems.filter((stem) => said.has(stem)) ?? [],
      }
    })
}
