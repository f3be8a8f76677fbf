import { wordsIn } from '../english/words.ts'
import type { Act, Present } from '../requests/index.ts'
import { filled, REPLIES } from './replies.ts'
import { changesPlan, type Latest } from './wish.ts'

/** By what there is: nothing yet, a plan, a further one beside paid results, or those. */
type Moment = Present['state'] | 'more'
type Answer = string | ({ else?: string } & Partial<Record<Moment, string>>)
const ANSWERS: Partial<Record<string, Answer>> = REPLIES.answers
const TERMS = Object.entries(REPLIES.terms)
const TALK = Object.entries(REPLIES.talk)

export type Told = {
  present: Present
  /** What the answers name */
  values: { hasRuns: boolean; each: number; [name: string]: unknown }
  /** The price of another number is asked for than the plan has. */
  isOfOthers: boolean
  /** The answer shows a plan, and tells what it costs. */
  isPriced: boolean
  /** Something is said of the message already: a guess at what it asks would only confuse. */
  isAnswered: boolean
}

/** Where it is not known what exactly is asked */
const ACTS: Partial<Record<Act, string>> = {
  price: 'price',
  place: 'place',
  state: 'wait',
  ask: 'unknown',
}
/** Whoever asks so briefly asks about the word itself. */
const MOST_OF_TERM = 6
const OF_PRICE = ['price', 'half', 'again']
/** Whoever says so asks neither for a price nor for a balance. */
const REFUND = /\brefund|\b(?:credits?|money) back\b/i
/** What the first of these tells holds for the others, too. */
const ALIKE = [
  ['schedule', 'publish', 'post'],
  ['refund', 'paid', 'again'],
]
const isToldWith = (subject: string, subjects: string[]): boolean =>
  ALIKE.some(([first, ...others]) => subjects.includes(first!) && others.includes(subject))

/** What is told about a subject, where there is anything to tell. */
function answerAbout(subject: string, text: string, told: Told): string[] {
  const { present, values, isOfOthers, isPriced } = told
  if (isPriced && OF_PRICE.includes(subject)) return []
  const term = TERMS.find(([start]) => new RegExp(String.raw`\b${start}`, 'i').test(text))
  if (subject === 'term') return term ? [filled(term[1], values)] : []
  const isOfPrice = subject === 'price' || subject === 'half'
  const answer = ANSWERS[isOfPrice ? (isOfOthers ? 'half' : 'price') : subject]
  if (!answer || typeof answer === 'string') return answer ? [filled(answer, values)] : []
  const { state } = present
  const further = state === 'plan' && values.hasRuns ? answer.more : undefined
  return [filled(further ?? answer[state] ?? answer.else!, values)]
}

const SAD = /👎|😕|🙁|☹|😢|😞|😡|🙄/u

function unclearIn(text: string, { state }: Present): string {
  if (SAD.test(text)) return REPLIES.talk.dislike
  const isGlad = /\p{Extended_Pictographic}/u.test(text) && state === 'made'
  return isGlad ? REPLIES.talk.praise : REPLIES.asides.unclear
}

/** The answers to what the latest message asks or tells beside any plan. */
export function asidesOf(latest: Latest | undefined, told: Told): string[] {
  if (!latest) return []
  const { text, acts, said, missed } = latest
  const { present, values, isAnswered } = told
  const about = (subjects: string[]): string[] => [
    ...new Set(
      subjects.flatMap((subject) => {
        const isRefund = (subject === 'price' || subject === 'paid') && REFUND.test(text)
        return answerAbout(isRefund ? 'refund' : subject, text, told)
      }),
    ),
  ]
  if (missed) return [filled(REPLIES.asides.missed, { topic: missed, each: values.each })]
  const asked = acts.flatMap((act) => ACTS[act] ?? [])
  const isAsking = asked.length > 0 || (changesPlan(acts) && !latest.isChange && !told.isPriced)
  const { subjects } = said
  const specific = subjects.filter((each) => each !== 'able' && !isToldWith(each, subjects))
  const known = isAsking ? about(specific) : []
  if (known.length > 0 || isAnswered) return known
  const [guess = 'unknown'] = asked.filter((each) => each !== 'unknown')
  const general = subjects.includes('able') ? 'able' : guess
  // "What is a hook?"
  const isOfWord = /able|unknown/.test(general) && wordsIn(text).length <= MOST_OF_TERM
  const term = asked.length > 0 && isOfWord ? about(['term']) : []
  if (asked.length > 0) return term.length > 0 ? term : about([general])
  const isPlanned = present.state !== 'none'
  if (acts.length === 0) return isPlanned ? [unclearIn(text, present)] : []
  // An open plan is shown once more.
  if (acts.includes('go') && !acts.includes('chat'))
    return present.state === 'made' ? about(['wait']) : []
  if (changesPlan(acts) || !isPlanned) return []
  const talk = TALK.find(([kind]) => subjects.some((subject) => subject === kind))
  if (talk) return [talk[1]]
  // "Next", "share": who says so little wants to know how it goes on.
  return wordsIn(text).length <= 2 ? about(['start']) : [REPLIES.asides.told]
}
