import type { MarkedPassage } from '@kavrix/request-reader'

const LIMIT =
  /\b(?:max(?:imum)?\.?:?(?: (?:length|duration)(?: (?:of|is))?:?)?|up to|at (?:the )?most) $/i
const BELOW = /\b(?:less|shorter|under|below)(?: than)? $/i
const ABOVE = /\b(?:more|longer|over|above)(?: than)? $/i
const NEGATED = /\b(?:no|not|none|nothing|never)\b|n['’]t\b/i
const BEHIND = /^ ?(?:max\b|maximum\b|tops\b|at (?:the )?most\b|or (?:less|shorter|under)\b)/i

/** What the words around a length make of it: "nothing under 20 seconds" is the opposite of "under 20 seconds". */
function limitOf(before: string, behind: string): 'most' | 'least' | undefined {
  const clause = before.split(/[.,;!?\n](?= )/).at(-1)!
  if (BELOW.test(before)) return NEGATED.test(clause) ? 'least' : 'most'
  const isMost = (ABOVE.test(before) && NEGATED.test(clause)) || LIMIT.test(before)
  return isMost || BEHIND.test(behind) ? 'most' : undefined
}

/** "All 20-30s", of which only the end is marked */
const RANGE = /\b\d+ ?(?:s(?:ecs?|econds?)?)? ?(?:-|–|to) ?$/i

function withWholeRange(passage: MarkedPassage, text: string): MarkedPassage {
  const [from = ''] = /^\d/.test(passage.text)
    ? (RANGE.exec(text.slice(0, passage.start)) ?? [])
    : []
  const start = passage.start - from.length
  return from ? { ...passage, mark: 'length', text: from + passage.text, start } : passage
}

/** "Max. 20 seconds" is no more than that, and no 23. */
export const withLimits = (passages: MarkedPassage[], text: string): MarkedPassage[] =>
  passages.map((passage) => {
    const { mark, start } = passage
    if (mark !== 'length' && mark !== 'most') return passage
    const range = withWholeRange(passage, text)
    if (range !== passage) return range
    const before = text.slice(0, start).replace(/\b(?:about|around|roughly) $/i, '')
    const limit = limitOf(before, text.slice(start + passage.text.length))
    return limit ? { ...passage, mark: limit } : passage
  })
