import type { AskedTopic, Reading } from '../requests/index.ts'
import type { Goal } from '../runs/brief.ts'
import { REPLIES } from './replies.ts'

type Wishes = Omit<Reading, 'without'> & { without?: AskedTopic }

/** What the assistant has to say of the wishes that it cannot fulfil. */
export function limitsOf(
  { beyond, captionLooks, tastes, isBranded, later, looks, isForeign, without }: Wishes,
  goal?: Goal,
  hasBrand = false,
): string[] {
  const [wish, captions, taste] = [beyond, captionLooks, tastes].map((each) =>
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
    ...(beyond.length > 0 ? [REPLIES.beyond.replace('{wish}', () => wish)] : []),
  ]
}
