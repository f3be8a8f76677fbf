import { wordsWithTagsIn } from '../english/grammar.ts'
import { listed } from '../english/words.ts'
import { plain } from './clause-words.ts'

const OPENERS = listed('oh well now okay honestly actually look listen')
/** Whoever begins with these goes on from a question or from what was said before. */
const ANSWERING = listed(
  `yes yeah no nope not never because and but or so exactly absolutely sure right maybe perhaps probably just
  both neither none that this these those thank thanks`,
)
/** They mean somebody or something that was named before. */
const REFERRING = listed('he she it they him her them')
const NAMED_WITHIN = 5
/** "His mother", but not "one man asked his mother" */
const POSSESSIVE = listed('his its their')
/** "I do now." */
const ONLY_AUXILIARY =
  /^(?:i|we|you) (?:do|did|am|are|was|were|have|had|can|could|will|would|don't|didn't|can't)(?: (?:now|not|too|so|indeed))?[,.!]/i
const FEWEST_WORDS = 4
/** Of a clause with these, nobody has to look for its verb. */
const TOLD =
  /\b(?:i|we|you|who|is|are|was|were|has|have|had|do|does|did|can|could|will|would|must|should|\p{L}+ed)\b|'(?:s|re|ve|ll|m|d)\b/iu

/** "Four pounds a month, and you bring a cake" is half of what was asked. */
function isFragment(text: string): boolean {
  const [clause = ''] = text.split(/[,;:]| and /)
  return !TOLD.test(clause) && !wordsWithTagsIn(clause).some((word) => word.is('Verb'))
}

/** Whether a sentence says little to those who haven't heard what came before it, such as a question. */
export function leansOnEarlier(sentence: string, isAnswer: boolean): boolean {
  const words = sentence.replaceAll('’', "'").split(' ')
  const first = words.findIndex((word) => !OPENERS.has(plain(word)))
  const told = words.slice(Math.max(0, first))
  // "That's" begins with "that".
  const opening = told.slice(0, NAMED_WITHIN).map((word) => plain(word).split("'")[0]!)
  return (
    told.length < FEWEST_WORDS ||
    ANSWERING.has(opening[0]!) ||
    POSSESSIVE.has(opening[0]!) ||
    opening.some((word) => REFERRING.has(word)) ||
    ONLY_AUXILIARY.test(told.join(' ')) ||
    (isAnswer && isFragment(told.join(' ')))
  )
}
