import { wordsWithTagsIn } from '../english/grammar.ts'
import { asksForPrice, inEnglish, readingOf, withoutCourtesies } from '../requests/index.ts'
import type { Estimate } from '../runs/estimates.ts'
import { REPLIES } from './replies.ts'

const { asides } = REPLIES

const KIND_WORD =
  /^(?:ok(?:ay)?|(?:ha)+|great|cool|perfect|super|nice|wow|awesome|wonderful|good|looks?|work|job|love|it|them|many|thanks?|you|thx|cheers|very|so|much|a|lot|that'?s|all|gracias|merci|grazie|obrigad[oa])$/i

/** Word by word: a pattern for all of it would take for ever over a row of emojis. */
function isOfKindWords(text: string): boolean {
  const words = text.match(/[\p{L}\p{N}'’]+/gu) ?? []
  if (words.length === 0) return /\p{Extended_Pictographic}/u.test(text)
  return words.every((word) => KIND_WORD.test(word)) && !/^(?:it|them|you|all|a)$/i.test(text)
}

/** "Love it!! My wife laughed so hard" */
const PRAISE =
  /^(?:oh |wow,? )?(?:(?:i |we )?(?:just |really )?love (?:it|them|these|this)|(?:these|they|this|it|that)(?:'s| is| are|'re) (?:great|perfect|amazing|brilliant|lovely|awesome|fantastic)|(?:great|perfect|amazing|brilliant|awesome|fantastic|lovely)(?=[,.!]))(?!.*\b(?:but|start|go|now)\b)/i
const THANKS = /\b(?:thanks?|thx|cheers|gracias|merci|grazie|obrigad[oa])\b/i
const CONSENT =
  /^(?:(?:yes|yep|yeah|sure|ok|start|go|ahead|do|let's|please|it|that|now|then)\b\W*)+$/i
const HELP = /\bwhat (?:can|could|do) you\b|\bhow does (?:this|it) work\b|\bhelp\b/i
const DURATION =
  /\bhow long (?:does|will|would|is) (?:it|this|that)\b|\bwhen (?:is|are|will|can) .*\b(?:ready|done|finished|have)\b/i
const DISLIKE =
  /\b(?:don't|do not|didn't|did not) (?:really )?like\b|\b(?:not good|boring|terrible|awful|hate)\b/i
const CANCEL =
  /^(?:(?:please|actually|ok|oh|no)\b[\s,]*)*(?:(?:cancel|stop|abort|never ?mind)\b|forget (?:about )?(?:it|that)\W*$|no more\b|(?:(?:i|we) )?(?:don't|do not) (?:need|want|make) any ?more\b)/i
const SAME_PLAN = /\b(?:again|same|another)\b/i
const QUESTION =
  /\?\s*$|^(?:what'?s?|who|why|how|when|where|which|can|could|do|does|is|are|will|would)\b/i

/** "Thanks, lovely", but not "thanks, shorter" */
const isOnlyKind = (text: string): boolean =>
  !namesForm(text) &&
  wordsWithTagsIn(text.replace(/\b(?:a|one) (?:million|thousand|bunch|ton|lot)\b/i, '')).every(
    (word) =>
      word.is('Expression', 'Adjective', 'Adverb', 'Copula', 'Pronoun') ||
      /^(?:these|those|this|that|so|very|much)$/.test(word.plain),
  ) &&
  !wordsWithTagsIn(text).some((word) => word.is('Comparative'))

export function isThanks(text: string): boolean {
  const isKind = (said: string): boolean => isOfKindWords(said) || isOnlyKind(said)
  const rest = withoutCourtesies(text)
  return THANKS.test(text) && (isKind(text) || (!SAME_PLAN.test(rest) && isKind(rest)))
}

/** Whether it asks something, and wants nothing made. */
export const isAsking = (text: string): boolean =>
  HELP.test(text) || (readingOf(text).isQuestion && QUESTION.test(text))

/** They ask for what they have. */
function namesForm(text: string): boolean {
  const { form, impliedForm, count, length, looks, isGranted } = readingOf(text)
  const { aspect, level, family } = looks
  if (isGranted) return true
  return [form, impliedForm, count, length, looks.length, looks.count, aspect, level, family].some(
    (each) => each !== undefined,
  )
}

const minutesOf = ({ minutesMin, minutesMax }: Estimate): string => {
  const minutes = Math.max(1, Math.round((minutesMin + minutesMax) / 2))
  return minutes === 1 ? 'a minute' : `${minutes} minutes`
}

type Plan = { text: string; estimate: Estimate; isDone: boolean }

/** The answer to words that change nothing about a plan; none to who may want to see it again. */
export function asideOf(said: string, { text: plan, estimate, isDone }: Plan): string | undefined {
  const text = inEnglish(said)
  if (isOfKindWords(text) && isDone) return asides.praise
  if (text === '' || isOfKindWords(text) || CONSENT.test(text) || SAME_PLAN.test(text)) {
    return undefined
  }
  if (DURATION.test(text)) return asides.duration.replace('{length}', minutesOf(estimate))
  if (asksForPrice(text)) {
    return asides.cost.replace('{credits}', String(estimate.creditsExpected))
  }
  if (HELP.test(text)) return REPLIES.help
  if (DISLIKE.test(text)) return asides.dislike
  if (CANCEL.test(text)) return asides.cancel
  const isQuestion = QUESTION.test(text) && readingOf(text).isQuestion
  if (isQuestion && (plan === '' || !namesForm(text))) return asides.question
  if (PRAISE.test(text) && !namesForm(text)) return asides.praise
  if (namesForm(text)) return asides.already.replace('{plan}', () => plan)
  return readingOf(text).isTold ? asides.told : asides.unclear
}
