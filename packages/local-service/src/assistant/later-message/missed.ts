import { stemOf, wordsIn } from '../../english/words.ts'
import { askedOf, type Reading, topicPhraseOf } from '../../requests/index.ts'
import { wantsOthers, type Wish } from '../wish.ts'
import { isSame } from './named-topics.ts'

/** "Where is the bus one? I paid for it" */
const MISSING =
  /\b(?:missing|forg[eo]t\w*|nowhere|(?:not|isn'?t|aren'?t|never) (?:here|there|came)|(?:can'?t|cannot|don'?t|didn'?t) (?:see|find|get|i pay)|where(?:'?s| is| are)|there(?:'?s| is) no|paid for|ordered)\b/i
/** "The bus is missing, make another one with it" says what to do about it. */
const MENDING = /\b(?:make|do|give|add|another|more|instead|replace|swap)\b/i

/**
 * What finished clips were to be about, and aren't, as somebody says: "that's not about electric
 * bikes". Who wants others instead doesn't name again what they were about.
 */
export function missedIn(said: Reading, { request, isDone }: Wish): string | undefined {
  if (!isDone) return undefined
  const { text, acts, passages } = said
  const { wanted } = askedOf(request)
  const stems = wordsIn(text).map(stemOf)
  const missing = wanted.find(
    (topic) => topic.stems.length > 0 && topic.stems.every((stem) => stems.includes(stem)),
  )
  if (missing && MISSING.test(text) && !MENDING.test(text)) return missing.phrase
  const named = passages.filter(({ mark }) => mark === 'wanted')
  const isCounted = passages.some(({ mark }) => mark === 'count' || mark === 'further')
  const isMissed =
    wantsOthers({ acts }) &&
    !isCounted &&
    named.length > 0 &&
    named.every(({ text }) => wanted.some((topic) => isSame(text, topic)))
  return isMissed ? topicPhraseOf(named[0]!.text) : undefined
}
