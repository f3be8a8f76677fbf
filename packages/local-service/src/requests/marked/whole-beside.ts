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

/** "2 clips and one 3 minute version of the whole thing": how long that one is to be says nothing of the clips. */
export function withoutWhole(passages: MarkedPassage[], text: string): MarkedPassage[] {
  const isOfWhole = ({ start }: MarkedPassage): boolean => {
    return WHOLE.test(clauseAround(text, start))
  }
  const figures = passages.filter(isFigure)
  const ofWhole = figures.filter(isOfWhole)
  // "No clips, one summary of 3 minutes"
  const isBeside = CLIPS.test(text) && ofWhole.length < figures.length
  return isBeside ? passages.filter((each) => !ofWhole.includes(each)) : passages
}
