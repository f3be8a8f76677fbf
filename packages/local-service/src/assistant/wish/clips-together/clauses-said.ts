import { GOING } from '../message/planned-clips.ts'
import { tellsPlace } from './place-told.ts'

/** Some words of a text, and where they stand in it */
export type Words = { text: string; start: number }

/** What is left of a text around some of its words, each of which leaves its room */
export const around = (text: string, words: Words[], room = ' '): string =>
  words.reduce((left, { start, text: { length } }) => {
    return left.slice(0, start) + room.repeat(length) + left.slice(start + length)
  }, text)

/** What a clause does with the clips that it names: `not` sets one against what else is named, and with one that is `amiss`, it is to be the other way round. */
export type Role = 'only' | 'out' | 'not' | 'amiss' | 'in' | 'placed' | 'open'

export type Clause = Words & {
  role: Role
  /** "Out of that video", "in there" */
  isOfWhole: boolean
}

const VERB =
  '(?:put|take|add|kick|throw|leave|keep|make|drop|remove|lose|bring|include|start|begin|end|finish|get|have|i|it)'
/** "Not the melon", but not "should not be in there" */
const AGAINST = String.raw`(?:instead of|rather than|in place of|not(?! (?:be|been|in|to|so|that|really|a|an|good|part|belong\w*|fit\w*|supposed|meant|needed)\b))`
const BETWEEN = new RegExp(
  String.raw`[.!?;,:…]+|\s[–-]+\s|\bbut\b|\band (?=(?:then |please |also |just )?${VERB}\b)|(?<=\S\s)(?=${AGAINST}\b)|(?<=\b(?:swap|replace|switch|exchange|change)\b.*) (?=(?:with|for|by|to)\b)`,
  'giu',
)

const KIND = '(?:new|joined|joint|combined|merged|long|longer|big|whole|put together)'
const CLIP = '(?:vid|video|clip|film|one|thing|edit|reel)'
/** "Out of it", "in there", "the new one" */
const WHOLE = new RegExp(
  String.raw`\b(?:of|from|in|into|to|on) (?:it|there)\b|\b(?:(?:of|from|in|into|to|on) )?(?:(?:the|that|this|my) (?:${KIND} )+${CLIP}|(?:that|this|the) (?:vid|video|film|edit|reel))\b`,
  'giu',
)

const REFUSING =
  /^\W*(?:no+|nope|nah|wrong)\b(?=\W*$|\W+(?:the|my|i|we|it|that|only|just|not|all|wait|sorry|actually|\d)\b)/i
/** What only opens a refusal, but not "no parrot" */
const SIGHING =
  /^\W*(?:(?:nah|nope|noo+|ugh|hm+|oh|ah|ok(?:ay)?|so|well|wait|sorry|actually)\b\W*)+/i
const INSTEAD = new RegExp(
  String.raw`^\W*${AGAINST}\b|\b(?:swap|replace|switch|exchange|change)\b`,
  'i',
)
/** "The goat too, please", but not "too sad" */
const ADDING =
  /\b(?:add|insert|attach|append|join|instead(?! of)|also|too(?! (?!please|pls|at|in|right|and|but)\p{L})|as well|include|plus|one more|another|miss\w*|forg[eo]t\w*|where(?:['’]?s| is| are))\b|\bn['’]?t (?:drop|take|leave|remove|lose|skip)\b/iu
const OUT =
  /\b(?:out|away|off|without|no|minus|except|remove|drop|lose|skip|ditch|cut(?= (?:the|it|that|this|those|them|out|off|away|my|his|her)\b)|kick|throw|chuck|rid|(?:can|could|must|has to|have to) go(?! (?:first|last|at|to|in|on|before|after)))\b/i
const AMISS = /\b(?:still|why|not)\b|\b(?:do|does|did|is|are|was|should|must|need)n['’]?t\b/i
const ONLY = /\b(?:only|just|nothing else|meant|said|that['’]?s (?:it|all))\b/i
const WANTING = /\b(?:in|into|want|need|with|for|by)\b/i

/** "The goat is not in it any more" */
const MISSED = /\b(?:is|are)(?:n['’]?t| not| no longer) (?:in(?: (?:it|there))?|there)\b/i
/** "…, then the goat" */
const NEXT = /^\W*(?:and )?(?:then|finally|lastly|after that) (?:the|my|our)\b/i

function roleOf(text: string, isOfWhole: boolean): Role {
  if (INSTEAD.test(text)) return 'not'
  if (MISSED.test(text)) return 'in'
  if (ADDING.test(text)) return 'in'
  if (OUT.test(text) || GOING.test(text)) return 'out'
  if (tellsPlace(text) || NEXT.test(text)) return 'placed'
  if (AMISS.test(text)) return 'amiss'
  if (ONLY.test(text)) return 'only'
  return WANTING.test(text) || isOfWhole ? 'in' : 'open'
}

const blank = (words: string): string => ' '.repeat(words.length)

/** What a text says of a clip that is put together, piece by piece; whoever refuses that wants only what comes next. Of a set, such a clip is one. */
export function clausesSaid(text: string): Clause[] {
  const links = [...text.matchAll(BETWEEN)]
  const starts = [0, ...links.map(({ 0: link, index }) => index + link.length)]
  let isRefused = false
  return starts.map((start, at) => {
    const said = text.slice(start, links[at]?.index)
    const left = said.replace(REFUSING, blank)
    isRefused ||= left !== said
    const told = left.replace(SIGHING, blank)
    const own = told.replace(WHOLE, blank)
    const isOfWhole = own !== told
    const role = roleOf(own, isOfWhole)
    return { text: own, start, isOfWhole, role: role === 'open' && isRefused ? 'only' : role }
  })
}
