import { askedOf, type AskedTopic, isPublishing, type Reading } from '../requests/index.ts'
import type { Goal } from '../runs/brief.ts'
import { REPLIES } from './replies.ts'
import type { Latest, Wish } from './wish.ts'

type Wishes = Omit<Reading, 'without'> & { without?: AskedTopic }

/** What a video without sound gives anyway */
const SPEECHLESS = /^(?:no|without|not any) (?:talk\p{L}*|speech|speaking|voices?|words?|sound)$/iu

const quoted = (wishes: string[]): string =>
  new Intl.ListFormat('en').format(wishes.map((wish) => `“${wish}”`))

/** What the assistant has to say of the wishes that it cannot fulfil. */
function limitsOf(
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

/** Such words wish for nothing by themselves. */
const EMPTY =
  /^(?:\W|\b(?:tbh|ones?|again|same|normal|others?|replace|another|different|style|moments?|clips?|these|those|try|not|feeling|please|bit|pricey|too|many|it|the|a|all|now|just|only)\b)+$/i

/** Of a later message, what its marks don't tell already. */
function openIn({ said, doubted }: Latest): Pick<Reading, 'beyond' | 'leftAside' | 'vagueLengths'> {
  const isMarked = (wish: string): boolean =>
    said.passages.some(({ text }) => wish.includes(text) || text.includes(wish))
  return {
    beyond: said.beyond.filter((wish) => !isMarked(wish) && !EMPTY.test(wish)),
    leftAside: doubted,
    vagueLengths: [],
  }
}

/** What has to be said beside a plan of the message that led to it. */
export function remarksOn(
  latest: Latest | undefined,
  { request, goal, level }: Pick<Wish, 'request' | 'goal' | 'level'>,
  isMute: boolean,
  isFirst: boolean,
): string[] {
  if (!latest) return []
  const { said } = latest
  const { without, length } = askedOf(request)
  const { beyond, ...open } = isFirst ? said : { ...said, ...openIn(latest) }
  const wishes = {
    ...open,
    beyond: isMute ? beyond.filter((wish) => !SPEECHLESS.test(wish)) : beyond,
    // A new plan has to answer for everything that led to it.
    without:
      isFirst || latest.said.passages.some(({ mark }) => mark === 'unwanted') ? without : undefined,
    vagueLengths: length ? [] : open.vagueLengths,
  }
  return limitsOf(wishes, goal, level === 'advanced')
}
