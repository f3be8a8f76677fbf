import type { Present } from '@kavrix/request-reader'

import { isSmallWord } from '../../english/words.ts'
import { WEEKDAY } from '../posting-time.ts'
import { IN_LETTERS, inDigits } from '../words/numbers.ts'

const MONTH = String.raw`(?:jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec)\p{L}*`
const DAY = `(?:today|tomorrow|tonight|noon|morning|afternoon|evening|o'?clock|${WEEKDAY})`
const DATE = String.raw`(?:\d{1,2}(?:st|nd|rd|th|\.)? (?:of )?${MONTH}|${MONTH} \d{1,2}(?:st|nd|rd|th)?)(?:,? \d{4})?`
/** What happens at a time of the day */
const EVENT = '(?:deadline|due|doors|event|meeting|appointment|slot):?'
const POSTING = '(?:post|publish|upload|schedul|live)\\w*'
const READY = String.raw`(?:ready|done|finish(?:ed)?|needed|needs? (?:it|them|these|those)|deliver(?:ed|y)?|send|sent)(?: (?:it|them|this|these|me|us|all))*`
const HOUR = String.raw`(?:[01]?\d|2[0-3]):[0-5]\d(?![\d:])`
const HOURS = `${HOUR}(?:(?: ?- ?| to | and | until )${HOUR})?`

const OTHERS = [
  // "Part 2 of 3"
  String.raw`\b(?:part|episode|chapter|lesson|module|volume|season|day|week) \d+(?: of |/)\d+\b`,
  // "24/7", "the 50/50 joke", "before 3/2"
  String.raw`(?<![\d/])\d+(?:/\d+)+(?![\d/])`,
  // "Order #4471"
  String.raw`#\d{3,}\b`,
  // "The 10k run", but not "4K"
  String.raw`\b(?![48]k)\d+k\b`,
  String.raw`\b\d{1,2} o['’]clock\b`,
  // "He runs 5:30 per km"
  String.raw`(?<![\d:])\d+:\d\d(?=(?: per |/| an? )(?:km|k|mile|m|lap|round|hour)\b)`,
  // "Doors 18:45"
  `\\b${EVENT} ${HOURS}`,
  // "Before 18:00 today", "posting it at 18:30", "Sat 14 June, 19:30"
  `(?<![\\d:.,-])${HOUR}(?=,? (?:on |this |next )?${DAY}\\b)`,
  `(?<=\\b(?:${DAY}|${EVENT}|${POSTING})(?: (?:at|by|before|until|till|around|from|between|on|it|them|this|is))* )${HOURS}`,
  `(?<=\\b${DATE},? (?:at )?)${HOUR}`,
  // "I need the second one by 17:00"
  `(?<=\\bby )${HOUR}`,
  // "Please deliver before 17:00"
  `(?<=\\b${READY} (?:by|before|until) )${HOUR}`,
]
/** "Post the first one at 18:00 and the second at 19:00" */
const IS_POSTED = new RegExp(String.raw`^\W*(?:please )?${POSTING}\b`, 'i')
const POSTED_AT = new RegExp(`(?<=\\bat )${HOUR}`, 'g')
const OTHER = new RegExp(OTHERS.join('|'), 'giu')

/** "2 out of 3 people", "one in 10": of clips that are planned, these would be two, or one. */
const SHARE = new RegExp(
  String.raw`\b(?:\d+|${IN_LETTERS}) (?:out of|in) (?:\d+|${IN_LETTERS})\b(?![:.,]?\d| ?(?:s|m|h)\b| ?(?:sec|min|hour))`,
  'gi',
)

/** "From nine to five": nobody counts down who has ordered nothing yet. */
const FALLING = /(?<![\p{L}\d:.,/-])(\p{L}+|\d+) to (\p{L}+|\d+)(?![\p{L}\d:.,/-])/giu
const isFalling = (one: string, other: string): boolean =>
  Number(inDigits(one)) > Number(inDigits(other))

/** A word that nobody knows, as long as the number is */
const asWord = (number: string): string =>
  number.replaceAll(/[\p{L}\d#]/gu, 'x').replaceAll(/[^x]/g, "'")

/** "Work/life balance", "the yes/no game" */
const PAIRED = /(?<![^\s("“])\p{L}+\/\p{L}+(?= (\p{L}+))/giu

/**
 * A text in which numbers that are neither times of a film nor count clips are words, and pairs of words that
 * name one thing are one. All else keeps its place.
 */
export function withoutOtherNumbers(text: string, { state }: Present): string {
  const named = text
    .replaceAll(OTHER, asWord)
    .replaceAll(PAIRED, (pair, next: string) =>
      isSmallWord(next.toLowerCase()) && next !== 'of' ? pair : pair.replace('/', "'"),
    )
  if (state !== 'none') return IS_POSTED.test(text) ? named.replaceAll(POSTED_AT, asWord) : named
  return named
    .replaceAll(SHARE, asWord)
    .replaceAll(FALLING, (range, one: string, other: string) =>
      isFalling(one, other) ? asWord(range) : range,
    )
}
