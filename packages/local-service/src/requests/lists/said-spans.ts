/*
 * Finds the parts of a film that a text marks with quoted words, on both sides or with a clock
 * time on one. Quotes and clock times become edges in the order of the text. One walk over these
 * splits a quote at its ellipsis, joins an edge to the next, or lets a lone quote run to an end of
 * the film. When nothing comes of it, spansIn turns to its rules for times.
 */
import { doOverlap, inOrder } from '../marked/passages.ts'
import { CLOSING, END, type Point, pointAt, SIGN, START, type TimedSpan, UNTIL } from './points.ts'
import { clocksIn } from './times.ts'

/**
 * A letter must stand inside, so a quoted "3:10" stays a clock. In single quotes an apostrophe
 * between letters closes nothing: 'that's it' is one quote.
 */
const QUOTED =
  /(?<![\p{L}\d])(?:["„«](?<double>[^"“»⏎\n]*\p{L}[^"“»⏎\n]*)["“»]|['‘](?<single>(?:[^'’⏎\n]|(?<=\p{L})['’](?=\p{L}))*\p{L}[.!?,]?)['’](?!\p{L}))/gu
/**
 * Letters are needed on both sides, so "and then..." only trails off and stays a single point.
 */
const ELLIPSIS = /^(.*\p{L}.*?)[\s[(]*(?:\.{3}|…)[\s\])]*(.*\p{L}.*)$/u
const UNTIL_WORDS = String.raw`${SIGN}+(?:(?:and|then|und|y|e|et|it|he|she|they)${SIGN}+){0,2}(?:${UNTIL})${SIGN}+(?:(?:at|on|with|after|where|when|the|part|words?|i|we|he|she|they|says?|said|saying|just)${SIGN}+){0,5}`
const LINK = new RegExp(`^${UNTIL_WORDS}$`, 'iu')
const DASH = new RegExp(`^${SIGN}*[-–—…→]+${SIGN}*$`, 'u')
const BETWEEN = /\bbetween $/i
/** What is to be written somewhere is no part of the film. */
const WRITTEN =
  /\b(?:titles?|headlines?|hooks?|captions?|subtitles?|texts?|words?|spell\w*|call\w*|rename|change|replace|typo|writes?|wrote)\b[^.!?]*$/i

/** Where a part begins or ends */
type Edge = { start: number; end: number; point: Point }

/** What a part with a single quote has on its other side: "after …", "from the start to …", "… to the end" */
const OPENINGS: [RegExp, (said: Point) => Pick<TimedSpan, 'from' | 'to'>][] = [
  [/\b(?:after|behind) $/i, (said) => ({ from: { ...said, isBeside: true }, to: END })],
  [/\bbefore $/i, (said) => ({ from: START, to: { ...said, ...END, isBeside: true } })],
  [
    /\b(?:(?:the )?(?:start|beginning) )?(?:to|until|till?|up to) $/i,
    (said) => ({ from: START, to: { ...said, ...END } }),
  ],
]
const TO_END = new RegExp(String.raw`^(?:${UNTIL_WORDS}${CLOSING}\b| on(?:wards?)?\b)`, 'iu')

function spanOf(from: Edge, to: Edge): TimedSpan {
  const closing = to.point.said ? { ...END, said: to.point.said } : to.point
  return { from: from.point, to: closing, start: from.start, end: to.end }
}

/** A quote whose part has no other edge than the film's */
function openSpanOf({ start, end, point }: Edge, text: string): TimedSpan[] {
  const [closing] = TO_END.exec(text.slice(end)) ?? []
  if (closing) return [{ from: point, to: END, start, end: end + closing.length }]
  return OPENINGS.flatMap(([words, partOf]) => {
    const [opening] = words.exec(text.slice(0, start)) ?? []
    // The part also covers the words before it: in 'all after "The wasps"' the quote begins at 10,
    // the part at 4.
    return opening ? [{ ...partOf(point), start: start - opening.length, end }] : []
  }).slice(0, 1)
}

/** From "In August the wasps came" to "that saved the rest", or to 3:50 */
export function saidSpansIn(text: string): TimedSpan[] {
  const quotes = [...text.matchAll(QUOTED)].map(({ 0: { length }, index, groups = {} }): Edge => {
    const said = (groups.double ?? groups.single)!.trim()
    return { point: { ...START, said }, start: index, end: index + length }
  })
  // A time inside a quote is something said there, and no edge.
  const clocks = clocksIn(text)
    .filter((clock) => !quotes.some((quote) => doOverlap(quote, clock)))
    .map(({ ms, start, end }): Edge => ({ point: pointAt(ms), start, end }))
  const edges = inOrder([...quotes, ...clocks])
  const isLinked = (one: Edge, next: Edge | undefined): boolean => {
    const link = next && text.slice(one.end, next.start)
    if (link === undefined || !(one.point.said ?? next!.point.said)) return false
    const areQuotes = one.point.said !== undefined && next!.point.said !== undefined
    // A bare dash joins two quotes, but not a quote and a time; " and " joins only behind "between
    // ".
    return (
      LINK.test(link) ||
      (areQuotes && DASH.test(link)) ||
      (link === ' and ' && BETWEEN.test(text.slice(0, one.start)))
    )
  }
  const spans: TimedSpan[] = []
  for (const [at, edge] of edges.entries()) {
    const { said } = edge.point
    // The edge that closed the last part is passed over: read again, "B" in '"A" to "B"' would
    // also give a part from the film's start to "B".
    if (edge.start < (spans.at(-1)?.end ?? 0) || WRITTEN.test(text.slice(0, edge.start))) continue
    const [, from, to] = ELLIPSIS.exec(said ?? '') ?? []
    if (from && to) {
      const pointOf = (said: string): Edge => ({ ...edge, point: { ...START, said } })
      spans.push(spanOf(pointOf(from), pointOf(to)))
    } else if (isLinked(edge, edges[at + 1])) spans.push(spanOf(edge, edges[at + 1]!))
    else if (said) spans.push(...openSpanOf(edge, text))
  }
  return spans
}
