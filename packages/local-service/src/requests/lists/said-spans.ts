import { END, SIGN, START, type TimedSpan, UNTIL } from './points.ts'

const QUOTED =
  /(?<![\p{L}\d])(?:["„«](?<double>[^"“»⏎\n]*\p{L}[^"“»⏎\n]*)["“»]|['‘](?<single>(?:[^'’⏎\n]|(?<=\p{L})['’](?=\p{L}))*\p{L}[.!?,]?)['’](?!\p{L}))/gu
const ELLIPSIS = /^(.*\p{L}.*?)[\s[(]*(?:\.{3}|…)[\s\])]*(.*\p{L}.*)$/u
const SAID_LINK = new RegExp(
  String.raw`^(?:${SIGN}*[-–—…→]+${SIGN}*|${SIGN}+(?:(?:and|then|und|y|e|et|it|he|she|they)${SIGN}+){0,2}(?:${UNTIL})${SIGN}+(?:(?:at|on|with|after|where|when|the|part|words?|i|we|he|she|they|says?|said|saying|just)${SIGN}+){0,5})$`,
  'iu',
)
const BETWEEN = /\bbetween $/i
/** What is to be written somewhere is no part of the film. */
const WRITTEN =
  /\b(?:titles?|headlines?|hooks?|captions?|subtitles?|texts?|words?|spell\w*|call\w*|rename|change|replace|typo|writes?|wrote)\b[^.!?]*$/i

/** From "In August the wasps came" to "that saved the rest" */
export function saidSpansIn(text: string): TimedSpan[] {
  const quotes = [...text.matchAll(QUOTED)].map(({ 0: { length }, index, groups = {} }) => {
    const said = (groups.double ?? groups.single)!.trim()
    return { said, start: index, end: index + length }
  })
  const spanOf = (from: string, to: string, start: number, end: number): TimedSpan => ({
    from: { ...START, said: from },
    to: { ...END, said: to },
    start,
    end,
  })
  return quotes.flatMap(({ said, start, end }, at): TimedSpan[] => {
    const next = quotes[at + 1]
    if (WRITTEN.test(text.slice(0, start))) return []
    const [, from, to] = ELLIPSIS.exec(said) ?? []
    if (from && to) return [spanOf(from, to, start, end)]
    const link = next && text.slice(end, next.start)
    const isLinked =
      link !== undefined &&
      (SAID_LINK.test(link) || (link === ' and ' && BETWEEN.test(text.slice(0, start))))
    return isLinked ? [spanOf(said, next!.said, start, next!.end)] : []
  })
}
