import type { Compilation } from '@kavrix/service-records'

import { countNamed } from '../../../requests/index.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { MAX_OUTPUTS } from '../wish.ts'

/** "The best of the three" is one of them. */
const OF_THOSE = String.raw`(?! (?:(?:the|these|those|my|our) (?:two|three|four|five|six|\d+|clips|videos|ones)|them|these|those|both)\b)`
const WORDS: Record<Compilation, string> = {
  teaser: 'teasers?',
  trailer: 'trailers?',
  bestOf: String.raw`best[- ]ofs?\b${OF_THOSE}|compilations?|montages?|supercuts?|mash-?ups?|highlights? (?:clip|video|film|reel|short|one)s?`,
  summary: 'summar(?:y|ies)|recaps?',
}
const KINDS = Object.keys(WORDS) as Compilation[]
/** Any of them, however it is called */
export const COMPILED = `(?:${Object.values(WORDS).join('|')})`
const isCalled = (kind: Compilation, words: string): boolean =>
  new RegExp(String.raw`\b(?:${WORDS[kind]})\b`, 'i').test(words)
export const kindNamed = (words: string): Compilation | undefined =>
  KINDS.find((kind) => isCalled(kind, words))

const LENGTH = String.raw`\d+(?: ?(?:-|–|to) ?\d+)?[ -]?(?:s|secs?|seconds?|mins?|minutes?)`
const NUMBER = String.raw`an?|another|the|my|our|one|two|three|four|five|\d+(?![ -]?(?:s|secs?|seconds?|mins?|minutes?)\b)`
const FURTHER = 'more|others?|further|new|different|extra|additional'
/** What is called so, and not "the teaser text" */
const NAME = String.raw`(?<name>${COMPILED})\b(?: (?:clips?|videos?|reels?|ones?)\b)?(?! \w*(?:text|title)s?\b)`
/** "Two more teasers", "another 10 second trailer", but neither "turn it into a teaser" nor "no teaser" */
const ORDERED = new RegExp(
  String.raw`(?:(?<!\b(?:into|to|as|it|them|is|there|no|not|without|called|beside|like|from|except|but|than) )\b(?<number>${NUMBER})(?<further>(?: (?:${FURTHER}))*)(?: (?:${LENGTH}|(?!(?:${NUMBER}) )[\p{L}:-]+)){0,3}? |(?<=^|[.,;:!?] |\b(?:and|plus|also|now|then|need|want|make|add) ))${NAME}(?<behind>[^.!?;]*)`,
  'iu',
)

export type CompilationOrdered = {
  kind: Compilation
  count: number
  /** Others than those that are there */
  isFurther: boolean
  behind: string
}

/** What an order wants that shows the best of many stories */
export function compilationIn(order: string): CompilationOrdered | undefined {
  const { name, number = '', further, behind = '' } = ORDERED.exec(order)?.groups ?? {}
  if (!name) return undefined
  const isSeveral = /s$/i.test(name) && !/ofs?$/i.test(name)
  return {
    kind: kindNamed(name)!,
    count: Math.min(MAX_OUTPUTS, countNamed(number) ?? (isSeveral ? 2 : 1)),
    isFurther: Boolean(further) || /^another$/i.test(number),
    behind,
  }
}

export const isTeaser = ({ kind }: { kind?: Compilation }): boolean =>
  kind === 'teaser' || kind === 'trailer'

/** Where nobody says how long a teaser is to be */
export const USUAL_TEASER = '15 to 30 seconds'
/** A line or two of each story are enough to make somebody curious. */
const LINES_MS = 6_500
export const teaserCount = (lengthMs = 20_000): number =>
  Math.min(5, Math.max(2, Math.round(lengthMs / LINES_MS)))

/** "From each of my clips", "one line each" */
const MANY =
  /\b(?:lines|sentences|bits|moments|parts|stories|clips|videos|reels|shorts|ones|highlights|everything|everybody|everyone|each|every|all|it|them|these|those|both|several|many|whole|best)\b/i
const FILM =
  /\b(?:film|video|talk|interview|podcast|episode|show|conversation|recording|thing|evening)\b/i
export const namesMany = (words: string): boolean => MANY.test(words) || FILM.test(words)
const OF = /^ (?:of|with|about|on|from)(?= )/i

/** "A teaser about the van": such a one is a short clip of a single story. */
export function isOfOneStory({ behind }: CompilationOrdered): boolean {
  const [story = ''] = behind.split(/[,:]| (?:for|in|as|please|pls)\b/)
  const isOfMany = namesMany(story) || /\b(?:and|plus)\b|[&+]/i.test(behind)
  return OF.test(story) && !isOfMany && tellingIn(story).length > 0
}

/** "The teaser", "that short trailer", "trailer wide, too" */
const THERE = new RegExp(
  String.raw`(?<!\bas )(?:\b(?:the|this|that|my|our) (?:(?:short|little|long|first|old|finished) )?${NAME}|(?<=^|[.,;:!?] |\b(?:and|but|plus) )${NAME.replace('?<name>', '?<bare>')}(?=['’]s\b| (?!(?:please|pls|for|of|with|about|from|now|and)\b)[\p{L}\d]))`,
  'giu',
)

/** A text with each of these called as somebody knows it who has made them, or as it was where nobody does */
export const withCompilationsCalled = (
  text: string,
  called: (kind: Compilation) => string | undefined,
): string =>
  text.replaceAll(THERE, (words: string, ...found: unknown[]) => {
    const { name, bare } = found.at(-1) as Record<string, string | undefined>
    return called(kindNamed(name ?? bare!)!) ?? words
  })

/** People call a teaser a trailer, too, and a summary a best-of. */
const LIKE: Record<Compilation, Compilation> = {
  teaser: 'trailer',
  trailer: 'teaser',
  bestOf: 'summary',
  summary: 'bestOf',
}

/** The places of those that somebody means who calls them so */
export function ofKindCalled(kind: Compilation, kinds: (Compilation | undefined)[]): number[] {
  const placesOf = (own: Compilation) => kinds.flatMap((each, at) => (each === own ? at : []))
  const exact = placesOf(kind)
  return exact.length > 0 ? exact : placesOf(LIKE[kind])
}
