import type { TimedSpan } from './points.ts'
import { saidSpansIn } from './said-spans.ts'
import { lasting, PAIR, type Rule, RULES } from './span-rules.ts'
import { clocksIn, isClock, type Time, timesIn } from './times.ts'

/** How the times of a line stand that is one of several like it. */
export type Columns = {
  /** Whatever stands between them, they are those of one part. */
  isPair: boolean
  /** How many there are, and which of them tell nothing new */
  count: number
  repeated: number[]
}

/** Without those that a column of a table only repeats */
function newTimesIn(text: string, { count, repeated }: Columns): Time[] {
  const clocks = clocksIn(text)
  const old = clocks.length === count ? repeated.map((at) => clocks[at]!.start) : []
  return timesIn(text).filter(({ start }) => !old.includes(start))
}

/** One or two times of a text, with what stands before them since the last part */
type Told = { text: string; before: string; first: Time; second?: Time }

function fits(rule: Rule, { text, before, first, second }: Told): boolean {
  const last = rule.between ? second : first
  return (
    last !== undefined &&
    (rule.before?.test(before) ?? true) &&
    (rule.between?.test(text.slice(first.end, last.start)) ?? true) &&
    (rule.behind?.test(text.slice(last.end)) ?? true) &&
    (rule.isOf?.(first, second) ?? true)
  )
}

function spanOf(rule: Rule | undefined, { text, before, first, second }: Told): TimedSpan {
  if (!rule) return { ...lasting(first.ms, 0), start: first.start, end: first.end, isPoint: true }
  const last = rule.between ? second! : first
  const opening = rule.before?.exec(before)?.[0] ?? ''
  const closing = rule.behind?.exec(text.slice(last.end))?.[0] ?? ''
  return {
    ...rule.spanOf(first.ms, last.ms),
    start: first.start - opening.length,
    end: last.end + closing.length,
  }
}

/** All parts of a film that the times of a line tell. */
export function spansIn(text: string, columns?: Columns): TimedSpan[] {
  const spans = saidSpansIn(text)
  if (spans.length > 0) return spans
  const times = columns ? newTimesIn(text, columns) : timesIn(text)
  for (let at = 0; at < times.length;) {
    const [first, second] = [times[at]!, times[at + 1]]
    const told = { text, before: text.slice(spans.at(-1)?.end ?? 0, first.start), first, second }
    const isOfPair = columns?.isPair && isClock(first) && isClock(second)
    const rule = isOfPair ? PAIR : RULES.find((each) => fits(each, told))
    if (rule || isClock(first)) spans.push(spanOf(rule, told))
    at += rule?.between ? 2 : 1
  }
  return spans
}
