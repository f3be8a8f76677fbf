import { LONGEST_TITLE } from '@kavrix/service-records'

import { wordsWithTagsIn } from '../../english/grammar.ts'
import { CLIPS, NUMBERED } from './clips-called.ts'
import { shapeIn } from './looks.ts'
import { SHAPE } from './shape-words.ts'

/** A name that somebody gives to clips, and the words that tell which: "it" may be any. */
export type GivenName = {
  clip: string
  name: string
  /** Only that one of them gets it: "call them “Salt” and “Pepper”" */
  nth?: number
  /** It is said of the title that the clip has. */
  isTitled?: true
  /** What is said of a name that somebody wants and doesn't tell: "something with the bees" */
  like?: string
  /** What is said before "it" in its sentence: that may be what comes */
  near?: string
  /** It is said of what the text orders. */
  isNew?: true
}

/** Where a text gives names, and to which clips */
export type Naming = { start: number; end: number; given: GivenName[] }

/** What people call the name of a clip, which its picture shows, too */
export const TITLES = '(?:titles?|headlines?)'

/** What goes on behind a name is said of something else. */
const GOING_ON = String.raw`(?:,|,? (?:and|but|then|plus))\s+(?:(?:please|also|then|just|maybe) )*(?:${NUMBERED}|\d+ (?:to |as |= ?)?(?-i:\p{Lu})|(?:make|cut|drop|delete|remove|add|put|keep|give|have|move|start|begin|end|finish|stop|shorten|let|take|bring|swap|change|leave|lose|call|rename|can|could|i|we|it|that['’]s|one|another|two|three|the|with|without|${SHAPE})\b)`
const END = String.raw`,?\s*(?:\b(?:pls|please|thanks|thx|thank you|instead|ok)\b\W*)*(?:$|[.!?;](?:\s|$)|⏎)`
/** "…, not the roof one" */
export const NOT_THOSE = String.raw`(?:,|,? (?:and|but)|\s[–-])? not (?:for )?(?:${CLIPS})`
export const BEHIND = `(?=${END}|${GOING_ON}|${NOT_THOSE})`
const PLAIN = String.raw`(?:(?!["“„«]|(?<!\w)['‘]).){0,${LONGEST_TITLE}}?`

/** A name as people write it: between quotes, with a capital, or in any words */
export const QUOTED = String.raw`(?:["“„«](?<quoted>[^"”“»]+)["”“»]|(?<!\w)['‘](?<single>.+?)['’](?!\w))`
export const LARGE = String.raw`(?<large>(?-i:\p{Lu})${PLAIN})${BEHIND}`
export const ANY = String.raw`(?<any>[\p{L}\d]${PLAIN})${BEHIND}`

/** "Call it a day" and "rename the first clip" give no name. */
const NO_NAME = /^(?:a day|quits|off|out|up|done|even|good|ones?|clips?|videos?)\W*$/i
/** "Something else", "after him" */
const UNNAMED =
  /^(?:something|anything|whatever|what (?:you|i|he|she|they|it|we|is|was|fits)|after|differently)\b/i

/** "The sea" and "pepper", but not "the roof can go", "in wide" and "a bit shorter" */
export function isOnlyName(words: string): boolean {
  const said = wordsWithTagsIn(words)
  return (
    shapeIn(words) === undefined &&
    said.at(-1)?.is('Noun') === true &&
    !said[0]!.is('Preposition') &&
    !said.some(({ is }) => is('Verb'))
  )
}

const AND_THE = new RegExp(String.raw`,? and (?!${CLIPS})(?<more>the .{1,40}?)${BEHIND}`, 'iuy')

/** "Is this yours, sir?" is called so, but "can you call it Salt?" asks. */
const QUESTION =
  /^(?:is|are|am|was|were|do|does|did|has|have|had|can|could|will|would|should|may|who|whose|what|which|when|where|why|how(?! to\b))\b/i
const ASKING =
  /\b(?:can|could|would|will|may|shall|should|is|do|does) (?:you|u|we|i|it|the|that|this|my)\b|\b(?:call|(?:re)?name|title|how about|what about) /i

function withQuestionMark(name: string, found: RegExpExecArray, end: number): Omit<Found, 'like'> {
  const [sentence] = /[^.!?;⏎]*$/.exec(found.input.slice(0, end - name.length))!
  const isOfName = QUESTION.test(name) || !ASKING.test(sentence)
  return found.input[end] === '?' && isOfName ? { name: `${name}?`, end: end + 1 } : { name, end }
}

type Found = Pick<GivenName, 'name' | 'like'> & { end: number }

/** The name that was found in a text, if it is one, and where it ends; an empty one where another is wanted */
export function nameIn(found: RegExpExecArray): Found | undefined {
  const { quoted, single, large, any } = found.groups!
  const end = found.index + found[0].length
  const plain = large ?? any
  if (plain === undefined) return { name: (quoted ?? single)!.trim(), end }
  // "Can you title these for me?"
  if (NO_NAME.test(plain) || (any && /^(?:for|with|by) /i.test(any))) return undefined
  if (UNNAMED.test(plain)) return { name: '', like: plain, end }
  // "The man and the sea"
  AND_THE.lastIndex = end
  const more = AND_THE.exec(found.input)
  return more && isOnlyName(more.groups!.more!)
    ? { name: plain + more[0], end: AND_THE.lastIndex }
    : withQuestionMark(plain.trim(), found, end)
}
