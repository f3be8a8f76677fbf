import { isOnlyAsking, questionsIn, SHAPE } from '../../../requests/index.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { placesTelling } from '../named-clips/clips-about.ts'
import type { Latest, Wish } from '../wish.ts'

const INQUIRING = new Set(['price', 'place', 'state'])

const OPENING = String.raw`^\W*(?:(?:and|but|so|ok(?:ay)?|hey|hi|hm+|wait|sorry)\b\W*)*`
/** "Is the goat one wide?", but not "is it possible to have it wide?", and not "can it be wide?" */
const TELLING = new RegExp(
  String.raw`${OPENING}(?:(?:is|are|was|were|why|which|what|how long|do i|have i)\b|did (?:you|i)\b(?! forget))(?!.*\b(?:possible|ok(?:ay)?|all ?right|able|about)\b)[^.!?]*\W*$`,
  'i',
)
/** What people ask of a clip that is there: where it is, what was done to it, or which shape it has */
const OF_CLIP = [
  String.raw`where(?:['’]?s| is| are) (?:the|my|our|that) (?:${SHAPE}|.*\b(?:ones?|clips?|versions?))\b`,
  String.raw`did (?:you|i)\b(?! forget)`,
  String.raw`(?:why )?(?:is|are|was|were)\b(?!.*\b(?:possible|not)\b).* (?:in )?${SHAPE}(?: (?:now|already|too|again))?(?=\W*$)`,
].map((question) => new RegExp(String.raw`${OPENING}${question}[^.!?]*\W*$`, 'i'))

/** "Where is the wide ring one?", "did you make it wide?": whatever it sounds like, it asks about a clip that is there. */
function asksOfClip(wish: Wish, { said: { text } }: Latest, facts: Facts): boolean {
  if (!wish.isDone || !OF_CLIP.some((question) => question.test(text))) return false
  return placesTelling(text, presentOf(wish, facts)).length > 0
}

/**
 * "What does it cost?", "is the cow one wide?" and "the cow one stays, right?" change nothing, whatever they sound
 * like; "can the first be square?" does.
 */
export function isOnlyInquiry(wish: Wish, latest: Latest, facts: Facts): boolean {
  const { acts, said } = latest
  if (asksOfClip(wish, latest, facts)) return true
  const { passages, looks, subjects, text } = said
  const isTelling = TELLING.test(text)
  const isOfLook = (looks.aspect ?? looks.length) !== undefined && !isTelling
  if (acts.length === 0 || !isOnlyAsking({ acts }) || isOfLook) return false
  const isOfPlan =
    isTelling || subjects.includes('inside') || acts.every((act) => INQUIRING.has(act))
  const marks = new Set(passages.map(({ mark }) => mark))
  const isLeft = marks.size === 1 && marks.has('kept')
  return isLeft || (isOfPlan && [...marks].every((mark) => mark === 'kept' || mark === 'results'))
}

/** An inquiry that is answered, also where it sounds like an order */
export const asAsked = (latest: Latest): Latest =>
  questionsIn(latest).length > 0 ? latest : { ...latest, acts: ['ask'] }
