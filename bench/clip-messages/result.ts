import type { Aspect, ForeseenResult } from '@kavrix/service-records'

import { lengthOf, titlesIn } from '../../packages/local-service/src/choosing/index.ts'
import type { PlannedClip } from '../../packages/local-service/src/runs/brief.ts'
import type { Chat } from './chat.ts'
import type { Line } from './film.ts'
import type { WantedClip } from './notation.ts'

/** What a plan does with a clip, and what it shows if it is made */
export type Entry = { clip: PlannedClip; result?: ForeseenResult }

type Look = { aspect: Aspect; topic?: string; projectId?: string }

/** Lines that follow one another are one part. */
function partsShowing(lines: Line[], mediaId: string): ForeseenResult['parts'] {
  const parts: ForeseenResult['parts'] = []
  for (const [at, { number, words }] of lines.entries()) {
    const [startMs, endMs] = [words[0]!.start, words.at(-1)!.end]
    const open = parts.at(-1)
    if (open && lines[at - 1]!.number === number - 1) open.endMs = endMs
    else parts.push({ mediaId, startMs, endMs, ...(open && { isCut: true }) })
  }
  return parts
}

/** What a plan foresees of a clip that shows just these lines */
export function resultShowing(lines: Line[], look: Look, { mediaId }: Chat): ForeseenResult {
  const { aspect, topic, projectId } = look
  const [title = 'A clip'] = titlesIn(lines.flatMap(({ words }) => words))
  const parts = partsShowing(lines, mediaId)
  const topics = topic ? [topic] : []
  return { title, headline: title, score: 70, aspect, parts, topics, projectId }
}

/** The length that somebody wants, as a plan tells it */
export function lastingOf({ length }: WantedClip, { parts }: ForeseenResult): string | undefined {
  if (!length) return undefined
  const shownMs = parts.reduce((sum, part) => sum + lengthOf(part), 0)
  return `about ${typeof length === 'number' ? length : Math.round(shownMs / 1_000)} seconds`
}
