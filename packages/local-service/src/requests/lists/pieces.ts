import type { Present } from '@kavrix/request-reader'

import { LONGEST_CLIP_MS } from '../words/asked-length.ts'
import { clockOf, clocksIn } from './times.ts'

const FILM = String.raw`(?: (?:it|this|that|(?:the|my|this|our) (?:whole )?\p{L}+))?(?: up)?`
const SPLIT_AT = new RegExp(
  String.raw`\b(?:split|divide|break|chop)${FILM} (?:at|after) (?=\d)`,
  'iu',
)
const EVENLY = new RegExp(
  String.raw`\b(?:split|divide|break|chop|cut)${FILM} (?:in|into|to) (?:(?:(?:two|2|equal) )*(?:half|halves)|thirds|quarters|(?:\d+|\p{L}+)[ -]?(?:min|sec|hour)\p{L}*(?: long)? (?:parts|pieces|chunks|segments|sections|bits))\b`,
  'iu',
)
/** "Part C the rest", "and the rest", behind parts that begin with the film */
const REST =
  /(?<=\d[\s,;&⏎-]*(?:and )?(?:\p{L}+ \p{L}:? )?)the (?:rest|remainder)(?=\s*(?:$|[,.;!⏎]))/iu

const pieceOf = (fromMs: number, toMs?: number): string =>
  `${clockOf(fromMs)} to ${toMs === undefined ? 'the end' : clockOf(toMs)}`

/** The times at which a film is to be split, from its start */
function bordersIn(text: string): { start: number; end: number; bordersMs: number[] } | undefined {
  const found = SPLIT_AT.exec(text)
  const times = clocksIn(text).filter(({ start }) => start > (found?.index ?? Infinity))
  if (!found || times.length === 0) return undefined
  return {
    start: found.index,
    end: times.at(-1)!.end,
    bordersMs: [0, ...times.map(({ ms }) => ms)],
  }
}

/** "Split it at 0:40" with both parts, and "0:00 to 0:40 and the rest" with where that lies */
export function withPiecesSpelt(text: string, { state }: Present): string {
  if (state !== 'none') return text
  const { start, end, bordersMs } = bordersIn(text) ?? { start: 0, end: 0, bordersMs: [] }
  const pieces = bordersMs.map((ms, at) => pieceOf(ms, bordersMs[at + 1])).join(', ')
  const split = text.slice(0, start) + pieces + text.slice(end)
  return split.replace(REST, (rest, at: number) => {
    const before = clocksIn(split.slice(0, at))
    return before[0]?.ms === 0 ? pieceOf(before.at(-1)!.ms) : rest
  })
}

const MOST_WORDS_BESIDE = 4

/** Whether a film is only to be split into pieces that are too long for clips, or that nobody can count. */
export function isOnlySplit(text: string, { state }: Present): boolean {
  if (state !== 'none') return false
  const { start, end, bordersMs = [] } = bordersIn(text) ?? {}
  const isLong = bordersMs.some((ms, at) => (bordersMs[at + 1] ?? ms) - ms > LONGEST_CLIP_MS)
  const split = isLong ? text.slice(start, end) : EVENLY.exec(text)?.[0]
  if (split === undefined) return false
  const beside = text.replace(split, '').match(/\p{L}+|\d+/gu) ?? []
  return beside.length <= MOST_WORDS_BESIDE
}
