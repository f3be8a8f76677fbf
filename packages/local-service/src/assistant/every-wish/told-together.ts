import type { Words } from '../answers/reply.ts'
import { writtenOut } from '../answers/written-out.ts'
import type { Message } from '../conversation/conversation-shelf.ts'
import { filled, REPLIES } from '../replies.ts'
import type { FoundReply } from '../turns/found-replies.ts'

const [CHANGED] = REPLIES.amendedTo.split('{') as [string]

const wordsOf = ({ words, text }: FoundReply): Words => words ?? { told: [text] }

const inWords = (reply: FoundReply, words: Words, messages: Message[]): FoundReply => {
  return { ...reply, words, text: writtenOut(words, [], messages) }
}

/** An answer that does what the last of two does, and tells what both have to tell */
export function toldTogether(first: FoundReply, last: FoundReply, messages: Message[]): FoundReply {
  const [before, next] = [first, last].map(wordsOf) as [Words, Words]
  // Nobody has seen the plan that this would tell the changes of.
  const news = next.told.filter((text) => !text.startsWith(CHANGED))
  const isAsking = first.ways?.every(({ titles }) => titles)
  const words: Words = {
    opening: first.card?.type === 'brief' ? before.opening : next.opening,
    told: [...new Set([...before.told, ...news])],
    price: next.price,
    question: isAsking ? before.question : next.question,
  }
  const titles = [...(first.titles ?? []), ...(last.titles ?? [])]
  const ways = isAsking ? first.ways : last.ways
  return inWords({ ...last, titles, ways }, words, messages)
}

/** An answer that also says which of these wishes it leaves aside */
export function withLeftTold(reply: FoundReply, wishes: string[], messages: Message[]): FoundReply {
  const { told, ...words } = wordsOf(reply)
  const untold = wishes.filter((wish) => !told.some((text) => text.includes(wish)))
  if (untold.length === 0) return reply
  const quotes = new Intl.ListFormat('en').format(untold.map((wish) => `“${wish}”`))
  const left = filled(REPLIES.leftAside, { wishes: quotes })
  return inWords(reply, { ...words, told: [...told, left] }, messages)
}
