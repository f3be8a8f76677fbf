import { withNameAgain } from '../clip-titles/name-again.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { withSameJoined } from '../clips-together/listed/same-joined.ts'
import { withUnusedTold } from '../clips-together/unused-stories.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { withBothTold } from '../finished-clips/versions-kept.ts'
import { withDaysNumbered } from '../named-clips/clips-of-days.ts'
import { withVersionsNumbered } from '../named-clips/versions-numbered.ts'
import { withTitlesNumbered } from '../open-plan/titles-numbered.ts'
import type { Wish } from '../wish.ts'
import { withStayingTold } from './not-going.ts'
import { withSmileysAsPauses } from './smileys.ts'

const PART = String.raw`(?:bit|part|line|remark|joke|sentence)s? (?:about|with|where|on)\b`
/** "Her bit about the critic" */
const OWN_PART = new RegExp(String.raw`\b(?:his|her|its|their) (?=${PART})`, 'gi')
/** "Odile doesn't need the bit about the critic", but not "we don't need it" */
const NEEDLESS_PART = new RegExp(
  String.raw`(?<!\b(?:i|we|you|they|people)) (?:does(?:n['’]?t| not) need|can do without) (?=the ${PART})`,
  'gi',
)

/** What a message says, in words that tell everybody who reads it next which clips are meant, and what is to stay */
export function inPlainWords(said: string, wish: Wish, facts: Facts): string {
  const plain = withBothTold(
    withStayingTold(withUnusedTold(withNameAgain(withSmileysAsPauses(said), wish))),
  )
  const parted = plain.replaceAll(OWN_PART, 'the ').replaceAll(NEEDLESS_PART, ' without ')
  const numbered = withTitlesNumbered(withDaysNumbered(parted, wish), wish)
  const there = thereIn(wish)
  const told = withSameJoined(numbered, wish, facts)
  return there ? withVersionsNumbered(told, presentOf(there, facts)) : told
}
