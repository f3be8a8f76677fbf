import type { MarkedPassage } from '@kavrix/request-reader'

import { isLength } from './lengths.ts'

const JOINT = /[.;!?\u23ce]|\b(?:and|plus|also|then)\b/gi
const CLIPS = /\b(?:clips?|shorts?|reels?|tiktoks?|them|each)\b/i
const WHOLE =
  /\b(?:summary|recap|overview|teaser|trailer|whole|entire|full|complete|everything|it all)\b/i

/** The part of a sentence in which something is said: "and a 3 minute version of the whole thing". */
function clauseAround(text: string, start: number): string {
  const joints = [...text.matchAll(JOINT)].map(({ index }) => index)
  return text.slice(
    joints.findLast((at) => at < start) ?? 0,
    joints.find((at) => at > start),
  )
}

const isFigure = (each: MarkedPassage): boolean =>
  isLength(each) || each.mark === 'count' || each.mark === 'further'

const CLIP = String.raw`(?:\p{L}+ )?(?:clips?|shorts?|reels?|tiktoks?)\b`
const FORM = String.raw`(?:[\p{L}\d-]+ ){0,3}(?:summary|recap|overview|teaser|trailer)\b`
const AND = String.raw`[^.!?⏎]*(?:\b(?:and|plus)|&)\s(?:also )?`
const BESIDE = new RegExp(
  String.raw`\b(?:an?|one|\d+|as) ${CLIP}${AND}(?:an?|one|1) ${FORM}|\b${FORM}${AND}(?:(?:an?|one|\d+) ${CLIP}|\d[\d:]*\d(?: to |\s?[-–]\s?)[\d:]+ as (?:an? )?${CLIP})`,
  'iu',
)
/** "A clip about the dog and a 2 minute summary" are two. */
export const areBothWanted = (text: string): boolean => BESIDE.test(text)

const NEXT_FORM = new RegExp(
  String.raw`^[\s⏎,.;]*(?:(?:and|plus|also|&|\+)\s)+(?:an?|one) ${FORM}`,
  'iu',
)
/** Whether a summary is wanted beside what stands before these words: "and a summary". */
export const isFormNext = (words: string): boolean => NEXT_FORM.test(words)

/** "2 clips and one 3 minute version of the whole thing": how long that one is to be says nothing of the clips. */
export function withoutWhole(passages: MarkedPassage[], text: string): MarkedPassage[] {
  const isOfWhole = ({ start }: MarkedPassage): boolean => {
    return WHOLE.test(clauseAround(text, start))
  }
  const figures = passages.filter(isFigure)
  const ofWhole = figures.filter(isOfWhole)
  // "No clips, one summary of 3 minutes"
  const isBeside = areBothWanted(text) || (CLIPS.test(text) && ofWhole.length < figures.length)
  return isBeside ? passages.filter((each) => !ofWhole.includes(each)) : passages
}
