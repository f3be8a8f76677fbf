import type { MarkedPassage } from '@kavrix/request-reader'

const BEFORE =
  /(?:\b(?:max(?:imum)?|up to|under|below|at (?:the )?most|(?:less|shorter) than|(?:not?|none|nothing|never) (?:be )?(?:more|longer|over|above)(?: than)?|no more than)\b\.?:? ?)$/i
const BEHIND = /^ ?(?:max\b|maximum\b|tops\b|at (?:the )?most\b|or (?:less|shorter|under)\b)/i

/** "Max. 20 seconds" is no more than that, and no 23. */
export const withLimits = (passages: MarkedPassage[], text: string): MarkedPassage[] =>
  passages.map((passage) => {
    const { mark, start } = passage
    const isLimit =
      BEFORE.test(text.slice(0, start)) || BEHIND.test(text.slice(start + passage.text.length))
    return mark === 'length' && isLimit ? { ...passage, mark: 'most' } : passage
  })
