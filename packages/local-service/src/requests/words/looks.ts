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
  /** Whole videos are wide there, unless they were filmed upright. */
  isForYouTube: boolean
  level?: string
  family?: string
  length?: Step
  count?: Step
}

export const SHAPE_WORDS = 'square|wide|landscape|horizontal|vertical|upright|portrait'
const OWN_SHAPE =
  /\b(?:same|original|own|current|existing) (?:format|shape|size|aspect)\b|\blike (?:my|the) (?:video|original)\b|\b(?:keep|leave) (?:the |its |my )?(?:format|shape|size|aspect)(?: ratio)?\b(?! (?:square|upright|wide|vertical|horizontal|portrait|landscape|\d))/i
const SHAPES: [Aspect, RegExp][] = [
  ['16:9', /\b16:9\b|horizontal|landscape|\bwide/i],
  ['1:1', /\b1:1\b|square/i],
  ['9:16', /\b9:16\b|vertical|portrait|upright|tiktok|\binsta(?:gram)?\b|\btall\b/i],
]

/** "Only the karaoke was fun" asks for no style. */
const FAMILY =
  /\b(minimal|bold|info|elegant|fun|aesthetic)(?:rmative)? (?:looks?|styles?|captions?)\b/i
/** "Professional, you pick", but not "and one you choose" */
const ANY_FAMILY = /(?:^|[,.;] )you (?:pick|choose)\W*$/i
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
]

const named = <Value>(table: [Value, RegExp][], text: string): Value | undefined =>
  table.find(([, words]) => words.test(text))?.[0]

/** What is posted there is upright. */
const UPRIGHT_THERE = /\b(?:tiktok|insta(?:gram)?|reels?|shorts)\b/i
export const isUprightThere = (text: string): boolean => UPRIGHT_THERE.test(text)

/** The shape that a part of a message names; what all of it wants is learnt. */
export const shapeIn = (text: string): Aspect | undefined => named(SHAPES, text)

export const looksIn = (text: string): Looks => ({
  aspect: OWN_SHAPE.test(text) ? 'own' : undefined,
  isForYouTube: /\byoutube\b(?! shorts?)/i.test(text),
  family: FAMILY.exec(text)?.[1]!.toLowerCase() ?? (ANY_FAMILY.test(text) ? 'auto' : undefined),
  length: named(LENGTHS, text),
  count: named(COUNTS, text),
})

/** "Let me choose the caption colour", but not "our brand colours" and "the colours look cold" */
const CAPTION_COLOR =
  /\b(?:captions?|subtitles?|words?|text|letters|writing)\b[^.!?]*\bcolou?r|\b(?:choose|pick)\b[^.!?]*\bcolou?r|\bcolou?r[^.!?]*\b(?:captions?|subtitles?|words?|text|letters|writing)\b/i

export function colorIn(text: string): AskedColor {
  const color = /#[\da-f]{6}\b/i.exec(text)?.[0].toUpperCase()
  return { color, wantsColor: !color && CAPTION_COLOR.test(text) }
}

const BRAND =
  /(?<!\babout )\b(?:our|my|the|use|in|with|your|company|corporate) (?:own )?(?:brand(?:ing|s)?|house style|corporate (?:identity|design|colou?rs?))\b(?! (?:new|story|manager|launch))|\b(?:un)?branded\b|\bon[- ]brand\b|\bcompany(?:'s)? colou?rs?\b|\bbrand (?:colou?rs?|fonts?|kit|style|look|guidelines?)\b/i

/** Whether somebody wants the look of their brand, which is asked for as their logo is. */
export const namesBrand = (text: string): boolean => BRAND.test(text)
