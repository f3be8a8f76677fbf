import type { MarkedPassage } from '@kavrix/request-reader'

const NOT_LESS = /\b(?:no|not|never|none)(?: be)? (?:less|shorter|under|below)(?: than)? $/i
const BEFORE =
  /(?:\b(?:max(?:imum)?|up to|under|below|at (?:the )?most|(?:less|shorter) than|(?:not?|none|nothing|never) (?:be )?(?:more|longer|over|above)(?: than)?|no more than)\b\.?:? ?)$/i
const BEHIND = /^ ?(?:max\b|maximum\b|tops\b|at (?:the )?most\b|or (?:less|shorter|under)\b)/i

/** "Max. 20 seconds" is no more than that, and no 23. */
export const withLimits = (passages: MarkedPassage[], text: string): MarkedPassage[] =>
  passages.map((passage) => {
    const { mark, start } = passage
    if (mark !== 'length' && mark !== 'most') return passage
    const before = text.slice(0, start)
    if (NOT_LESS.test(before)) return { ...passage, mark: 'least' }
    const isLimit = BEFORE.test(before) || BEHIND.test(text.slice(start + passage.text.length))
    return isLimit ? { ...passage, mark: 'most' } : passage
  })
