import type { QualityAnalysis } from '@kavrix/service-records'
import { appealOf, isLongSentence } from '@kavrix/speech/sentences'

import { spokenSentencesOf } from '../choosing/index.ts'
import type { SpokenWord } from '../media/speech.ts'

const SILENT_START_MS = 1_000
const HOOK = { plain: 65, appeal: 5, fault: 30 }
const MISSING = 20

/** How a clip opens and tells, as far as its words show it. */
export function tellingOf(
  words: SpokenWord[],
  startMs: number,
): Pick<QualityAnalysis, 'hook' | 'script'> {
  const sentences = spokenSentencesOf(words)
  const [opening] = sentences
  if (!opening) return {}
  const appeal = appealOf(opening.text)
  const issues = [
    ...(opening.startMs - startMs >= SILENT_START_MS ? ['slow'] : []),
    ...(isLongSentence(opening.text) ? ['long'] : []),
    ...(appeal === 0 ? ['opener'] : []),
  ]
  const isSaid = (sign: RegExp): boolean => sentences.some(({ text }) => sign.test(text))
  const longOnes = sentences.filter(({ text }) => isLongSentence(text)).length
  const toFix = [
    ...(longOnes > sentences.length / 2 ? ['simple'] : []),
    ...(isSaid(/\?/) ? [] : ['tension']),
    ...(isSaid(/\d/) ? [] : ['concrete']),
  ]
  return {
    hook: {
      score: HOOK.plain + HOOK.appeal * appeal - (issues.length > 0 ? HOOK.fault : 0),
      issues,
      seconds: Math.max(0, opening.endMs - startMs) / 1_000,
    },
    script: { score: 100 - MISSING * toFix.length, toFix },
  }
}
