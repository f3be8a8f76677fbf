import { withNameAgain } from '../clip-titles/name-again.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { withSameJoined } from '../clips-together/listed/same-joined.ts'
import { isPutTogether } from '../clips-together/put-together.ts'
import { withUnusedTold } from '../clips-together/unused-stories.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { withBothTold } from '../finished-clips/versions-kept.ts'
import { withDaysNumbered } from '../named-clips/clips-of-days.ts'
import { withLittleOnesTold } from '../named-clips/singles-counted.ts'
import { withVersionEnough } from '../named-clips/version-enough.ts'
import { withMissingTold } from '../named-clips/version-missing.ts'
import { withVersionsNumbered } from '../named-clips/versions-numbered.ts'
import { withTitlesNumbered } from '../open-plan/titles-numbered.ts'
import type { Wish } from '../wish.ts'
import { withNamesBefore } from './names-before.ts'
import { withNoneGoing } from './none-of.ts'
import { withStayingTold } from './not-going.ts'
import { withShapeKept } from './shape-kept.ts'
import { withSmileysAsPauses } from './smileys.ts'
import { withoutAsides } from './without-asides.ts'

const PART = String.raw`(?:bit|part|line|remark|joke|sentence)s? (?:about|with|where|on)\b`

/** Turns of phrase, and what says the same in words that are read everywhere */
const TURNS: [RegExp, string][] = [
  // "Her bit about the critic"
  [new RegExp(String.raw`\b(?:his|her|its|their) (?=${PART})`, 'gi'), 'the '],
  // "Odile doesn't need the bit about the critic", but not "we don't need it"
  [
    new RegExp(
      String.raw`(?<!\b(?:i|we|you|they|people)) (?:does(?:n['’]?t| not) need|can do without) (?=the ${PART})`,
      'gi',
    ),
    ' without ',
  ],
  [/\bas (?:he|she) (?=(?:is|was)\b)/gi, 'as it '],
  // "Goat wide: perfect. Father: too long"
  [
    /(?<=(?:^|[.!?;,]\s)[\p{L}'’ -]{2,40}): (?=(?:perfect|great|good|fine|lovely|brilliant|ok(?:ay)?|spot on|too (?:long|short))\b)/giu,
    ' is ',
  ],
  // "Wide goat, square baker, done"
  [/, (?:and )?(?:then )?(?:(?:we['’]re|i['’]m|that['’]s|all) )?done\W*$/gi, ''],
  // "…, because phones are one thing and laptops another" wants no other clip.
  [
    /,? (?:because |since )?[^.,;:!?]* (?:is|are) one thing,? (?:and|but) [^.,;:!?]* another\b/gi,
    '',
  ],
  // "The long one can go, the single ones are enough"
  [/(?<=\bgo\b[^.!?]*\b(?:ones|clips|singles|others|rest)) (?:is|are) enough\b/gi, ' stay'],
  // "Could the doorman be as it is?"
  [
    /\b(?:can|could|should|may|must) ((?:the|my|our) [^.,;:!?]+?) (?:be|stay|remain) as (it is|they are)\b/gi,
    '$1 stays as $2',
  ],
  // "The ferry upright, while the horse stays wide" says something of each.
  [
    /,? (?:while|whereas) (?=(?:the|my|our|clip|number) [^.,;:!?]*\b(?:stays?|gets?|goes|remains?|becomes?|is|are|can|could|should)\b)/gi,
    ', and ',
  ],
  // "Last sentence in, first out"
  [
    /(?<=\b(?<part>sentence|line) (?:in|out|back|off), (?:and )?(?:the )?)(first|last|second|third) (?=(?:in|out|back|off)\b)/gi,
    '$2 $1 ',
  ],
  // "1 and 6 other ones"
  [/(?<=^|[.!?;]\s)((?:\d+(?:, ?| and | ?[+&] ?))+\d+) other ones\b/gi, 'replace $1'],
  // "The goat first, the title stays"
  [
    /(?<=[.!?;,]\s*|\band )(?:(?:the |its )?titles? (?:can |should )?(?:stays?|remains?)\b|no (?:new )?title changes?\b)[^.!?;,]*/gi,
    '',
  ],
]

/** What a message says, in words that tell everybody who reads it next which clips are meant, and what is to stay */
export function inPlainWords(said: string, wish: Wish, facts: Facts): string {
  const named = withNameAgain(withSmileysAsPauses(said), wish)
  const plain = TURNS.reduce(
    (text, [turn, same]) => text.replaceAll(turn, same),
    withBothTold(withStayingTold(withUnusedTold(named))),
  )
  const numbered = withTitlesNumbered(withDaysNumbered(plain, wish), wish)
  const there = thereIn(wish)
  const isBesideJoined = there?.results?.projectIds.some((id) => isPutTogether(id, facts))
  const told = withSameJoined(isBesideJoined ? withLittleOnesTold(numbered) : numbered, wish, facts)
  if (!there) return told
  const present = presentOf(there, facts)
  return [
    withoutAsides,
    withNamesBefore,
    withShapeKept,
    withNoneGoing,
    withMissingTold,
    withVersionEnough,
    withVersionsNumbered,
  ].reduce((text, turned) => turned(text, present), told)
}
