import { wordLikenessOf } from '../english/word-likeness.ts'
import { isSmallWord, stemOf, wordsIn } from '../english/words.ts'
import { inDigits } from '../requests/index.ts'

/** Words that hold others together tell a little, where several sentences may be meant. */
const WORTH_OF_SMALL = 0.1
const WORTH_OF_TYPO = 0.9
const WORTH_OF_LIKENESS = 0.8
/** So many words in a row are quoted, whatever else is said around them. */
const FEWEST_QUOTED = 3
const MOST_OF_QUOTE = 1 / 2
const SHORTEST_MISTYPED = 4
const LONG = 8

/** "1979" is said as "nineteen seventy-nine". */
const spokenWordsIn = (text: string): string[] =>
  wordsIn(inDigits(text).replaceAll(/\b(1[1-9]|20)(\d\d)\b/g, '$1 $2')).map((word) =>
    word.replace(/['’]/g, ''),
  )

/** By so many letters two words differ: left out, added, wrong or changed about. */
function typosBetween(one: string, other: string): number {
  const rows = [Array.from({ length: other.length + 1 }, (_, at) => at)]
  for (let at = 1; at <= one.length; at++) {
    const [before, last] = [rows.at(-2), rows.at(-1)!]
    const row = [at]
    for (let to = 1; to <= other.length; to++) {
      const isSame = one[at - 1] === other[to - 1]
      const isTurned = one[at - 1] === other[to - 2] && one[at - 2] === other[to - 1]
      const ways = [last[to]! + 1, row[to - 1]! + 1, last[to - 1]! + Number(!isSame)]
      row.push(Math.min(...ways, isTurned && before ? before[to - 2]! + 1 : Infinity))
    }
    rows.push(row)
  }
  return rows.at(-1)!.at(-1)!
}

function isMistyped(one: string, other: string): boolean {
  const length = Math.min(one.length, other.length)
  const most = length >= LONG ? 2 : 1
  return (
    length >= SHORTEST_MISTYPED &&
    one[0] === other[0] &&
    Math.abs(one.length - other.length) <= most &&
    typosBetween(one, other) <= most
  )
}

/** How surely one word is said with another, from 0 to 1 */
function saidAs(word: string, other: string): number {
  if (word === other || stemOf(word) === stemOf(other)) return 1
  if (isSmallWord(word) || /\d/.test(word)) return 0
  return isMistyped(word, other) ? WORTH_OF_TYPO : WORTH_OF_LIKENESS * wordLikenessOf(word, other)
}

/** The most words that both say in a row, and where these begin in the other */
function longestRun(one: string[], other: string[]): { count: number; at: number } {
  let most = { count: 0, at: 0 }
  for (const from of one.keys()) {
    for (const at of other.keys()) {
      let count = 0
      while (one[from + count] !== undefined && one[from + count] === other[at + count]) count++
      if (count > most.count) most = { count, at }
    }
  }
  return most
}

/** How many words a sentence says before a quote of it, and behind that; none where it is no quote */
export function saidBeside(quote: string, { text }: { text: string }) {
  const [quoted, words] = [spokenWordsIn(quote), spokenWordsIn(text)]
  const { count, at } = longestRun(quoted, words)
  const isQuoted = count >= FEWEST_QUOTED && count === quoted.length
  return { before: isQuoted ? at : 0, behind: isQuoted ? words.length - at - count : 0 }
}

/**
 * How much of some words each sentence says, from 0 to 1: nobody has to quote it to the letter, and a word
 * that several of them say tells less.
 */
export function sharesSaid(words: string, sentences: { text: string }[]): number[] {
  const named = spokenWordsIn(words)
  const spoken = sentences.map(({ text }) => spokenWordsIn(text))
  const said = [...new Set(named)].map((word) => {
    const shares = spoken.map((each) => Math.max(0, ...each.map((other) => saidAs(word, other))))
    const places = shares.reduce((sum, share) => sum + share, 0)
    const worth = isSmallWord(word) ? WORTH_OF_SMALL : 1
    return { shares, worth: worth / Math.max(1, Math.sqrt(places)) }
  })
  const whole = said.reduce((sum, { worth }) => sum + worth, 0)
  // "Not these two" names no sentence with a number.
  const isTelling = named.some((word) => !isSmallWord(word) && !/^\d$/.test(word))
  // A word that is only like another one names nothing by itself.
  const isSaid = (at: number): boolean =>
    said.some(({ shares, worth }) => shares[at]! >= WORTH_OF_TYPO && worth > WORTH_OF_SMALL)
  return spoken.map((each, at) => {
    const told = said.reduce((sum, { shares, worth }) => sum + worth * shares[at]!, 0)
    const { count: run } = longestRun(named, each)
    const isQuoted = run >= FEWEST_QUOTED && run >= named.length * MOST_OF_QUOTE
    return Math.max(isTelling && isSaid(at) ? told / whole : 0, isQuoted ? run / named.length : 0)
  })
}

const FEWEST_IN_ROW = 4

/**
 * Where a text says several words in a row just as one of these sentences does; at the end of a clause,
 * a few will do.
 */
export function quotesOf(text: string, sentences: { text: string }[]) {
  const found = [...text.matchAll(/[\p{L}\p{N}]+(?:['’]\p{L}+)?/gu)]
  const plain = (word: string): string => word.toLowerCase().replace(/['’]/g, '')
  const own = found.map(([word]) => plain(word))
  const spoken = sentences.map((each) => ` ${wordsIn(each.text).map(plain).join(' ')} `)
  const isSaid = (from: number, to: number): boolean =>
    to <= own.length && spoken.some((each) => each.includes(` ${own.slice(from, to).join(' ')} `))
  const quotes: { start: number; end: number }[] = []
  for (let from = 0; from < own.length; from++) {
    let to = from + FEWEST_QUOTED
    if (!isSaid(from, to)) continue
    while (isSaid(from, to + 1)) to++
    const last = found[to - 1]!
    const end = last.index + last[0].length
    if (to - from < FEWEST_IN_ROW && !/^\s*(?:[,.;:!?]|$)/.test(text.slice(end))) continue
    quotes.push({ start: found[from]!.index, end })
    from = to - 1
  }
  return quotes
}
