import { type Reading, topicsTogether } from '../requests/index.ts'
import type { Goal } from '../runs/brief.ts'
import { REPLIES } from './replies.ts'

/** What the assistant has to say of the wishes that it cannot fulfil. */
export function limitsOf({ beyond, without }: Reading, goal?: Goal): string[] {
  const unwanted = goal === 'EDIT' ? topicsTogether(without) : undefined
  const wish = new Intl.ListFormat('en').format(beyond)
  return [
    ...(unwanted ? [REPLIES.wholeTopic.replace('{topic}', () => unwanted.phrase)] : []),
    ...(beyond.length > 0 ? [REPLIES.beyond.replace('{wish}', () => wish)] : []),
  ]
}
