import {
  type Aspect,
  EDIT_STYLE_FAMILIES,
  type EditStyleChoice,
  type Level,
} from '@kavrix/service-records'

import { SHAPE, SHAPES_SAID } from './shape-words.ts'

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
  level?: Level
  family?: EditStyleChoice
  length?: Step
  count?: Step
}

const OWN_SHAPE = new RegExp(
  String.raw`\b(?:same|original|own|current|existing) (?:format|shape|size|aspect)\b|\blike (?:my|the) (?:video|original)\b|\b(?:keep|leave) (?:the |its |my )?(?:format|shape|size|aspect)(?: ratio)?\b(?! (?:${SHAPE}|\d))`,
  'i',
)
const SHAPES: [Aspect, RegExp][] = [...SHAPES_SAID, ['9:16', /tiktok|\binsta(?:gram)?\b/i]]

/** "Only the karaoke was fun" asks for no style. */
const FAMILY = new RegExp(
  String.raw`\b(${EDIT_STYLE_FAMILIES.join('|')})(?:rmative)? (?:looks?|styles?|captions?)\b`,
  'i',
)
const familyIn = (text: string): EditStyleChoice | undefined =>
  FAMILY.exec(text)?.[1]!.toLowerCase() as EditStyleChoice | undefined
/** "Professional, you pick", but not "and one you choose" */
const ANY_FAMILY = /(?:^|[,.;] )you (?:pick|choose)\W*$/i
const LENGTHS: [Step, RegExp][] = [
  [
    'less',
    /\bshorter\b|\bhalf as long\b|(?<!\b(?:goes|go|drags) on (?:\p{L}+ )?)\btoo long\b(?! ago)|\bnot so long\b|\bshorten\b|\b(?:a (?:little|bit|little bit|tad|touch)|rather|quite|pretty) long\b/iu,
  ],
  [
    'more',
    /\blonger\b|\btoo short\b|(?:\d|\b(?:s|secs?|seconds?|minutes?)) (?:is|are)(?:n['’]t|(?: still| just)? not) enough\b|\b(?:a (?:little|bit|little bit|tad|touch)|rather|quite|pretty) short\b/i,
  ],
]
const COUNTS: [Step, RegExp][] = [
  ['less', /\bfewer\b|\bone less\b|\bless (?:clips|shorts|reels)\b|\btoo many\b|\bnot so many\b/i],
]

const named = <Value>(table: [Value, RegExp][], text: string): Value | undefined =>
  table.find(([, words]) => words.test(text))?.[0]

const REFUSED = new RegExp(String.raw`\b(?:no|without)(?: an?| the)? (?:${SHAPE})\b`, 'gi')
const withoutRefused = (text: string): string => text.replaceAll(REFUSED, ' ')

/** The shape that a part of a message names; what all of it wants is learnt. */
export const shapeIn = (text: string): Aspect | undefined => named(SHAPES, withoutRefused(text))

/** Whether a text names a shape only to say that it isn't wanted: "no wide" */
export function refusesShape(text: string, aspect: Aspect): boolean {
  const isNamed = SHAPES_SAID.find(([shape]) => shape === aspect)![1]
  return isNamed.test(text) && !isNamed.test(withoutRefused(text))
}

export const looksIn = (text: string): Looks => ({
  aspect: OWN_SHAPE.test(text) ? 'own' : undefined,
  isForYouTube: /\byoutube\b(?! shorts?)/i.test(text),
  family: familyIn(text) ?? (ANY_FAMILY.test(text) ? 'auto' : undefined),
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
