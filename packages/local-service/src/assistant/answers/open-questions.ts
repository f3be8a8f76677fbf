import { doesAnything } from '@kavrix/service-records'

import type { Message } from '../conversation/conversation-shelf.ts'
import { REPLIES } from '../replies.ts'
import { advisedCount } from '../wish/measures/advised-count.ts'
import type { Wish } from '../wish/wish.ts'

export type Question = {
  /** What has to be known to answer it */
  about?: string
  text: string
  /** What is recommended stands first. */
  options: { label: string; reply: string }[]
}

export const clipsCounted = (count: number): string => (count === 1 ? '1 clip' : `${count} clips`)

function questionOfCount(lengthMs: number | null): Question {
  const advised = advisedCount(lengthMs)
  const counts = new Set([advised, Math.ceil(advised / 2), 2 * advised])
  const options = [...counts].map((count) => {
    const label = clipsCounted(count)
    return { label, reply: label }
  })
  return { ...REPLIES.questions.count, options }
}

/** What has to be known before anything can be planned. */
export function openQuestionOf(
  { goal, count = 0, clips, wantsColor }: Wish,
  lengthMs: number | null,
): Question | undefined {
  const { questions } = REPLIES
  if (wantsColor) return questions.color
  if (!goal) return questions.goal
  const isOpen = goal === 'CLIPS' && !doesAnything({ clips, outputs: count })
  return isOpen ? questionOfCount(lengthMs) : undefined
}

/** What is explained with a question is explained once. */
export function askedOnce({ about, text }: Question, messages: Message[]): string {
  const isTold = messages.some(({ parts }) =>
    parts.some((part) => part.type === 'text' && about && part.text.includes(about)),
  )
  return about && !isTold ? `${about} ${text}` : text
}
