import type { Aspect } from '@kavrix/service-records'

const CUTAWAY = /\b(?:b-?\s?rolls?|cut-?aways?|inserts?|overlays?)\b/i

/** Said of a video that is to lie over another one. */
export const wantsCutaway = (text: string): boolean => CUTAWAY.test(text)

/** More or less of something than there is now. */
export type Step = 'less' | 'more'

/** The colour that somebody names, or only speaks of. */
export type AskedColor = { color?: string; wantsColor: boolean }

/** How it is to look, and what is to be longer, shorter or fewer than now. */
export type Looks = {
  /** Or else the shape that the video has. */
  aspect?: Aspect | 'own'
  isOfSeveralShapes?: boolean
  /** Whole videos are wide there, unless they were filmed upright. */
  isForYouTube: boolean
  level?: string
  family?: string
  length?: Step
  count?: Step
}

const ASPECTS: [Aspect | 'own', RegExp][] = [
  [
    'own',
    /\b(?:same|original|own|current|existing) (?:format|shape|size|aspect)\b|\blike (?:my|the) (?:video|original)\b|\b(?:keep|leave) (?:the |its |my )?(?:format|shape|size|aspect)(?: ratio)?\b(?! (?:square|upright|wide|vertical|horizontal|portrait|landscape|\d))/i,
  ],
  [
    '16:9',
    /\b16:9\b|horizontal|landscape|\bwide|\b(?:big|tv) screens?\b|\bon (?:the|our|a) (?:telly|tv|television)\b|\bprojector\b/i,
  ],
  ['1:1', /\b1:1\b|square/i],
  ['9:16', /\b9:16\b|vertical|portrait|upright|\bphone (?:format|shape|size)\b/i],
]
const CORRECTION = /\b(?:no|rather|actually|sorry|instead|wait|better|make|to|into)\b/i

/** "Not vertical" is wide, and "not wide" upright. */
const NOT_UPRIGHT =
  /\b(?:not|no|never|without|instead of|rather than)(?: (?:the|a|in|for|as))* (?:9:16|vertical|portrait|upright|tall|phone (?:format|shape|size))\b/gi
const NOT_WIDE =
  /\b(?:not|no|never|without|instead of|rather than)(?: (?:the|a|in|for|as))* (?:16:9|horizontal|landscape|wide(?:screen)?)\b/gi

const FAMILIES: [string, RegExp][] = [
  ...['minimal', 'bold', 'info', 'elegant', 'fun', 'aesthetic'].map((family): [string, RegExp] => [
    family,
    new RegExp(String.raw`\b${family}(rmative)?\b`, 'i'),
  ]),
  ['auto', /you (pick|choose)/i],
]
const LENGTHS: [Step, RegExp][] = [
  [
    'less',
    /\bshorter\b|\bhalf as long\b|(?<!\b(?:goes|go|drags) on (?:\p{L}+ )?)\btoo long\b|\bnot so long\b|\bshorten\b|\b(?:a (?:little|bit|little bit|tad|touch)|rather|quite|pretty) long\b/iu,
  ],
  [
    'more',
    /\blonger\b|\btoo short\b|\b(?:a (?:little|bit|little bit|tad|touch)|rather|quite|pretty) short\b/i,
  ],
]
const COUNTS: [Step, RegExp][] = [
  ['less', /\bfewer\b|\bone less\b|\bless (?:clips|shorts|reels)\b|\btoo many\b|\bnot so many\b/i],
  [
    'more',
    /(?<!\bno )\bmore (?:clips|shorts|reels|of (?:them|those|these))\b|\b(?:a few|some) more\b|^more$|\btoo few\b|\bnot enough\b/i,
  ],
]

const named = <Value>(table: [Value, RegExp][], text: string): Value | undefined =>
  table.find(([, words]) => words.test(text))?.[0]

/** "Wide, no, square" is square; of "5 vertical and 1 horizontal" only one is made at a time. */
function shapeIn(text: string): Pick<Looks, 'aspect' | 'isOfSeveralShapes'> {
  const shapes = ASPECTS.flatMap(([aspect, words]) => {
    const at = words.exec(text)?.index
    return at === undefined ? [] : { aspect, at }
  }).toSorted((left, right) => left.at - right.at)
  const [first, last] = [shapes[0], shapes.at(-1)]
  if (!first || !last) return { aspect: /tiktok/i.test(text) ? '9:16' : undefined }
  const isCorrected = CORRECTION.test(text.slice(first.at, last.at))
  const isOfSeveralShapes = first !== last && !isCorrected
  return { aspect: (isCorrected ? last : first).aspect, isOfSeveralShapes }
}

const shapesIn = (text: string) =>
  shapeIn(text.replace(NOT_UPRIGHT, 'wide').replace(NOT_WIDE, 'upright'))

export function looksIn(text: string): Looks {
  return {
    ...shapesIn(text),
    isForYouTube: /\byoutube\b(?! shorts?)/i.test(text),
    family: named(FAMILIES, text),
    length: named(LENGTHS, text),
    count: named(COUNTS, text),
  }
}

/** "Let me choose the caption colour", but not "our brand colours" and "the colours look cold" */
const CAPTION_COLOR =
  /\b(?:captions?|subtitles?|words?|text|letters|writing)\b[^.!?]*\bcolou?r|\b(?:choose|pick)\b[^.!?]*\bcolou?r|\bcolou?r[^.!?]*\b(?:captions?|subtitles?|words?|text|letters|writing)\b/i

export function colorIn(text: string): AskedColor {
  const color = /#[\da-f]{6}\b/i.exec(text)?.[0].toUpperCase()
  return { color, wantsColor: !color && CAPTION_COLOR.test(text) }
}
