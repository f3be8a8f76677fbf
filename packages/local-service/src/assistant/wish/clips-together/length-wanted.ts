import { firstOrderOf, lengthToldIn, type Reading } from '../../../requests/index.ts'
import type { JoinedClip } from '../../../runs/brief.ts'
import { lastingAfter } from '../clips-wanted/shown/changes-wanted.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'

/** How long a clip is to be; what is said of that behind other words is read by itself. */
export const lengthIn = (order: string): string | undefined =>
  [order, ...order.split(/[,.;]/).map((part) => `1 clip, ${part}`)]
    .map((each) => firstOrderOf(each).length?.phrase)
    .find(Boolean)

const EACH = /\b(?:each|per clip|apiece)\b/i
/** "Two long ones, 40 seconds each" are as long as that, and not what they show. */
const OF_VIDEOS =
  /(?<!\b(?:the|these|those|my|all|first|last|of) )\b(?:two|three|four|[2-9]) (?:(?!clips|videos)[\p{L}]+ ){0,2}(?:ones|clips|videos|films|reels)\b[^.;:]*\b(?:each|per clip|apiece)\b/iu

/** How long a message wants the clip to be that is put together of these: "20 seconds of each", too */
export function lengthWanted(
  said: Reading,
  joins: JoinedClip[],
  wish: Wish,
  facts: Facts,
  before?: string,
): string | undefined {
  const parts = joins.flatMap((clip) => clip.parts)
  const allMs = parts.reduce((sum, part) => sum + part.endMs - part.startMs, 0)
  const wholeMs = (before && lengthToldIn(before)?.bestMs) || allMs
  const isOfPieces = EACH.test(said.text) && !OF_VIDEOS.test(said.text)
  const count = isOfPieces ? joins.length : 1
  const extent = said.looks.length === 'more' ? 'longer' : 'lasting'
  const lasting = lastingAfter(said, extent, wholeMs / count, wish, facts, true)
  const length = lasting && count > 1 ? lengthToldIn(lasting) : undefined
  if (!length) return lasting
  const isLimit = length.phrase.startsWith('up to')
  const seconds = Math.round((count * (isLimit ? length.mostMs : length.bestMs)) / 1_000)
  return `${isLimit ? 'up to' : 'about'} ${seconds} seconds`
}
