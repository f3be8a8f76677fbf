import { type AskedTopic, isPublishing, type Reading } from '../requests/index.ts'
import type { Goal } from '../runs/brief.ts'
import { REPLIES } from './replies.ts'

type Wishes = Omit<Reading, 'without'> & { without?: AskedTopic }

const quoted = (wishes: string[]): string =>
  new Intl.ListFormat('en').format(wishes.map((wish) => `“${wish}”`))

/** What the assistant has to say of the wishes that it cannot fulfil. */
export function limitsOf(
  {
    beyond,
    captionLooks,
    tastes,
    isBranded,
    later,
    looks,
    isForeign,
    without,
    vagueLengths,
    isOfSeveralLengths,
    leftAside,
    isTooLong,
  }: Wishes,
  goal?: Goal,
  hasBrand = false,
): string[] {
  const others = beyond.filter((each) => !isPublishing(each))
  const isWhole = without && goal === 'EDIT'
  const told = (text: string, wishes: string[]): string[] =>
    wishes.length > 0 ? [text.replace('{wishes}', () => quoted(wishes))] : []
  return [
    ...(isWhole ? [REPLIES.wholeTopic.replace('{topic}', () => without.phrase)] : []),
    ...(goal === 'EDIT' ? [] : told(REPLIES.taste, tastes)),
    ...(isForeign ? [REPLIES.foreign] : []),
    ...(isTooLong && goal === 'CLIPS' ? [REPLIES.longClip] : []),
    ...(isOfSeveralLengths && goal === 'CLIPS' ? [REPLIES.oneLength] : []),
    ...(goal === 'EDIT' ? [] : told(REPLIES.length, vagueLengths)),
    ...(looks.isOfSeveralShapes ? [REPLIES.oneShape] : []),
    ...(later ? [REPLIES.later.replace('{wish}', REPLIES.kinds[later])] : []),
    ...(isBranded && !hasBrand ? [REPLIES.logo] : []),
    ...told(REPLIES.captionLook, captionLooks),
    ...(others.length < beyond.length ? [REPLIES.publishing] : []),
    ...told(REPLIES.beyond, others),
    ...told(REPLIES.leftAside, leftAside),
  ]
}
