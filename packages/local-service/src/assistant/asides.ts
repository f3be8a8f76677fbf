import { askedOf } from '../choosing/index.ts'
import type { Estimate } from '../runs/estimates.ts'
import { REPLIES } from './replies.ts'
import {
  aspectIn,
  countIn,
  countStepIn,
  familyIn,
  goalIn,
  lengthStepIn,
  levelIn,
} from './wish-words.ts'

const { asides } = REPLIES

/** Whole messages of such words say nothing else. */
const KIND_WORDS =
  /^(?:(?:ok(?:ay)?|great|cool|perfect|super|nice|wow|awesome|wonderful|good|looks?|love (?:it|them)|many|thanks?(?: you)?|thx|cheers|very much|so much|a lot|that's all|gracias|merci|grazie|obrigad[oa])\b\W*)+$/i
const THANKS = /\b(?:thanks?|thx|cheers|gracias|merci|grazie|obrigad[oa])\b/i
const CONSENT = /^(?:yes|yep|sure|start|go|do it|let's go|please do)\b[^?]{0,20}$/i
const HELP = /\bwhat (?:can|could|do) you\b|\bhow does (?:this|it) work\b|\bhelp\b/i
const DURATION =
  /\bhow long (?:does|will|would|is) (?:it|this|that)\b|\bwhen (?:is|are|will|can) .*\b(?:ready|done|finished|have)\b/i
const COST =
  /\b(?:how much|what) (?:does|do|will|would|is) (?:it|this|that|they)\b.*\bcosts?\b|\bhow many credits\b/i
const DISLIKE =
  /\b(?:don't|do not|didn't|did not) (?:really )?like\b|\b(?:not good|boring|terrible|awful|hate)\b/i
const CANCEL = /^(?:please )?(?:cancel|stop|abort|never ?mind)\b/i
const SAME_PLAN = /\b(?:again|same|another)\b|mismo plan|même brief|stesso brief|mesmo plano/i
const QUESTION =
  /\?\s*$|^(?:what|who|why|how|when|where|which|can|could|do|does|is|are|will|would)\b/i

export const isThanks = (text: string): boolean => KIND_WORDS.test(text) && THANKS.test(text)
export const wantsHelp = (text: string): boolean => HELP.test(text)

/** They ask for what they have. */
const namesForm = (text: string): boolean =>
  [aspectIn, countIn, countStepIn, familyIn, goalIn, lengthStepIn, levelIn].some(
    (read) => read(text) !== undefined,
  ) || askedOf(text).length !== undefined

const minutesOf = ({ minutesMin, minutesMax }: Estimate): string => {
  const minutes = Math.max(1, Math.round((minutesMin + minutesMax) / 2))
  return minutes === 1 ? 'a minute' : `${minutes} minutes`
}

type Plan = { text: string; estimate: Estimate; isDone: boolean }

/** The answer to words that change nothing about a plan; none to who may want to see it again. */
export function asideOf(text: string, { text: plan, estimate, isDone }: Plan): string | undefined {
  if (KIND_WORDS.test(text) && isDone) return asides.praise
  if (text === '' || [KIND_WORDS, CONSENT, SAME_PLAN].some((words) => words.test(text))) {
    return undefined
  }
  if (wantsHelp(text)) return REPLIES.help
  if (DISLIKE.test(text)) return asides.dislike
  if (CANCEL.test(text)) return asides.cancel
  if (DURATION.test(text)) return asides.duration.replace('{length}', minutesOf(estimate))
  if (COST.test(text)) {
    return asides.cost.replace('{credits}', String(estimate.creditsExpected))
  }
  if (QUESTION.test(text) && !namesForm(text)) return asides.question
  return namesForm(text) ? asides.already.replace('{plan}', () => plan) : asides.unclear
}
