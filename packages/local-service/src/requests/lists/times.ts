import { readOnce } from '../kept.ts'
import { IN_LETTERS, inDigits } from '../words/numbers.ts'

export const SECOND = 1_000
export const MINUTE = 60 * SECOND
const HOUR = 60 * MINUTE

/** "The second hour" has no second in it. */
const UNIT = String.raw`(?:s|secs?|seconds?(?! (?:half|third|quarter|part|hour|minute))|m|mins?|minutes?|h|hrs?|hours?)\b`

export type Duration = {
  ms: number
  /** It names no unit: "the last 20". */
  isBare: boolean
}

const unitMsOf = (unit: string): number =>
  unit.startsWith('s') ? SECOND : unit.startsWith('m') ? MINUTE : HOUR

/** Every amount as a number with its unit: "half an hour" is "0.5 hour". */
const inNumbers = (text: string): string =>
  inDigits(text)
    .replaceAll(/\b(?:more|full|whole|good) (?=m|s|h)/g, '')
    .replaceAll(/\b(\d+) and an? half\b/g, '$1.5')
    .replaceAll(new RegExp(String.raw`\b(?:(\d+)|an?) (${UNIT}) and an? half\b`, 'g'), '$1.5 $2')
    .replaceAll(/(?<!\d)\.5/g, '1.5')
    .replaceAll(/\b3 quarters of an?\b/g, '0.75')
    .replaceAll(/\b(?:(?:an?|1) )?quarter(?: of(?: an?)?)?(?= (?:m|h))/g, '0.25')
    .replaceAll(new RegExp(String.raw`\bhalf (?:an? )?(?=${UNIT})`, 'g'), '0.5 ')
    .replaceAll(
      new RegExp(
        String.raw`\b(?!the second\b)(?:an?|the|first|second|third|last|opening|final|closing) (?=${UNIT})`,
        'g',
      ),
      (word) => `${word.trim()} 1 `,
    )

const DURATION = new RegExp(
  String.raw`(?<clock>\d+(?::\d\d)+)|(?<amount>\d+(?:[.,]\d+)?)(?!(?:st|nd|rd|th)\b(?! ${UNIT}))(?:st|nd|rd|th)?(?:[\s-]*(?<unit>${UNIT}(?!-))(?:,? (?:and )?(?<rest>\d+)(?![\d:.]| *(?:to|or|-)\b)(?: ?(?<restUnit>${UNIT}))?)?)?`,
  'g',
)

function clockMsOf(clock: string): number {
  const [seconds = 0, minutes = 0, hours = 0] = clock.split(':').map(Number).toReversed()
  return seconds * SECOND + minutes * MINUTE + hours * HOUR
}

/** "5:20", "1:05:20" */
export function clockOf(ms: number): string {
  const seconds = Math.round(ms / SECOND)
  const parts = [Math.floor(seconds / 3_600), Math.floor(seconds / 60) % 60, seconds % 60]
  const shown = parts[0] === 0 ? parts.slice(1) : parts
  return shown.map((part, at) => (at > 0 ? String(part).padStart(2, '0') : part)).join(':')
}

/** Each duration that some words name: "two and a half minutes", "a minute forty", "1:30", "45". */
export const durationsIn = (text: string, bareMs = SECOND): Duration[] =>
  [...inNumbers(text).matchAll(DURATION)].map(({ groups = {} }) => {
    const { clock, amount = '', unit, rest, restUnit } = groups
    if (clock) return { ms: clockMsOf(clock), isBare: false }
    const number = Number(amount.replace(',', '.'))
    if (!unit) return { ms: number * bareMs, isBare: true }
    const restMs = restUnit ? unitMsOf(restUnit) : unitMsOf(unit) / 60
    return { ms: number * unitMsOf(unit) + Number(rest ?? 0) * restMs, isBare: false }
  })

/** A time that nobody can take for another number, where it stands in a text. */
export type Time = {
  start: number
  end: number
  ms: number
  /** "30 seconds" tells how long something lasts. */
  kind: 'clock' | 'length'
}

/** "1:04", "00:01:04:12", "00:01:04,120", but not "5:00 pm": frames and thousandths count for nothing. */
const CLOCK = String.raw`(?<![\d:]|\d\.)(?<clock>(?:\d{1,2}:)?\d{1,3}:[0-5]\d)(?:[:;]\d\d|[.,]\d{1,3})?(?!:?\d| ?[ap]\.?m\b)`
const [H, M, S] = ['h(?:ours?|rs?)?', `m(?:in(?:ute)?s?)?|['’′]`, `s(?:ec(?:ond)?s?)?|["”″]|''`]
/** "1m04s", "1 min 4 sec", "1'04" */
const MEASURED = String.raw`(?<![\d:.,])(?:(?<hours>\d{1,2}) ?(?:${H}) ?)?(?<minutes>\d{1,3}) ?(?:${M}) ?(?<seconds>[0-5]?\d)(?: ?(?:${S})(?!\p{L})|(?<=\d\d)(?![\p{L}\d:]))`
const LENGTH = String.raw`(?<![\d:.,])(?<length>(?:\d+(?:[.,]\d+)?[ -]?|\b(?:${IN_LETTERS})[ -])(?:${H}|m(?:in(?:ute)?s?)?|s(?:ec(?:ond)?s?)?)|\b(?:an?|the) (?:minute|hour))(?!\p{L})`
const TIME = new RegExp(`${CLOCK}|${MEASURED}|${LENGTH}`, 'giu')

export const timesIn = readOnce((text): Time[] =>
  [...text.matchAll(TIME)].map(({ 0: said, index, groups = {} }) => {
    const { clock, hours = 0, minutes, seconds = 0, length } = groups
    const measured = [hours, minutes, seconds].join(':')
    return {
      start: index,
      end: index + said.length,
      ms: length ? durationsIn(length)[0]!.ms : clockMsOf(clock ?? measured),
      kind: length ? 'length' : 'clock',
    }
  }),
)

export const isClock = (time?: Time): boolean => time?.kind === 'clock'
export const clocksIn = (text: string): Time[] => timesIn(text).filter(isClock)
