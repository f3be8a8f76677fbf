import type { AskedTopic, Reading } from '../requests/index.ts'
import type { Goal } from '../runs/brief.ts'
import { REPLIES } from './replies.ts'

type Wishes = Omit<Reading, 'without'> & { without?: AskedTopic }

/** "Can you post them to my channel?" */
const PUBLISHING = /\b(?:post|publish|upload|schedule) (?:it|them|this|these|those|that|all)\b/i

/** What the assistant has to say of the wishes that it cannot fulfil. */
export function limitsOf(
  { beyond, captionLooks, tastes, isBranded, later, looks, isForeign, without }: Wishes,
  goal?: Goal,
  hasBrand = false,
): string[] {
  const others = beyond.filter((each) => !PUBLISHING.test(each))
  const [wish, captions, taste] = [others, captionLooks, tastes].map((each) =>
    new Intl.ListFormat('en').format(each),
  ) as [string, string, string]
  const isWhole = without && goal === 'EDIT'
  return [
    ...(isWhole ? [REPLIES.wholeTopic.replace('{topic}', () => without.phrase)] : []),
    ...(taste && goal !== 'EDIT' ? [REPLIES.taste.replace('{wish}', () => taste)] : []),
    ...(isForeign ? [REPLIES.foreign] : []),
    ...(looks.isOfSeveralShapes ? [REPLIES.oneShape] : []),
    ...(later ? [REPLIES.later.replace('{wish}', REPLIES.kinds[later])] : []),
    ...(isBranded && !hasBrand ? [REPLIES.logo] : []),
    ...(captions ? [REPLIES.captionLook.replace('{wish}', () => captions)] : []),
    ...(others.length < beyond.length ? [REPLIES.publishing] : []),
    ...(others.length > 0 ? [REPLIES.beyond.replace('{wish}', () => wish)] : []),
  ]
}
