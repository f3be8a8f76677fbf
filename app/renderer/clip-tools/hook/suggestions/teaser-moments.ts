import { appealOf, quoteOf } from '@kavrix/speech/sentences'

import type { TimedWord } from '../../words/index.ts'
import type { KeptRange } from '../ranges/index.ts'
import { spokenSentencesOf } from './spoken-sentences.ts'

const TEASER_COUNT = 3
const TEASER_MIN_CLIP_SECS = 3
const TEASER_MIN_SECS = 2
const TEASER_BASE_SECS = 3
export const TEASER_MAX_SECS = 4
const TEASER_LEAD_SECS = 0.15
const TEASER_MATCH_SECS = 0.05

export type TeaserCandidate = KeptRange & {
  /** Where the moment plays in the clip. */
  clipTime: number
  quote: string | null
  reason: 'question' | 'number' | 'exclamation' | 'line' | 'ending'
}

type Scenes = readonly KeptRange[]

const sceneAt = (scenes: Scenes, time: number) =>
  scenes.find(({ startTime, endTime }) => startTime <= time && time < endTime)

export function clipTimeOfSourceTime(scenes: Scenes, sourceTime: number): number | null {
  const scene = sceneAt(scenes, sourceTime)
  if (!scene) return null
  return scenes
    .slice(0, scenes.indexOf(scene))
    .reduce(
      (sum, { startTime, endTime }) => sum + endTime - startTime,
      sourceTime - scene.startTime,
    )
}

function windowIn(scene: KeptRange, from: number, length: number): KeptRange | null {
  const endTime = Math.min(from + length, scene.endTime)
  const startTime = Math.max(scene.startTime, endTime - length)
  return endTime - startTime >= TEASER_MIN_SECS ? { startTime, endTime } : null
}

function reasonOf(text: string): TeaserCandidate['reason'] {
  if (text.includes('?')) return 'question'
  if (/\d/.test(text)) return 'number'
  return text.includes('!') ? 'exclamation' : 'line'
}

function candidateOf(sentence: TimedWord, scenes: Scenes): TeaserCandidate | null {
  const { text, startTime, endTime } = sentence
  const scene = sceneAt(scenes, startTime)
  const clipTime = clipTimeOfSourceTime(scenes, startTime)
  if (!scene || clipTime === null || clipTime < TEASER_MIN_CLIP_SECS) return null
  const wanted = Math.max(TEASER_BASE_SECS, endTime - startTime + TEASER_LEAD_SECS)
  const from = Math.max(scene.startTime, startTime - TEASER_LEAD_SECS)
  const window = windowIn(scene, from, Math.min(TEASER_MAX_SECS, wanted))
  return window && { ...window, clipTime, quote: quoteOf(text), reason: reasonOf(text) }
}

function endingOf(scenes: Scenes): TeaserCandidate | null {
  const last = scenes.at(-1)
  const window = last && windowIn(last, last.endTime - TEASER_BASE_SECS, TEASER_BASE_SECS)
  if (!window) return null
  const clipTime = clipTimeOfSourceTime(scenes, window.startTime) ?? 0
  return { ...window, clipTime, quote: null, reason: 'ending' }
}

/** The best first; none overlaps another. */
export function pickTeaserMoments(words: readonly TimedWord[], scenes: Scenes): TeaserCandidate[] {
  const ranked = spokenSentencesOf(words)
    .filter(({ text }) => appealOf(text) > 0)
    .toReversed()
    .sort((a, b) => appealOf(b.text) - appealOf(a.text))
    .map((sentence) => candidateOf(sentence, scenes))
  const taken: TeaserCandidate[] = []
  for (const each of [...ranked, endingOf(scenes)]) {
    if (!each) continue
    const overlaps = taken.some(
      ({ startTime, endTime }) => each.startTime < endTime && startTime < each.endTime,
    )
    if (!overlaps) taken.push(each)
  }
  return taken.slice(0, TEASER_COUNT)
}

export function matchingCandidate(candidates: readonly TeaserCandidate[], teaser: KeptRange) {
  const isNear = (a: number, b: number) => Math.abs(a - b) <= TEASER_MATCH_SECS
  return (
    candidates.find(({ startTime }) => isNear(startTime, teaser.startTime)) ??
    candidates.find(
      ({ startTime, endTime }) =>
        isNear(endTime, teaser.endTime) && startTime - teaser.startTime <= 1,
    )
  )
}
