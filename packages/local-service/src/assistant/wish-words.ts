import {
  NUMBER_WORDS,
  wantsNoPauses,
  wantsNoRetakes,
  wantsSummary,
  withoutUnwanted,
} from '../choosing/index.ts'
import type { Aspect } from '../projects/clip-document.ts'
import type { Goal } from '../runs/brief.ts'

/** More or less of something than there is now. */
export type Step = 'less' | 'more'

const MAX_OUTPUTS = 30
const COUNT = new RegExp(
  String.raw`(?<![\w:])(\d{1,3}|${NUMBER_WORDS.slice(1).join('|')})(?:\s*$|(?:\s+\w+){0,2}?[\s,]+(?:clip|short(?!er)|reel|tiktoks|moment|highlight|stor(?:y|ies)\b))`,
  'i',
)

const GOALS: [Goal, RegExp][] = [
  ['TEASER', /teaser|trailer|tráiler|bande-annonce/i],
  ['CLIPS', /clip|shorts|\breel|moment|highlight|tiktoks/i],
  ['EDIT', /\bedit|montage|montaggio|\bmont[ae]r?\b/i],
  ['CLIPS', /\bshort\b/i],
]
/** "The best 30 seconds", "the part about money", "find where she talks about money". */
const ONE_CLIP =
  /\b(?:an?|one|the)\s+(?:[\w-]+\s+){0,3}?(?:clip|short|reel|part|bit|moment|highlight|passage)\b|\b(?:best|strongest|funniest)\s+(?:\d|half|minute)|\b(?:find|show|get|cut|pull|grab)\b[^.\n]*\b(?:where|when)\b/i
const MANY_CLIPS = /\b(?:clips|shorts|reels|parts|bits|moments|highlights|passages)\b/i
const WHOLE_VIDEO =
  /\b(?:whole|entire|full|complete) (?:video|film|interview|talk|recording|episode|podcast|thing)\b/i
const CAPTIONS = /\b(?:captions?|subtitles?)\b/i
const ASPECTS: [Aspect, RegExp][] = [
  ['16:9', /16:9|horizontal|landscape|\bwide/i],
  ['1:1', /1:1|square/i],
  ['9:16', /9:16|vertical|portrait|upright|tiktok/i],
]
const LEVELS: [string, RegExp][] = [
  ['advanced', /prof[ei]ss?ion|advanced|avan[czç]/i],
  ['basic', /\bfast\b|quick|basic|r[aá]pid/i],
]
const FAMILIES: [string, RegExp][] = [
  ...['minimal', 'bold', 'info', 'elegant', 'fun', 'aesthetic'].map((family): [string, RegExp] => [
    family,
    new RegExp(String.raw`\b${family}(rmative)?\b`, 'i'),
  ]),
  ['auto', /you (pick|choose)/i],
]
const LENGTH_STEPS: [Step, RegExp][] = [
  ['less', /\bshorter\b|\btoo long\b/i],
  ['more', /\blonger\b|\btoo short\b/i],
]
const COUNT_STEPS: [Step, RegExp][] = [
  ['less', /\bfewer\b|\btoo many\b|\bnot so many\b/i],
  [
    'more',
    /\bmore (?:clips|shorts|reels|of (?:them|those|these))\b|\b(?:a few|some) more\b|^more\W*$/i,
  ],
]

const named = <Value>(table: [Value, RegExp][], text: string): Value | undefined =>
  table.find(([, words]) => words.test(text))?.[0]

export const goalIn = (text: string): Goal | undefined => named(GOALS, text)
export const aspectIn = (text: string): Aspect | undefined => named(ASPECTS, text)
export const levelIn = (text: string): string | undefined => named(LEVELS, text)
export const familyIn = (text: string): string | undefined => named(FAMILIES, text)
export const lengthStepIn = (text: string): Step | undefined => named(LENGTH_STEPS, text)
export const countStepIn = (text: string): Step | undefined => named(COUNT_STEPS, text)
export const colorIn = (text: string): string | undefined =>
  /#[\da-f]{6}\b/i.exec(text)?.[0].toUpperCase()
export const speaksOfColor = (text: string): boolean => /colou?r|couleur|\bcor(es)?\b/i.test(text)

/** Nothing but the cuts in a video matters to them. */
export const wantsTidying = (text: string): boolean => wantsNoPauses(text) || wantsNoRetakes(text)

export const isOneClip = (text: string): boolean =>
  wantsSummary(text) || (ONE_CLIP.test(text) && !MANY_CLIPS.test(text))

export const namesWholeVideo = (text: string): boolean => WHOLE_VIDEO.test(text)

/** Some name no form, and still leave no doubt about it. */
export function impliedGoalOf(words: string): Goal | undefined {
  const text = withoutUnwanted(words)
  if (isOneClip(text) || MANY_CLIPS.test(text)) return 'CLIPS'
  const isEdit = wantsTidying(text) || CAPTIONS.test(text) || namesWholeVideo(text)
  return isEdit ? 'EDIT' : undefined
}

export function countIn(text: string): number | undefined {
  const word = COUNT.exec(text)?.[1]?.toLowerCase()
  if (!word) return undefined
  const spelled = NUMBER_WORDS.indexOf(word)
  return Math.min(MAX_OUTPUTS, Math.max(1, spelled < 0 ? Number(word) : spelled))
}
