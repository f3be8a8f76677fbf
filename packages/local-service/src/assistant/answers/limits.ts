import { quoteOf } from '@kavrix/speech/sentences'

import { tellingStemsIn } from '../../english/words.ts'
import {
  type Asked,
  askedOf,
  countNamed,
  inDigits,
  isLength,
  isMood,
  lengthNamed,
  looksIn,
  LONGEST_CLIP_MS,
  type MarkedPassage,
  type Reading,
  namesBrand,
  topicPhraseOf,
} from '../../requests/index.ts'
import type { WordsSeen } from '../films/words-seen.ts'
import { filled, REPLIES } from '../replies.ts'
import { changesPlan, type Latest, type Wish } from '../wish/wish.ts'
import { toolsOrderedIn } from './result-tools.ts'

const quoted = (wishes: string[]): string =>
  new Intl.ListFormat('en').format(wishes.map((wish) => `“${wish}”`))

const told = (text: string, wishes: string[]): string[] =>
  wishes.length > 0 ? [text.replace('{wishes}', () => quoted(wishes))] : []

/** But not "lose the logo in the corner" */
const LOGO =
  /(?<!\b(?:lose|remove|without|no|hide|rid of|take out|drop|cut|blur) (?:(?:the|our|my|that|this|any) )?)\blogo\b/i
const UMS = /\b(?:u+h*m+s?|e+h*r*m+s?|u+h+s?|filler\p{L}*)\b/iu

/** "One more like the first" */
const LIKENESS = /^(?:just |more )?like (?:the|this|that|these|those|it)\b/i

/** "Start with the cake": a wish is quoted with what it speaks of. */
function quotesIn({ text, passages }: Reading): string[] {
  return passages.flatMap((passage, at) => {
    const opening = /\blike $/i.test(text.slice(0, passage.start)) ? 'like ' : ''
    if (passage.mark !== 'other' || LIKENESS.test(opening + passage.text)) return []
    const end = passage.start + passage.text.length
    const next = passages[at + 1]
    const isGoingOn = next !== undefined && /^\s$/.test(text.slice(end, next.start))
    // "Nobody dies, please" is refused as a whole.
    if (isGoingOn && next.mark === 'unwanted') return []
    return text.slice(passage.start, isGoingOn ? next.start + next.text.length : end)
  })
}

/** "A clip of 5 minutes", but not "the whole story" */
const isTooLong = ({ passages }: Reading, { length }: Asked): boolean => {
  const lengths = passages.filter(isLength)
  return (
    !length &&
    lengths.some((each) => /\d|\b(?:minutes?|hours?)\b/i.test(inDigits(each.text))) &&
    (lengthNamed(lengths)?.leastMs ?? 0) >= LONGEST_CLIP_MS
  )
}

/** "Don't cut the clapping" */
const keptIn = ({ text, passages }: Reading): string[] =>
  passages
    .filter((each) => each.mark === 'wanted' && tellingStemsIn(each.text).length > 0)
    // "Keep only the interview"
    .filter(() => !/\b(?:only|just|nothing but)\b/i.test(text))
    .map(({ text }) => REPLIES.keepsAll.replace('{topic}', () => topicPhraseOf(text)))
    .slice(0, 1)

/** What has to be said of a message beside its plan: what that can't take up, and doesn't show either. */
export function remarksOn(
  latest: Latest | undefined,
  { request, goal, level, isDone = false }: Pick<Wish, 'request' | 'goal' | 'level' | 'isDone'>,
  { isSaid, isShown }: WordsSeen,
): string[] {
  if (!latest) return []
  const { said, doubted, beside, undone = [] } = latest
  const { text, subjects, passages } = said
  const asked = askedOf(request)
  const other = changesPlan(latest.acts) && said.otherShape
  const has = (mark: MarkedPassage['mark']): boolean => passages.some((each) => each.mark === mark)
  const [isWhole, isOfClips] = [goal === 'EDIT', goal === 'CLIPS']
  // What goes with bad takes and pauses, or is gone from a finished video, nobody can promise.
  const isCut = isDone || asked.isPauseless || asked.isRetakeless
  const isBranded = namesBrand(text) || LOGO.test(text)
  const quotes = quotesIn(said).filter(
    (quote) =>
      !isShown(quote) && !looksIn(quote).family && !(isBranded && /\b(?:logo|brand)/i.test(quote)),
  )
  const others = quotes.filter((quote) => !isMood(quote))
  const when = (isDue: boolean, remark: string): string[] => (isDue ? [remark] : [])
  const topic = has('unwanted') && isWhole && asked.without?.phrase
  return [
    ...(other ? [filled(REPLIES.otherShape, other)] : []),
    ...(topic ? [filled(REPLIES.wholeTopic, { topic })] : []),
    ...(isWhole && latest.acts.includes('change') && !isCut ? keptIn(said) : []),
    ...when(latest.isAssumed === true, REPLIES.assumed),
    ...(latest.parted ?? []).map((sentence) =>
      filled(REPLIES.parted, { sentence: quoteOf(sentence) }),
    ),
    ...when(said.isForeign, REPLIES.foreign),
    ...when(isOfClips && isTooLong(said, asked), REPLIES.longClip),
    ...when(latest.isInSequence === true && !isDone, REPLIES.inSequence),
    ...when(latest.besideOrderWithin !== undefined, REPLIES.orderWithin),
    ...when(subjects.includes('tight') && UMS.test(text), REPLIES.ums),
    ...(beside ? [filled(REPLIES.later, { wish: REPLIES.kinds[beside] })] : []),
    ...when(isBranded && level !== 'advanced', REPLIES.logo),
    ...(isWhole ? [] : told(REPLIES.taste, quotes.filter(isMood))),
    ...told(
      REPLIES.beyond,
      others.filter((quote) => !isSaid(quote)),
    ),
    // What is said in a film is beyond nobody who listens to it.
    ...told(REPLIES.leftAside, [
      ...others.filter(isSaid),
      ...doubted.filter((each) => !isShown(each)),
      // What is done by hand is told with where.
      ...undone.filter((order) => toolsOrderedIn(order).length === 0),
    ]),
  ]
}

/** What a message wants to see, also by words of which nobody can tell whether they count */
export function wantedIn({ said, inDoubt = '' }: Latest): string[] {
  const isWanted = ({ mark }: MarkedPassage): boolean => mark === 'wanted'
  const isMeant = said.inDoubt?.passages.some(
    (each) => isWanted(each) && inDoubt.includes(each.text),
  )
  const words = said.passages.filter(isWanted).map(({ text }) => text)
  return [...words, ...(isMeant ? [inDoubt] : [])].map(topicPhraseOf)
}

/** How many clips a message names: "two more, one of them about the dog" */
export function countIn({ said }: Latest): number {
  const numbers = said.passages.flatMap(({ mark, text }) =>
    /^(?:count|further|some)$/.test(mark) ? (countNamed(text) ?? []) : [],
  )
  return Math.max(0, ...numbers, numbers.filter((each) => each === 1).length)
}
