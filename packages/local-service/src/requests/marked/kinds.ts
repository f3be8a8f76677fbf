import { kindsWanted, type MarkedPassage } from '@kavrix/request-reader'

import { wordsWithTagsIn } from '../../english/grammar.ts'
import { NUMBER_WORDS } from '../../english/numbers-said.ts'
import { tellingStemsIn } from '../../english/words.ts'
import {
  isClause,
  isOnlyMood,
  isRefusedBehind,
  kindAndSubjectIn,
  likeMeant,
  likeOf,
  moodNamed,
  sadnessRefused,
} from '../words/moods.ts'

const NUMBER = String.raw`(?:${NUMBER_WORDS.slice(1).join('|')}|\d+|half|something)\b`
/** "One funny and one serious", "them serious and half of them light" */
const PART = new RegExp(
  String.raw`(?:[\s,;&+]|\b(?:and|n|some)\b)*(?:\b(?<number>${NUMBER}) )?(?:of )?(?:(?:them|these|those) )?(?<like>\S.*?)(?=[,;&+]?(?: (?:and|n))? (?:${NUMBER}|some\b)|$)`,
  'giu',
)

/** Whoever says more of them than "quiet" or "dead serious" wants something done. */
const isLike = (text: string): boolean => {
  const words = wordsWithTagsIn(text)
  return words.length < 4 && !words.some((word) => word.is('Preposition', 'Determiner', 'Pronoun'))
}

/** "No doubles": no clip shows what another one does. */
const ALWAYS_SO =
  /^(?:with )?(?:no|nothing|none|not|don't|without|never|all)\b.*\b(?:doubl|duplic|overlap|repeat|twice|alike|same|different)/i

/** "One about the storm and one about anything", "one of your choice" */
const ANYTHING =
  /^(?:your (?:own )?(?:choice|choosing|pick)|(?:anything|whatever|wherever|whoever|something)(?: (?:else|good|you (?:like|want|choose)))*)$/i

const isKind = ({ mark, text }: MarkedPassage): boolean =>
  (mark === 'wanted' || mark === 'other') && isOnlyMood(text)

/** "The warm and tender moments" are of one kind. */
export const withKindsJoined = (passages: MarkedPassage[], whole: string): MarkedPassage[] =>
  passages.reduce<MarkedPassage[]>((all, each) => {
    const last = all.at(-1)
    const end = last ? last.start + last.text.length : 0
    const isJoined =
      last &&
      isKind(last) &&
      isKind(each) &&
      /^,?(?: and| or)? $/.test(whole.slice(end, each.start))
    if (!isJoined) return [...all, each]
    const text = whole.slice(last.start, each.start + each.text.length)
    return [...all.slice(0, -1), { ...last, mark: 'wanted', text }]
  }, [])

/** "No flood stuff, too sad": what somebody gives as a reason, or refuses, is no kind of thing that they want. */
export function withoutKindRefused(passage: MarkedPassage, whole: string): MarkedPassage[] {
  const { text, start } = passage
  if (!isKind(passage) || !isRefusedBehind(whole.slice(0, start))) return [passage]
  const refused = sadnessRefused(`nothing ${text}`)
  return refused ? [{ ...passage, mark: 'unwanted', text: refused }] : []
}

const WITH = /^[^,.;:!?]* (?:with|about|from) [^,.;:!?]+$/i

/** "That go to the heart" as "touching ones", and "cute with animals" as "touching ones about animals" */
function likeWithSubject(text: string): string | undefined {
  const [kind = text, subject] = (likeMeant(text) ? undefined : kindAndSubjectIn(text)) ?? []
  const like = likeMeant(kind)
  // "Funny, but not at her expense", "a laugh at the end"
  const isAbout = subject !== undefined && WITH.test(text) && tellingStemsIn(subject).length > 0
  return like && moodNamed(like) + (isAbout ? ` about ${subject}` : '')
}

/** "The two biggest fails" */
const COUNTED = new RegExp(String.raw`^(?:the |my |our )?(?<number>${NUMBER}) (?=\S)`, 'i')

/** Of a kind of stories, a number before it tells how many clips there are to be. */
function withKindCounted(passage: MarkedPassage): MarkedPassage[] {
  const { text, start } = passage
  const { 0: opening = '', groups } = COUNTED.exec(text) ?? {}
  const kind = text.slice(opening.length)
  if (!opening || kindsWanted(kind).length === 0) return [passage]
  const number = start + opening.indexOf(groups!.number!)
  return [
    { ...passage, mark: 'count', text: groups!.number!, start: number },
    { ...passage, text: kind, start: start + opening.length },
  ]
}

/** "3 funny, 1 serious": what so many of them are like counts as what they are about. */
export function asKinds(passage: MarkedPassage, at: number, all: MarkedPassage[]): MarkedPassage[] {
  const { mark, text, start } = passage
  if (mark === 'wanted' && ANYTHING.test(text)) return []
  if (mark === 'wanted' && !isOnlyMood(text)) return withKindCounted(passage)
  if (mark !== 'other' && mark !== 'wanted') return [passage]
  const refused = sadnessRefused(text)
  if (refused) return [{ ...passage, mark: 'unwanted', text: refused }]
  // "Is" is no wish.
  if (tellingStemsIn(text).length === 0 || ALWAYS_SO.test(text)) return []
  const isCounted = all[at - 1]?.mark === 'some'
  const parts = [...text.matchAll(PART)]
    .map(({ index, groups }) => {
      return { start: start + index, number: groups!.number, like: groups!.like! }
    })
    .filter(({ like }) => !/^ones?$/i.test(like))
  const areKinds = parts.every(
    ({ number, like }) => isOnlyMood(like) || ((number || isCounted) && isLike(like)),
  )
  if (!areKinds) {
    const like = mark === 'other' && likeWithSubject(text)
    return [like ? { ...passage, mark: 'wanted', text: like } : passage]
  }
  return parts.flatMap(({ start, number, like }): MarkedPassage[] => [
    ...(number ? [{ ...passage, mark: 'some' as const, text: number, start }] : []),
    {
      ...passage,
      mark: 'wanted',
      text: isClause(like) && !isOnlyMood(like) ? like : moodNamed(like),
      start: start + (number?.length ?? 0),
    },
  ])
}

/** "One funny clip about the cat": what that one is about belongs to what it is like. */
export function withItsTopic(
  passage: MarkedPassage,
  at: number,
  all: MarkedPassage[],
  whole: string,
): MarkedPassage[] {
  const isOfNext = (place: number): boolean => {
    const [number, kind, topic] = all.slice(Math.max(0, place - 1), place + 2)
    if (number?.mark !== 'some' || kind?.mark !== 'wanted' || topic?.mark !== 'wanted') return false
    const isAbout = /^[^,.;:!?]* (?:about|on|with|of) $/.test(whole.slice(kind.start, topic.start))
    return isAbout && likeOf(kind.text) !== undefined && !likeOf(topic.text)
  }
  if (isOfNext(at - 1)) return []
  return [
    isOfNext(at) ? { ...passage, text: `${passage.text} about ${all[at + 1]!.text}` } : passage,
  ]
}
