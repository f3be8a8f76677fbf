import { type Act, isLength, type Present, type Reading } from '../../requests/index.ts'
import { wantsOthers } from '../wish.ts'

/** "Another headline", "the subtitles have a typo" */
const OF_WORDS =
  /\b(?:another|other|new|different|better|change|rewrite|wrong|dull)\b[^.!?]*\b(?:headlines?|headings?|titles?)\b|\b(?:typos?|misspel\p{L}*|spelling)\b/iu

const LOOK = /\b(?:looks?|styles?|design)\b/i

const isOfLook = ({ aspect, level, family, color }: Reading['looks']): boolean =>
  [aspect, level, family, color].some(Boolean)

/** What can be done to finished results, and how. */
function actsOnResults({ acts, looks, passages, text }: Reading, { form }: Present): Act[] {
  const isCounted = passages.some(({ mark }) => mark === 'count' || mark === 'further')
  if (!isCounted && OF_WORDS.test(text)) return ['tool']
  // Of a whole video, a new run can leave something out.
  const isCut = form === 'edit' && passages.some(({ mark }) => mark === 'leftOut')
  if (acts.includes('tool') && isCut) return ['change']
  // "Too short now, something in between", "a plainer look?", "the same two in 30 seconds"
  const isOfSame =
    /\bthe same (?:\p{L}+|\d+)\b/iu.test(text) &&
    passages.every(isLength) &&
    (passages.length > 0 || looks.aspect !== undefined)
  const isOfManner = passages.length === 0 && (looks.length !== undefined || LOOK.test(text))
  return wantsOthers({ acts }) && (isOfSame || isOfManner) ? ['change'] : acts
}

/** What a message does, where what it marks and what there is leave no doubt about it. */
export function actsMeantIn(reading: Reading, present: Present): Act[] {
  const { looks, passages } = reading
  const acts = present.state === 'made' ? actsOnResults(reading, present) : reading.acts
  // "Yes, but square"
  if (acts.includes('go') && isOfLook(looks)) return [...acts, 'change']
  // Whoever wants something beside small talk names it, or says how it is to be.
  const isIdle = passages.length === 0 && !looks.length && !isOfLook(looks)
  return acts.includes('chat') && isIdle ? ['chat'] : acts
}
