import { inDigits, ORDINALS } from '../words/numbers.ts'
import { edgeNamed, ordinalIn, shareNamed } from './edges.ts'
import { END, pointAt, type Span, START } from './points.ts'
import { type Duration, durationsIn, MINUTE } from './times.ts'

/** "From 6:40 on", "minute 12 to 15", "after the first hour": its times are points of the video. */
const OF_POINTS =
  /\d:\d\d|\d'\d|\b(?:from(?! the (?:start|beginning|end)\b(?! to\b))|between|after|past|since|before(?! the end)|until|till?|up to|through|as far as|not later than|around|at(?= \d)|minutes? \d+|\d+ minutes in|\d+(?:st|nd|rd|th) (?:minute|hour))\b|\d\s*[-–—]\s*\d|\d+(?: ?[a-z]+)? to \d+/i
const UNTIL = /\b(?:before|until|till?|up to|as far as|not later than|to)\b(?! the end)/i
const SINCE = /\b(?:from|after|past|since|(?:start|begin)\p{L}*|on|onwards?|to the end)\b|\+/iu

function betweenPoints(said: string, [first, second]: Duration[]): Span | undefined {
  if (!first) return undefined
  if (second) return { from: pointAt(first.ms), to: pointAt(second.ms) }
  // "From 3:10 up to the applause"
  const isStart = /^(?:from|after|since) \d/i.test(said)
  if (!isStart && UNTIL.test(said)) return { from: START, to: pointAt(first.ms) }
  // "At minute 12"
  return { from: pointAt(first.ms), to: SINCE.test(said) ? END : pointAt(first.ms + MINUTE) }
}

/** "After the third minute" */
const ORDINAL = new RegExp(String.raw`\b(?:${ORDINALS.join('|')})\b(?= (?:minute|hour)\b)`, 'g')

/** The part of a film that some words name; a number without a unit is of so many milliseconds. */
export function spanNamed(said: string, bareMs: number): Span | undefined {
  const text = inDigits(said).replaceAll(/\b(\d{1,2})\.([0-5]\d)\b/g, '$1:$2')
  const counted = text.replaceAll(ORDINAL, (word) => `${ORDINALS.indexOf(word) + 1}th`)
  const isOfPoints =
    OF_POINTS.test(text) || (OF_POINTS.test(counted) && ordinalIn(text) === undefined)
  if (isOfPoints) return betweenPoints(counted, durationsIn(counted, bareMs))
  const durations = durationsIn(text, bareMs)
  const isShare = durations.every(({ isBare }) => isBare)
  return (isShare ? shareNamed(text) : undefined) ?? edgeNamed(text, durations)
}
