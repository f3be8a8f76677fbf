/** What stands in front of a line that is one of several: "1. ", "b) ", "#3 ", "Clip 4 - ", "• " */
const COUNTED =
  /^(?<shape>\s*(?:[([#]|(?:\p{L}+ )(?:#|no\.? |nr\.? )?)?)(?<count>\d{1,3}|[a-z])(?:\uFE0F?\u20E3\s*|\t\s*|\s*[.):\]–—-]+\s+|(?<=[#]\d+|\p{L} #?\d+)\s+)(?=\S)/iu
const SIGN = /^\s*[^\s\p{L}\p{N}"'“”‘’([{@#$€£¿¡.…<*•–⏎-]{1,3}\s+(?=\S)/u

const valueOf = (count: string): number =>
  /\d/.test(count) ? Number(count) : count.toLowerCase().codePointAt(0)! - 96

type Mark = { length: number; shape: string; value: number }

function markIn(line: string): Mark | undefined {
  const found = COUNTED.exec(line)
  const { shape = '', count = '' } = found?.groups ?? {}
  if (!found) return undefined
  return { length: found[0].length, shape: shape.trim().toLowerCase(), value: valueOf(count) }
}

const PARTING = / ⏎ |\n/

/**
 * With a dash in front of each line of a list: whoever reads messages would count clips by its numbers.
 * Only numbers that count up are such marks.
 */
export function withDashes(text: string): string {
  const lines = text.split(PARTING)
  const marks = lines.map(markIn)
  const isNext = (one: Mark | undefined, next: Mark | undefined): boolean =>
    one !== undefined && next?.shape === one.shape && next.value === one.value + 1
  const isCounted = marks.map(
    (mark, at) =>
      isNext(
        marks.slice(0, at).findLast((each) => each),
        mark,
      ) ||
      isNext(
        mark,
        marks.slice(at + 1).find((each) => each),
      ),
  )
  return lines
    .map((line, at) =>
      isCounted[at] ? `- ${line.slice(marks[at]!.length)}` : line.replace(SIGN, '- '),
    )
    .join(' ⏎ ')
}
