import type { Understanding } from '@kavrix/request-reader'

import { tellingStemsIn as stemsOf } from '../../english/words.ts'
import type { AskedTopic } from '../words/topics.ts'
import type { Unmet } from './unmet-wishes.ts'

/** They name nothing by themselves. */
const EMPTY =
  /^(?:\W|\b(?:right|problem|same|thing|things|one|ones|two|once|twice|him|her|it|them|me|us|this|that|the|a|an|interview|video|talk|remove|later|else|half|know|don't|get|put|want|others?|says?|said|tells?|talks?|about|for|of|with|whole|he|she|he's|they|who|what|have|no|idea|like|liked|best|i|come|ask|people)\b)+$/i

const JOINT = /\s+(?:or|and|nor)\s+/i

type Told = Partial<Record<'about' | 'without' | 'unclear', AskedTopic[]>>

/** "It says 12 euros but it's 14 now, so can that go out?" */
const TO_GO =
  /\b(?:(?:can|could|should|must|may) (?:that|this|it|those) (?:please )?(?:go|come|be (?:cut|taken|left)) out(?! (?:on|as|by|in|to|for|this|next|tomorrow)\b)|(?:that|this|it|those)(?: would| will)? (?:has|have|needs?) to (?:go|come out)(?! (?:out|on|as|by|in|to|live|up)\b)|(?:that|this) (?:must|should) go(?! (?:in|on|out|up|live|into|to|with)\b)|(?:leave|cut|take|bleep) (?:that|this|it|those) out(?! (?:for|so|and|as|to)\b))\b/i

/** Sentences in which something is to go, though nobody can tell what. */
const refusedIn = (text: string): string[] =>
  text.split(/[.!?;]/).flatMap((sentence) => (TO_GO.test(sentence) ? sentence.trim() : []))

/** What may have been meant, and is in no part of the reading: better said than passed over. */
export function leftAsideIn(
  text: string,
  { hints, passages, wishes }: Understanding,
  { about = [], without = [], unclear = [] }: Told,
  { beyond, captionLooks, tastes, vagueLengths }: Unmet,
): string[] {
  const told = new Set([
    ...[...about, ...without, ...unclear].flatMap(({ phrase, stems }) => [
      ...stems,
      ...stemsOf(phrase),
    ]),
    ...[
      ...beyond,
      ...captionLooks,
      ...tastes,
      ...vagueLengths,
      ...passages.filter(({ part }) => part === 'count').map(({ text }) => text),
      ...wishes.map(({ text }) => text),
    ].flatMap(stemsOf),
  ])
  const gone = [...without, ...unclear].flatMap(({ stems }) => stems)
  const refused = refusedIn(text).filter((sentence) =>
    stemsOf(sentence).every((stem) => !gone.includes(stem)),
  )
  const isOpen = (hint: string): boolean => {
    const stems = stemsOf(hint)
    return stems.length > 0 && !EMPTY.test(hint) && !stems.some((stem) => told.has(stem))
  }
  // Of "snowed in or lonely", one may be told and the other not.
  const open = hints.flatMap((hint) => (isOpen(hint) ? hint : hint.split(JOINT).filter(isOpen)))
  return [
    ...refused,
    ...open.filter((hint) => !refused.some((sentence) => sentence.includes(hint))),
  ]
}
