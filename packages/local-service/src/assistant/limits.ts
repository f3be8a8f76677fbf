import {
  askedOf,
  type AskedTopic,
  isMood,
  isPublishing,
  type LaterReading,
  namesBrand,
  type Reading,
} from '../requests/index.ts'
import type { Goal } from '../runs/brief.ts'
import { REPLIES } from './replies.ts'
import type { Latest, Wish } from './wish.ts'

type Wishes = Omit<Reading, 'without'> & { without?: AskedTopic }

/** What a video without sound gives anyway */
const SPEECHLESS = /^(?:no|without|not any) (?:talk\p{L}*|speech|speaking|voices?|words?|sound)$/iu

const quoted = (wishes: string[]): string =>
  new Intl.ListFormat('en').format(wishes.map((wish) => `“${wish}”`))

const told = (text: string, wishes: string[]): string[] =>
  wishes.length > 0 ? [text.replace('{wishes}', () => quoted(wishes))] : []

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

const UMS = /\b(?:u+h*m+s?|e+h*r*m+s?|u+h+s?|filler\p{L}*)\b/iu

/** "Start with the cake": a wish is quoted with what it speaks of. */
function quotesIn({ text, passages }: LaterReading): string[] {
  return passages.flatMap((passage, at) => {
    if (passage.mark !== 'other') return []
    const end = passage.start + passage.text.length
    const next = passages[at + 1]
    const isGoingOn = next !== undefined && /^\s$/.test(text.slice(end, next.start))
    return text.slice(passage.start, isGoingOn ? next.start + next.text.length : end)
  })
}

/** What has to be said of a later message: what its marks don't tell, no plan can take up. */
function openIn(
  { said, doubted, beside }: NonNullable<Latest['later']>,
  hasBrand: boolean,
): string[] {
  const { text, subjects, isForeign } = said
  const isBranded = namesBrand(text) || /\blogo\b/i.test(text)
  const quotes = quotesIn(said).filter((quote) => !(isBranded && /\b(?:logo|brand)/i.test(quote)))
  const isTaste = (quote: string): boolean => isMood(quote)
  return [
    ...(isForeign ? [REPLIES.foreign] : []),
    ...(subjects.includes('tight') && UMS.test(text) ? [REPLIES.ums] : []),
    ...(beside ? [REPLIES.later.replace('{wish}', REPLIES.kinds[beside])] : []),
    ...(isBranded && !hasBrand ? [REPLIES.logo] : []),
    ...told(REPLIES.taste, quotes.filter(isTaste)),
    ...told(
      REPLIES.beyond,
      quotes.filter((quote) => !isTaste(quote)),
    ),
    ...told(REPLIES.leftAside, doubted),
  ]
}

/** "Funny ones" are still wanted when the plan changes, and nobody here can judge that. */
export function tastesTold({ request, goal }: Pick<Wish, 'request' | 'goal'>): string[] {
  return goal === 'EDIT' ? [] : told(REPLIES.taste, askedOf(request).tastes)
}

/** What has to be said beside a plan of the message that led to it. */
export function remarksOn(
  latest: Latest | undefined,
  { request, goal, level }: Pick<Wish, 'request' | 'goal' | 'level'>,
  isMute: boolean,
): string[] {
  const { without, length } = askedOf(request)
  if (latest?.later) {
    const isUnwanted = latest.later.said.passages.some(({ mark }) => mark === 'unwanted')
    const whole = isUnwanted && without && goal === 'EDIT' ? [without.phrase] : []
    return [
      ...whole.map((topic) => REPLIES.wholeTopic.replace('{topic}', () => topic)),
      ...openIn(latest.later, level === 'advanced'),
    ]
  }
  if (!latest?.first) return []
  const { beyond, ...open } = latest.first
  const wishes = {
    ...open,
    beyond: isMute ? beyond.filter((wish) => !SPEECHLESS.test(wish)) : beyond,
    // A new plan has to answer for everything that led to it.
    without,
    vagueLengths: length ? [] : open.vagueLengths,
  }
  return limitsOf(wishes, goal, level === 'advanced')
}
