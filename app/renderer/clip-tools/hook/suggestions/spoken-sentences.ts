import { sentencesOf, sentenceTextOf } from '@kavrix/speech/sentences'

import type { TimedWord } from '../../words/index.ts'
import type { KeptRange } from '../ranges/index.ts'

/** In the order in which they play. A scene starts on a frame, often just inside its first word. */
export function wordsInScenes(words: readonly TimedWord[], scenes: readonly KeptRange[]) {
  const middleOf = ({ startTime, endTime }: TimedWord) => (startTime + endTime) / 2
  return scenes.flatMap(({ startTime, endTime }) =>
    words
      .filter((word) => word.text && middleOf(word) >= startTime && middleOf(word) < endTime)
      .map((word) => ({ ...word, startTime: Math.max(word.startTime, startTime) })),
  )
}

/** Each sentence as if it were one long word. */
export const spokenSentencesOf = (words: readonly TimedWord[]): TimedWord[] =>
  sentencesOf(words).flatMap((spoken) => {
    const [{ startTime }, { endTime }] = [spoken[0]!, spoken.at(-1)!]
    const text = sentenceTextOf(spoken)
    return text === '' ? [] : { text, startTime, endTime }
  })
