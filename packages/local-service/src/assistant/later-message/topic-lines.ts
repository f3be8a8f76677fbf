import { tellingStemsIn } from '../../english/words.ts'
import { askedOf, namesBrand, type PlanLine, topicPhraseOf } from '../../requests/index.ts'
import type { Marked } from './marked.ts'

/** "And shoes", "put the dog in too", "you forgot the cake" */
export const ADDING =
  /^\W*(?:and|also|plus)\b|\b(?:also|too|as well|add|include|put|somewhere|forgot|missing|be in (?:it|there))\b/i
const ALONE = /\b(?:only|just|instead|rather|nothing but)\b/i
const OF_THEM = /\b(?:one|1) of (?:them|these|those)\b/i

const isOf = (request: string, phrase: string): boolean => {
  const { topic, some = [] } = askedOf(request)
  const stems = [topic, ...some].flatMap((each) => each?.stems ?? [])
  return tellingStemsIn(phrase).some((stem) => stems.includes(stem))
}

const WAY = /^(?:an? |the )?(?:prof[ei]ss?ional|fast|basic)$/i

/** "3" and "it" name nothing, and "the professional one" is no topic. */
const isTelling = (phrase: string): boolean =>
  !WAY.test(phrase) && tellingStemsIn(phrase).some((stem) => /\p{L}|\d{3}/u.test(stem))

/** What it is about from now on: another topic takes the place of the old one, unless it is added. */
export function topicLinesOf(
  text: string,
  request: string,
  marked: Marked,
  isOfNewClips: boolean,
  isSummary: boolean,
): PlanLine[] {
  const [wanted, unwanted] = [marked('wanted'), marked('unwanted')].map((phrases) =>
    // "Use my brand" is no topic.
    phrases.filter((phrase) => isTelling(phrase) && !(namesBrand(text) && namesBrand(phrase))),
  ) as [string[], string[]]
  // A summary goes on showing everything else, unless it is to be about that alone.
  const isOfSome = OF_THEM.test(text) || (isSummary && !ALONE.test(text))
  // "One more, about the leaf"
  const isOfFurther = marked('further').length > 0
  const isAdded = !isOfNewClips && (isOfSome || isOfFurther || ADDING.test(text))
  // "Forget the dog, do winter instead"
  const isExchanged = unwanted.some((phrase) => isOf(request, phrase))
  const isReplacing = wanted.length > 0 && !isAdded && !isExchanged
  return [
    ...(isReplacing ? [['About', 'anything'] satisfies PlanLine] : []),
    ...unwanted.map((phrase): PlanLine => ['Without', topicPhraseOf(phrase)]),
    ...wanted.map((phrase): PlanLine => [
      isOfSome ? 'One of them about' : 'With',
      topicPhraseOf(phrase),
    ]),
  ]
}
