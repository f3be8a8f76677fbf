import { askedOf } from '../../../requests/index.ts'
import type { Message } from '../../conversation/conversation-shelf.ts'
import type { SpokenOf } from '../../questions/questions-asked.ts'
import type { Wish } from '../../wish/wish.ts'

/** What a question is about that names nothing itself: what was asked before, or what there is. */
export function topicBefore(
  messages: Message[],
  { request = '' }: Partial<Wish>,
): SpokenOf | undefined {
  const last = messages.findLast(({ role }) => role === 'ASSISTANT')?.parts[0]
  if (last?.type === 'text' && last.ofFilm) return { topic: last.ofFilm, isOfFilm: true }
  const { topic } = askedOf(request)
  return topic && { topic: topic.phrase, isOfFilm: false }
}
