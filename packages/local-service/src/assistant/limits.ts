import type { AskedTopic } from '../requests/index.ts'
import type { Goal } from '../runs/brief.ts'
import { REPLIES } from './replies.ts'

type Wishes = { beyond: string[]; captionLooks: string[]; without?: AskedTopic }

/** What the assistant has to say of the wishes that it cannot fulfil. */
export function limitsOf({ beyond, captionLooks, without }: Wishes, goal?: Goal): string[] {
  const [wish, captions] = [beyond, captionLooks].map((each) =>
    new Intl.ListFormat('en').format(each),
  ) as [string, string]
  const isWhole = without && goal === 'EDIT'
  return [
    ...(isWhole ? [REPLIES.wholeTopic.replace('{topic}', () => without.phrase)] : []),
    ...(captions ? [REPLIES.captionLook.replace('{wish}', () => captions)] : []),
    ...(beyond.length > 0 ? [REPLIES.beyond.replace('{wish}', () => wish)] : []),
  ]
}
