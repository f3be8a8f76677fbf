import { resultsForeseenIn } from '../../packages/local-service/src/runs/foresight/foreseen-results.ts'
import type { Areas } from '../../packages/local-service/src/testing/own-areas.ts'
import { ask, startChat, wayBackTo } from '../clip-messages/chat.ts'
import type { Talk } from './talk.ts'

export type JudgedTopic = {
  talk: string
  topic: string
  isRight: boolean
  /** The assistant asks, or says that it isn't sure. */
  isInDoubt: boolean
  shown: string
}

const DOUBT = /\bnot sure\b|\bclosest\b|\bnobody\b|\bnothing\b/i

export async function judgeTalk(talk: Talk, areas: Areas): Promise<JudgedTopic[]> {
  const chat = startChat(areas, talk)
  const goBack = wayBackTo(chat)
  const words = talk.script.flatMap((paragraph) => paragraph.words)
  const judged: JudgedTopic[] = []
  for (const { phrase, says } of talk.topics) {
    const answer = await ask(chat, `1 clip about ${phrase}`)
    goBack()
    const plan = answer.find((part) => part.type === 'brief')
    const [clip] = (plan && resultsForeseenIn(plan.brief)) ?? []
    const shown = words
      .filter(({ start, end }) =>
        clip?.parts.some(({ startMs, endMs }) => start >= startMs && end <= endMs),
      )
      .map(({ text }) => text)
      .join(' ')
    const told = answer.flatMap((part) => (part.type === 'text' ? part.text : [])).join(' ')
    const isInDoubt = !plan || DOUBT.test(told)
    judged.push({ talk: talk.title, topic: phrase, isRight: says.test(shown), isInDoubt, shown })
  }
  return judged
}
