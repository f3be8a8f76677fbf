import type { AskedTopic } from '../requests/index.ts'
import type { Goal } from '../runs/brief.ts'
import { REPLIES } from './replies.ts'

type Wishes = { beyond: string[]; without?: AskedTopic }

/** What the assistant has to say of the wishes that it cannot fulfil. */
export function limitsOf({ beyond, without }: Wishes, goal?: Goal): string[] {
  const wish = new Intl.ListFormat('en').format(beyond)
  const isWhole = without && goal === 'EDIT'
  return [
    ...(isWhole ? [REPLIES.wholeTopic.replace('{topic}', () => without.phrase)] : []),
    ...(beyond.length > 0 ? [REPLIES.beyond.replace('{wish}', () => wish)] : []),
  ]
}
