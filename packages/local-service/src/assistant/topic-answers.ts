import {
  type AskedTopic,
  firstOrderOf,
  type PlanLine,
  type Reading,
  withPlanLines,
} from '../requests/index.ts'
import { changedWish } from './later-message/changed-wish.ts'
import type { Facts, Wish } from './wish.ts'

const IT = '(?:it|that|them|him|her|those|these)'
const SHOWN = new RegExp(
  String.raw`\b(?:(?:leave|keep|have|put|want) ${IT}(?: \S+)? in|(?:show|include|want|keep) ${IT}|don't (?:leave|cut|take|skip|drop)|want to see)\b`,
  'i',
)
const LEFT_OUT = new RegExp(
  String.raw`\b(?:(?:leave|keep|take|cut) ${IT} (?:out|away|off)|(?:skip|drop|exclude|hide|remove) ${IT}|get rid|stays? out)\b`,
  'i',
)
const EITHER =
  /\b(?:not sure|don't (?:mind|care|know)|whatever|up to you|you (?:choose|decide|pick)|either)\b|\bwhy not\b/i
const YES = /^\W*(?:y|yes|yeah|yep|yup|sure|of course|definitely|both)\b|👍/i
/** Who writes more says something else. */
const MOST_LETTERS = 40
const NO = /\b(?:n|no|nope|nah|not|don't|out|without|neither)\b/i

const isShown = (message: string): boolean | undefined => {
  if (SHOWN.test(message)) return true
  if (LEFT_OUT.test(message)) return false
  if (NO.test(message) && message.length < MOST_LETTERS) return false
  return YES.test(message) ? true : undefined
}

type Choice = 'shown' | 'out' | 'either'

/** What the buttons below the question say */
function choiceOfButton({ phrase }: AskedTopic, message: string): Choice | undefined {
  if (message === `With “${phrase}”`) return 'shown'
  return message === `Without “${phrase}”` ? 'out' : undefined
}

/** Whether a message wants to see what was asked about; nothing where it doesn't answer that. */
function choiceIn(message: string): Choice | undefined {
  const { about, without } = firstOrderOf(message)
  if (about.length + without.length > 0) return undefined
  if (EITHER.test(message)) return 'either'
  const isWanted = isShown(message)
  return isWanted === undefined ? undefined : isWanted ? 'shown' : 'out'
}

/** "Yes, 30 seconds each" */
function saysMore(message: string): boolean {
  const { length, said, count, form } = firstOrderOf(message)
  const kind = form === 'clips' ? undefined : form
  return [length, said.looks.aspect, count, kind].some((each) => each !== undefined)
}

/** As if a message had named it without any doubt */
const namingOf = (phrases: string[]): Reading => ({
  text: '',
  acts: ['change'],
  subjects: [],
  struck: [],
  isForeign: false,
  looks: { isForYouTube: false, wantsColor: false },
  passages: phrases.map((text) => ({ mark: 'wanted', text, start: 0, likelihood: 1, contrary: 0 })),
})

const AND = /, and |, | and /

/** What is wanted once a message has told if somebody wants to see what they have spoken of. */
export function wishAnswered(
  wish: Wish,
  asked: AskedTopic,
  message: string,
  facts: Facts,
): { wish: Wish; saysMore: boolean } | undefined {
  const button = choiceOfButton(asked, message)
  const choice = button ?? choiceIn(message)
  if (!choice) return undefined
  const phrases = asked.phrase.split(AND)
  // It may have been taken for wanted so far, and a topic that is only dropped may still be seen.
  const lines = phrases.flatMap((phrase): PlanLine[] => [
    ['Ending', phrase],
    ...(choice === 'out' ? [['Without', phrase] satisfies PlanLine] : []),
  ])
  const settled =
    choice === 'shown'
      ? { ...changedWish(wish, '', facts, namingOf(phrases)), latest: undefined }
      : { ...wish, request: withPlanLines(wish.request, lines) }
  return { wish: settled, saysMore: !button && saysMore(message) }
}
