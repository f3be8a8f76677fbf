/*
 * Prints how the judged messages came out: the failures one by one, then the shares that are
 * right, overall and by kind, and the times. The shares need at least one message.
 */
import { medianOf } from '../report.ts'
import type { JudgedMessage } from './judge-scene.ts'

/**
 * No clips are told as an empty text, which makes messages at the very beginning a kind of their
 * own.
 */
const kindOf = ({ sign, there }: JudgedMessage): string =>
  there === '' ? `${sign} before any clip is there` : sign

function reportShare(what: string, judged: JudgedMessage[]): void {
  const share = judged.filter(({ isRight }) => isRight).length / judged.length
  console.log(`${(share * 100).toFixed(1).padStart(5)} % right of ${judged.length} ${what}`)
}

export function reportFailures(judged: JudgedMessage[]): void {
  for (const each of judged.filter(({ isRight }) => !isRight)) {
    const { film, sign, text, there, wanted, came, buttons, isOffered } = each
    console.log(`${film}  ${sign} ${text}`)
    console.log(`  there: ${there || 'none'}\n  wanted: ${wanted}\n  came: ${came}`)
    console.log(`  ${isOffered ? 'offered' : 'buttons'}: ${buttons.join(' | ')}\n`)
  }
}

export function reportShares(judged: JudgedMessage[]): void {
  reportShare('messages', judged)
  const kinds = [...Map.groupBy(judged, kindOf)].toSorted(([a], [b]) => (a < b ? -1 : 1))
  for (const [kind, own] of kinds) reportShare(kind, own)
  // Offered is noted just where the answer itself was not right, so this share comes on top of the
  // right ones.
  const offered = judged.filter(({ isOffered }) => isOffered).length / judged.length
  console.log(`${(offered * 100).toFixed(1).padStart(5)} % of all right with one press of a button`)
  const times = judged.map(({ ms }) => ms).toSorted((a, b) => a - b)
  // Of 20 sorted times this takes index 18, the second slowest.
  const [median, slow] = [medianOf(times), times[Math.floor(times.length * 0.9)]!]
  console.log(`ms for an answer: ${median.toFixed()}, at the 90th percentile ${slow.toFixed()}`)
}
