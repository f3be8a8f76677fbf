import { NUMBER_WORDS } from '../../../english/numbers-said.ts'
import { countNamed } from '../../../requests/index.ts'

const COUNT = String.raw`(?<count>\d+|an?|some|any|${NUMBER_WORDS.join('|')})`
const THAT = String.raw`(?:the|my|our|that|this|these|those|it|them)\b[^.,!?;]*`
/** "2 alternatives to the dog one", "two others next to it" */
const WANTED = [
  new RegExp(
    String.raw`\b(?:${COUNT} )?(?:good |other )?alternative(?<many>s)?(?: (?:to|for) ${THAT}|(?=\W*$|[.,!?;]))`,
    'i',
  ),
  new RegExp(
    String.raw`\b${COUNT} (?:others?|(?:other|more) (?:ones?|clips?)) (?:next to|beside|alongside) ${THAT}`,
    'i',
  ),
]
/** One comes in the place of another. */
export const INSTEAD = /\b(?:instead|replac\w*|swap\w*|in (?:its|their) place)\b/i
/** "I want to compare, don't throw it away" */
const STAYING =
  /[\s,;]*[^.,!?;]*\b(?:compar\w+|(?:keep|leave) (?:it|that|this|them)|(?:not|don['’]?t) (?:throw|delete|remove|drop|lose|bin|take))\b[^.,!?;]*/gi

/** A message that wants alternatives to a clip: these are further ones, and it stays to be compared with them. */
export function withAlternatives(text: string): string {
  const found = WANTED.map((each) => each.exec(text)).find((each) => each !== null)
  if (!found || INSTEAD.test(text)) return text
  const { count = '', many } = found.groups!
  const number = countNamed(count) ?? (many ? 2 : 1)
  const behind = text.slice(found.index + found[0].length).replaceAll(STAYING, '')
  return `${text.slice(0, found.index)}${number} more ${number > 1 ? 'clips' : 'clip'}${behind}`
}
