import { stemOf } from './messages/echoes.ts'
import { tokensIn } from './tokens.ts'

/** They mean somebody or something that was named before. */
const REFERRING = new Set(
  'he she it they him her them that this those these his its their there then'.split(' '),
)
const GOING_ON = new Set(['and', 'but', 'so', 'because', 'then', 'or'])
const NAMED_WITHIN = 4
const SHORT = 4

/** What the words of a sentence tell of how it hangs together with others */
export type SaidSentence = {
  words: string[]
  stems: Set<string>
  isReferring: boolean
  isGoingOn: boolean
  isAsking: boolean
  isShort: boolean
}

export function saidSentenceOf(text: string): SaidSentence {
  const tokens = tokensIn(text)
  const words = tokens.map((each) => each.text.toLowerCase().replaceAll('’', "'").split("'")[0]!)
  return {
    words,
    stems: new Set(tokens.flatMap((each) => stemOf(each.text) ?? [])),
    isReferring: words.slice(0, NAMED_WITHIN).some((word) => REFERRING.has(word)),
    isGoingOn: GOING_ON.has(words[0] ?? ''),
    isAsking: words.includes('?'),
    isShort: words.length < SHORT,
  }
}

/** How much of what a sentence speaks of is said in others */
export const shareSaid = ({ stems }: SaidSentence, others: SaidSentence[]): number =>
  stems.size > 0
    ? [...stems].filter((stem) => others.some((other) => other.stems.has(stem))).length / stems.size
    : 0
