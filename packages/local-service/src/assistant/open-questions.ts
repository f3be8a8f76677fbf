import { type AskedTopic, askedOf } from '../requests/index.ts'
import type { Message } from './conversation-shelf.ts'
import { REPLIES } from './replies.ts'
import type { Wish } from './wish.ts'

/** The page lets a person ask for one clip a minute. */
const FEW_CLIPS_MS = 5 * 60_000

export type Question = { text: string; options: object[] }

/** Money is spent on what somebody wants to see, and not on what they may mean. */
function questionAbout({ phrase }: AskedTopic): Question {
  const told = JSON.stringify(REPLIES.questions.topic).replaceAll('{topic}', () =>
    JSON.stringify(phrase).slice(1, -1),
  )
  return JSON.parse(told) as Question
}

/** What has to be known before anything can be planned. */
export function openQuestionOf(
  { goal, aspect, count, level, family, wantsColor, request, unclear }: Wish,
  lengthMs: number | null,
  hasMaterial: boolean,
): Question | undefined {
  const { questions } = REPLIES
  // A whole video shows everything.
  if (unclear?.[0] && goal !== 'EDIT') return questionAbout(unclear[0])
  if (wantsColor) return questions.color
  // "Turn this into a Reel"
  if (!goal) return aspect === '9:16' ? questions.extent : questions.goal
  if (goal === 'CLIPS' && !count) {
    const isShort = lengthMs !== null && lengthMs < FEW_CLIPS_MS
    return { ...questions.count, ...(isShort && { options: REPLIES.fewClips }) }
  }
  // Who sends own pictures, or only minds the cuts, has chosen between the two edits.
  const { isPauseless, isRetakeless } = askedOf(request)
  const isClear = hasMaterial || isPauseless || isRetakeless
  if ((goal === 'EDIT' || family) && !level && !isClear) return questions.level
  return level === 'advanced' && !family ? questions.family : undefined
}

/** What is explained with a question is explained once. */
export function askedOnce({ text }: Question, messages: Message[]): string {
  const isAsked = messages.some(({ parts }) =>
    parts.some((part) => part.type === 'text' && part.text.includes(text)),
  )
  return isAsked ? text.split('\n\n').at(-1)! : text
}
