import type { Passage } from '@kavrix/request-reader'

export type Side = 'wanted' | 'unwanted'

/** From this likelihood on nobody has to ask, if so much at most speaks for the opposite. */
const CLEAR = {
  wanted: [
    [0.5, 0.25],
    [0.4, 0.1],
  ],
  // What is to stay out without a "no" has to be surer.
  unwanted: [
    [0.5, 0.2],
    [0.4, 0.1],
  ],
  // The grammar has read the opposite.
  opposed: [
    [0.8, 0.06],
    [0.7, 0.03],
  ],
} as const

/** "Not the stories", "no animals" */
const REFUSED =
  /(?<!\b(?:is|are|was|were)\s|['’](?:s|re)\s)\b(?:no|not|nothing|without|except|skip|don't|never)\b[^,.;:!?]{0,16}$/i
/** "I only need the numbers, no video" */
const WISHED = /\b(?:only|just|need|want|show|love|like) (?:the |his |her |my |our )?$/i
export const shareAgainst = ({ likelihood, contrary }: Passage): number =>
  contrary / (likelihood + contrary)

function isClearBehind(before: string, passage: Passage, isOpposed: boolean): boolean {
  const limits = CLEAR[isOpposed ? 'opposed' : (passage.part as Side)]
  const isSure = limits.some(
    ([least, most]) => passage.likelihood >= least && shareAgainst(passage) < most,
  )
  if (passage.part === 'wanted') return isSure
  return REFUSED.test(before) || (isSure && !WISHED.test(before))
}

/** "Politics-free" */
const FREE_OF = /^-free\b/i

/** "Show them what it's like: getting up at two, no money left over, all that" */
const HARDSHIP =
  /^[^.!?]{0,30},? (?:(?:and )?all (?:that|of that|this)|and so on|that (?:kind|sort) of thing|etc)\b/i

/** "Leave the boat a mystery" */
const UNEXPLAINED = /^ (?:as )?(?:a|the) (?:mystery|secret|surprise|riddle)\b/i

/** Whether nobody has to ask on which side it is, by the words around it and by how sure the reader is. */
export const isClearBetween = (
  before: string,
  after: string,
  passage: Passage,
  isOpposed: boolean,
): boolean =>
  !UNEXPLAINED.test(after) &&
  !(passage.part === 'unwanted' && HARDSHIP.test(after)) &&
  (FREE_OF.test(after) || isClearBehind(before, passage, isOpposed))
