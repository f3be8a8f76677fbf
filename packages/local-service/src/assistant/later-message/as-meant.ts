import { askedOf, type MarkedPassage, type Reading } from '../../requests/index.ts'
import { REPLIES } from '../replies.ts'
import { changesPlan, wantsOthers } from '../wish.ts'
import { speaksOfOne } from './number-words.ts'
import type { PresentPlan } from './present.ts'
import { asOfQuestions } from './questions-there.ts'

const NEW = /\b(?:replace|swap|exchange|redo|others?|another|instead|new|different|else)\b/i
const WITHOUT = /^ (?:but )?(?:without|with no|minus)\b/i

/** "1 and 3 without the swearing": what goes from clips that somebody names is cut from them by hand. */
function isCutFrom({ text }: Reading, clips: MarkedPassage, gone?: MarkedPassage): boolean {
  const between = text.slice(clips.start + clips.text.length, gone?.start)
  return gone?.mark === 'unwanted' && WITHOUT.test(between)
}

/** What a tool of the clips that somebody names does for them needs no new ones. */
function asByHand(said: Reading): Reading | undefined {
  const { text, passages, subjects } = said
  const [clips, gone, ...rest] = passages
  if (!wantsOthers(said) || NEW.test(text) || clips?.mark !== 'results') return undefined
  const hasTool = subjects.some((each) => Object.hasOwn(REPLIES.tools, each))
  if (hasTool && passages.every(({ mark }) => mark === 'results'))
    return { ...said, acts: ['tool'] }
  return rest.length === 0 && isCutFrom(said, clips, gone)
    ? { ...said, acts: ['tool'], subjects: hasTool ? subjects : ['cut'] }
    : undefined
}

const ALL = /\b(?:them|they|these|those|all|both|clips)\b/i

/**
 * "No captions on any of them, and the dog instead of the second": what is done by hand is for all, so
 * the clip that is named beside a topic gives way to it.
 */
function isExchange({ text, acts, passages }: Reading): boolean {
  const has = (mark: MarkedPassage['mark']): boolean => passages.some((each) => each.mark === mark)
  const isOfTool = acts.includes('tool') && !changesPlan(acts)
  return isOfTool && has('results') && has('wanted') && ALL.test(text)
}

/** "A square one of each", "turn it into a wide clip" */
const THOSE = /\b(?:it|them|they|these|those|all|both|each|every)\b/i

/**
 * What only names a way or a shape wants what there is: "yes, the fast one", "and a wide one, too". No
 * tool changes them.
 */
function asOfLook(said: Reading, { present: { state, count }, newest }: PresentPlan): Reading {
  const { acts, looks, passages } = said
  if (looks.level && acts.includes('go')) return { ...said, acts: ['change'] }
  const isOfTool = acts.includes('tool') && !changesPlan(acts)
  if (isOfTool && (looks.aspect ?? looks.level)) return { ...said, acts: ['change'], subjects: [] }
  if (!looks.aspect || state !== 'made') return said
  const isOfOne = count === 1 || newest.length === 1
  const isOnlyShape = passages.every(({ text }) => /^(?:an?|one)$/i.test(text))
  const isNamed = passages.length > 0 && passages.every(({ mark }) => mark === 'results')
  if (acts.includes('more') && isNamed) return { ...said, acts: ['change'] }
  if (acts.includes('more') && isOnlyShape && (isOfOne || THOSE.test(said.text)))
    return { ...said, acts: ['change'], passages: [] }
  // Of several, nobody can tell which is to be "a wide one": it comes beside them.
  const isFurther = !isOfOne && passages.length === 0 && speaksOfOne(said.text)
  return isFurther && acts.includes('change') && !THOSE.test(said.text)
    ? { ...said, acts: ['more'] }
    : said
}

/** "Put the layoffs in there, too" */
const SAME_CLIP = /\b(?:it|there|this|that|same|together|with)\b/i

/** "And the layoff bit", behind a plan with one clip for each story, is a clip of its own. */
function isFurtherStory(
  { text, acts, passages, struck }: Reading,
  { present }: PresentPlan,
  request: string,
): boolean {
  const { state, form, count } = present
  const isOneEach = state === 'plan' && form === 'clips' && count === askedOf(request).wanted.length
  const isOnlyNamed = passages.length > 0 && passages.every(({ mark }) => mark === 'wanted')
  const isAdded = acts.every((act) => act === 'change') && struck.length === 0
  return isOneEach && isOnlyNamed && isAdded && !SAME_CLIP.test(text)
}

/** What a message does, where what there is tells more of it than its own words. */
export function asMeant(read: Reading, plan: PresentPlan, request: string): Reading {
  const said = asOfQuestions(read, request)
  const isMade = plan.present.state === 'made'
  if (isMade && isExchange(said)) return { ...said, acts: ['others'] }
  if (isFurtherStory(said, plan, request)) return { ...said, acts: ['more'] }
  return (isMade && asByHand(said)) || asOfLook(said, plan)
}
