import { messageLineOf, readingOf } from '../../../requests/index.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { placesCalled } from '../named-clips/clips-about.ts'
import { formOf, type Wish } from '../wish.ts'
import { ofUnknown } from './arranged.ts'

const BEHIND = String.raw`(?:,? (?:now|here|please|pls|for (?:me|us)|in (?:these|there|them|it)))*\W*$`
/** "Too much Ilka", "there are too many clips about Ilka", "less Ilka please" */
const TOO_MUCH = new RegExp(
  String.raw`^(?:[^.,;!?]{0,30}\btoo (?:much|many)|(?:a bit |maybe )?(?:less|fewer)) (?:of )?(?<name>[^.,;!?]+?)${BEHIND}`,
  'iu',
)
/** "Some of the Ilka ones can go", "take out one of the Ilka clips", but not "the weakest one of the Ilka clips" */
const SOME_OF =
  /\b(?:some|a few|a couple|one or two|two or three|(?<!\b(?:the|that|this) (?:\p{L}+ )?)one) of (?<name>(?:the|my|our) [^.,;!?]+)/iu

/** What is ordered once it is known which clips are to go */
export const TAKING_OUT = 'Take them out'

/** Some clips of several that tell of the same are to go, and nobody can tell which: it is asked, and all stay. */
export function wishOfSomeGoing(there: Wish, text: string, facts: Facts): Wish | undefined {
  if (!there.isDone || !there.results || formOf(there) !== 'clips') return undefined
  const line = messageLineOf(text)
  const clips = presentOf(there, facts)
  const { subjects, acts } = readingOf(line, clips.present)
  const isOut = subjects.length === 1 && subjects[0] === 'delete' && !acts.includes('others')
  const found = TOO_MUCH.exec(line) ?? (isOut ? SOME_OF.exec(line) : undefined)
  const name = found?.groups!.name
  if (!name || placesCalled(name, clips).length < 2) return undefined
  const latest = changedWish(there, TAKING_OUT, facts).latest!
  return ofUnknown(there, { ...latest, isOfSomeGoing: true })
}
