import { wordsIn } from '../english/words.ts'
import type { Act, Present, Reading } from '../requests/index.ts'
import { questionsIn } from './questions-asked.ts'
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
  values: { hasRuns: boolean; [name: string]: unknown }
  /** The price of another number is asked for than the plan has. */
  isOfOthers: boolean
  /** The answer shows a plan, and tells what it costs. */
  isPriced: boolean
  /** Something is said of the message already: a guess at what it asks would only confuse. */
  isAnswered: boolean
}

/** Whoever asks so briefly asks about the word itself. */
const MOST_OF_TERM = 6
const OF_PRICE = ['price', 'half', 'again', 'cheaper']

const termsIn = (text: string): string[] =>
  TERMS.flatMap(([start, told]) => (new RegExp(String.raw`\b${start}`, 'i').test(text) ? told : []))

/** What is told about a kind of question, where there is anything to tell. */
function answersTo(kind: string, text: string, told: Told): string[] {
  const { present, values, isOfOthers, isPriced } = told
  if (isPriced && OF_PRICE.includes(kind)) return []
  if (kind === 'term') return termsIn(text).map((term) => filled(term, values))
  const isOfPrice = kind === 'price' || kind === 'half'
  const answer = ANSWERS[isOfPrice ? (isOfOthers ? 'half' : 'price') : kind]
  if (!answer || typeof answer === 'string') return answer ? [filled(answer, values)] : []
  const { state } = present
  const further = state === 'plan' && values.hasRuns ? answer.more : undefined
  return [filled(further ?? answer[state] ?? answer.else!, values)]
}

const QUESTIONS = new Set<Act>(['price', 'place', 'state', 'ask'])
const isQuestion = (acts: Act[]): boolean => acts.some((act) => QUESTIONS.has(act))

/** The answers to what a message, or one of its questions, asks. */
function answersIn(reading: Reading, isOpen: boolean, told: Told): string[] {
  const { text, acts, subjects } = reading
  const isAsking = isQuestion(acts)
  const about = (kinds: string[]): string[] => kinds.flatMap((kind) => answersTo(kind, text, told))
  const { sure, rough } = questionsIn(reading)
  const known = isAsking || isOpen ? about(sure) : []
  if (told.isAnswered || !isAsking) return known
  const answers = [...known, ...about(rough)]
  if (answers.length > 0 || !acts.includes('ask')) return answers
  // "What is a hook?"
  const terms = wordsIn(text).length <= MOST_OF_TERM ? about(['term']) : []
  return terms.length > 0 || !subjects.includes('able') ? terms : about(['able'])
}

const SAD = /👎|😕|🙁|☹|😢|😞|😡|🙄/u

function unclearIn(text: string, { state }: Present): string {
  if (SAD.test(text)) return REPLIES.talk.dislike
  const isGlad = /\p{Extended_Pictographic}/u.test(text) && state === 'made'
  return isGlad ? REPLIES.talk.praise : REPLIES.asides.unclear
}

/** What somebody tells without asking anything. */
function talkOn({ text, acts, said }: Latest, { present, values }: Told): string[] {
  const isPlanned = present.state !== 'none'
  if (acts.length === 0) return isPlanned ? [unclearIn(text, present)] : []
  // An open plan is shown once more.
  if (acts.includes('go') && !acts.includes('chat'))
    return present.state === 'made' ? [filled(REPLIES.answers.wait.made, values)] : []
  if (changesPlan(acts) || !isPlanned) return []
  const talk = TALK.find(([kind]) => said.subjects.some((subject) => subject === kind))
  if (talk) return [talk[1]]
  // "Next", "share": who says so little wants to know how it goes on.
  const { start } = REPLIES.answers
  const next = present.state === 'made' ? start.made : start.plan
  return [wordsIn(text).length <= 2 ? filled(next, values) : REPLIES.asides.told]
}

/** The answers to what the latest message asks or tells beside any plan, in its order. */
export function asidesOf(latest: Latest | undefined, told: Told): string[] {
  if (!latest) return []
  const { acts, said, missed, isChange } = latest
  if (missed) {
    const { there, gone } = REPLIES.missed
    return [filled(told.values.speaking ? there : gone, told.values)]
  }
  const isOpen = changesPlan(acts) && !isChange && !told.isPriced
  const readings = said.questions ?? [said]
  const answers = [...new Set(readings.flatMap((each) => answersIn(each, isOpen, told)))]
  if (answers.length > 0 || told.isAnswered) return answers
  if (acts.includes('ask')) return [REPLIES.answers.unknown]
  return isQuestion(acts) ? [] : talkOn(latest, told)
}
