import { messageReadingOf, type Present } from '@kavrix/request-reader'

import { withKnownTimes } from './known-times.ts'

/** What stands in front of a line that is one of several: "1. ", "b) ", "03 ", "#3 ", "No. 4 ", "Clip 5 - " */
const COUNTED =
  /^(?<shape>\s*(?:[([#]|\p{L}+\.? (?:#|no\.? |nr\.? )?)?)(?<count>\d{1,3}|[a-z])(?:\uFE0F?\u20E3\s*|\t\s*|\s*[.):\]/–—-]+\s+|(?<=[#]\d+|\p{L}\.? #?\d+|^\s*0\d)\s+)(?=\S)/iu
/** "✅ ", "→ " */
const SIGN = /^\s*[^\s\p{L}\p{N}"'“”‘’([{@#$€£¿¡.…<*•–⏎-]{1,3}\s+(?=\S)/u
/** "1. Bread, 2. cake, 3. pie" */
const WITHIN = /(?:^|[\s,;]+)(?<count>\d{1,2})[.)]\s+(?=\p{L})/gu

const valueOf = (count: string): number =>
  /\d/.test(count) ? Number(count) : count.toLowerCase().codePointAt(0)! - 96

type Mark = { length: number; shape: string; value: number }

function markIn(line: string): Mark | undefined {
  const found = COUNTED.exec(line)
  const { shape = '', count = '' } = found?.groups ?? {}
  if (!found) return undefined
  return { length: found[0].length, shape: shape.trim().toLowerCase(), value: valueOf(count) }
}

/** "1 bread 2 cake 3 pie", but not "1 about bread, 2 about cake, 3 about pie" */
const BARE =
  /(?:^|[\s,;]+)(?<count>\d{1,2})\s+(?=\p{L})(?!(?:about|of|on|for|from|with|in|at|more|others?|clips?|shorts?|reels?|x|s|secs?|seconds?|m|mins?|minutes?|h|hours?|credits?)\b)/giu

/** The lines of a list that somebody has written in one */
function partedAtNumbers(line: string): string[] {
  const isListBy = (sign: RegExp, least: number): boolean => {
    const counts = [...line.matchAll(sign)].map(({ groups }) => Number(groups!.count))
    return counts.length >= least && counts.every((count, at) => count === at + 1)
  }
  const sign = isListBy(WITHIN, 2)
    ? WITHIN
    : /^\s*1 /.test(line) && isListBy(BARE, 3)
      ? BARE
      : undefined
  return sign
    ? line
        .replaceAll(sign, '\n$<count>. ')
        .split('\n')
        .filter((part) => part.trim())
    : [line]
}

const PARTING = / ⏎ |\n/

const NO = /\s*[❌❎🚫⛔✗✘✖👎]\uFE0F?/gu
const YES = /\s*[✅✔✓☑👍]\uFE0F?/gu

/** Beside signs for "no", a tick means "yes"; by itself it only opens a line. */
const inWords = (text: string): string =>
  text.search(NO) < 0 ? text : text.replaceAll(NO, ' no ').replaceAll(YES, ' yes ')

const QUESTION = /^([^"“”]*)\?\s*$/

/** What was asked in the film is a subject here: nobody asks "Clip 2: What did it cost?" themselves. */
function itemOf(line: string, { length, shape }: Mark): string {
  const isOfClip = /\p{L}/u.test(shape)
  return line.slice(length).replace(QUESTION, isOfClip ? '"$1?"' : '$1')
}

/**
 * With a dash in front of each line of a list: whoever reads messages would count clips by its numbers.
 * Only numbers that count up are such marks.
 */
function withDashes(text: string): string {
  const lines = inWords(text).split(PARTING).flatMap(partedAtNumbers)
  const marks = lines.map(markIn)
  const isNext = (one: Mark | undefined, next: Mark | undefined): boolean =>
    one !== undefined && next?.shape === one.shape && next.value === one.value + 1
  const isCounted = (at: number): boolean => {
    const before = marks.slice(0, at).findLast((each) => each)
    const behind = marks.slice(at + 1).find((each) => each)
    return isNext(before, marks[at]) || isNext(marks[at], behind)
  }
  return lines
    .map((line, at) => (isCounted(at) ? `- ${itemOf(line, marks[at]!)}` : line.replace(SIGN, '- ')))
    .join(' ⏎ ')
}

/**
 * A message with each line of its lists behind a dash. Once there are clips, "1. super 2. too long" may speak
 * of these, unless further ones are wanted.
 */
export function inLines(text: string, present: Present): string {
  const listed = withDashes(text)
  const isOfOthers =
    present.state !== 'made' ||
    listed === text ||
    messageReadingOf(withKnownTimes(listed), present)?.acts.includes('more')
  return isOfOthers ? listed : text
}
