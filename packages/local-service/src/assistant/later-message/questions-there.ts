import {
  askedOf,
  type MarkedPassage,
  namesQuestions,
  placesNamed,
  type Reading,
} from '../../requests/index.ts'

/** "Only from the questions" */
const FROM_THEM = /\b(?:only|just|from)\b/i

const isLeftOut = ({ mark, text }: MarkedPassage): boolean =>
  placesNamed(text, mark === 'leftOut').some(({ isOut, isOfQuestions }) => isOut && isOfQuestions)

/**
 * Questions go from the clips that there are, or come back in: nobody wants others for that, and who
 * wants back what was to stay out names no topic.
 */
export function asOfQuestions(said: Reading, request: string): Reading {
  const { acts, passages, text } = said
  const refused = askedOf(request).places.filter((place) => place.isOut && place.isOfQuestions)
  const isBack = (each: MarkedPassage): boolean =>
    refused.length > 0 &&
    (each.mark === 'wanted' || (each.mark === 'from' && !FROM_THEM.test(text))) &&
    namesQuestions(each.text)
  const others = passages.filter((each) => !isBack(each))
  const letIn = others.length < passages.length ? refused.map(({ phrase }) => phrase) : undefined
  if (passages.length === 0 || !others.every(isLeftOut)) return { ...said, passages: others, letIn }
  const changed = acts.map((act) => (act === 'others' || act === 'more' ? 'change' : act))
  return { ...said, acts: changed, passages: others, struck: [], letIn }
}
