import { NUMBER_WORDS } from '../../english/numbers-said.ts'

const COUNT = String.raw`(?:\d+|some|an?(?:other)?|${NUMBER_WORDS.slice(1).join('|')})`
const NOT_YET = String.raw`i(?: have(?:n['’]?t| not)|['’]ve not| did(?:n['’]?t| not))(?: (?:yet|even))? (?:seen?|had|got|watched)(?: (?:yet|before|already|so far))?`
/** But not "the two I haven't seen" */
const UNSEEN = new RegExp(
  String.raw`(?<!\b(?:the|those|these|my|first|last) )\b(?<count>${COUNT})\b(?<words>(?: (?!i\b|that\b|which\b)[\p{L}-]+){0,3}?)(?: (?:that|which))? ${NOT_YET}\b`,
  'giu',
)

const OTHERS = /^(?: (?:more|others?|new|ones?|clips?|videos?))*$/i

/** "2 others I haven't seen", "two that I haven't had yet": whoever counts what they don't know wants further ones. */
export const withUnseenTold = (text: string): string =>
  text.replace(UNSEEN, (_, count: string, words: string) => {
    const isOpen = OTHERS.test(words) && !/^an/i.test(count)
    return `${count}${isOpen ? ' more' : words}`
  })
