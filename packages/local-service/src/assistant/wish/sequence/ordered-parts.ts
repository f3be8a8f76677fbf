import { numbersIn, ORDINALS, SHAPE } from '../../../requests/index.ts'
import type { Cue } from './cues.ts'
import { comingAlso } from './placing.ts'
import { type Token, tokensIn } from './tokens.ts'

/** Clips by whatever they are known by; `isPiece` where only a part of one is named that was put together */
export type Meant = { clips: string[]; isPiece: boolean }

/** The clips that some words name, or count; nothing where they name none. What only is said in one doesn't call it. */
export type Named = (words: string, isCalled: boolean) => Meant | undefined

/** A piece of what tells an order: a word for that, clips, or the number of a place */
export type Part =
  | { is: Cue; isBare: boolean; steps: number }
  | ({ is: 'clips'; isCounted: boolean } & Meant)
  | { is: 'place'; place: number; isNumbering: boolean }
  | { is: 'it'; isMany: boolean }

/** What says nothing of which clips are meant, at either end of their names */
const FILLING =
  /^(?:please|pls|plz|thanks?|thx|ok|okay|oh|hey|hi|yes|yeah|no|nope|wait|hm+|um+|ah|right|well|so|now|also|just|only|actually|sorry|instead|maybe|perhaps|kindly|quickly|too|still|though|tho|btw|simply|then|can|could|would|will|should|must|shall|may|might|has|have|had|needs?|needed|ought|wants?|wanted|supposed|meant|like|love|let|lets|let's|i|i'd|we|we'd|you|u|me|us|put|move|bring|place|set|get|make|show|shown|shows|see|stands?|stay|is|are|was|were|be|been|being|it's|that's|goes|go|comes?|belongs?|to|up|down|as|at|in|with|each|other|list|there|rather|better|prefer|here|round|around|wrong|isn't|and|but|if|possible|possibly)$/i
const ARTICLE = /^(?:the|my|our|both|all|that|this|those|these)$/i
const POINTING =
  /^(?:(?:that|this) (?:one|clip|video|film)|th[eo]se (?:two|2)(?: ones| clips)?|everything|it|that|this|one|she|he|they|them|these|those|her|him)$/i
const MANY = /\b(?:them|these|those|they|both)\b/i
const DAY = /\s*\b(?:on|for) (?:mon|tues|wednes|thurs|fri|satur|sun)day\b/gi
const POLITE =
  /\b(?:(?:would|could|will|is) it (?:be )?(?:possible|ok(?:ay)?|nice|great|better)|it would be (?:nice|great|better|good))\b(?: (?:for|if|to|that))?|\b(?:would|might|could) be (?:nicer?|better|best|good|great|cool|perfect|lovely)(?=\W*$|,? i think\b| (?:as|at|in|to)\b)|\bi (?:think|guess|suppose)\b|\b(?:make sure|see to it)(?: that)?\b|\bends? up\b/gi
/** "What I meant with that is that I'd like the goat first" */
const MEANING =
  /^\W*(?:(?:and|but|so|no|oh) )*what (?:i|we)(?:['’]d| would)? (?:meant?|want(?:ed)?|like|love|need(?:ed)?)\b[^.,;:!?]*? (?:is|was)(?: that)?(?= )/gi
const WANTING =
  "(?:thinks?|says?|said|wants?|prefers?|insists?|believes?|asks?|(?:would|['’]d) (?:rather|prefer|like|love|want))"
/** "My boss wants the goat first", "she'd rather have the goat first" */
const ASKING = new RegExp(
  String.raw`^\W*(?:(?:and|but|so|now|also|because) )*(?:(?:my|our|the|his|her) [\p{L}-]+(?: \p{L}+)?|she|he|they|everybody|(?-i:\p{Lu}\p{L}+)) ?${WANTING}(?: that| to)?(?= )`,
  'giu',
)
const WEEKDAY = /^(?:mon|tues|wednes|thurs|fri|satur|sun)day:?\s+/i
const STOPS = /(?:(?<!\b\d{1,2})\.+|[!?…]+)(?=\s|$)/g
/** Whoever says that of a clip wants something else of it, or says only how it is. */
export const DOING =
  /\b(?:(?:make|post|publish|upload|(?<!\b(?:the|a|my) [a-z]+ )cut|stop|start|begin|end|finish|run|play|drop|remove|delete|take|kick|throw|lose|shorten|trim|add|replace|call|rename|give|turn|keep|leave|use|want|need|feel|sound|seem|drag)s?|made|felt|without|out|off|away|again|back|instead|not|(?<!\b(?:the|my) )(?:shorter|longer)$|\d+ ?(?:s|secs?|seconds?|mins?|minutes?)$|what|which|why|how|in full|uncut|(?:whole|full|complete) (?:story|length))\b|(?<!\b(?:who|that|where|which|when|how|because)\b.*)(?:\b(?:is|are|was|were|has|have|had|do|does|did|can|could|would|will)\b|n't\b)/i
/** "The others can go", but not "can go to the end" */
const GOING = /\bgo(?:es)?$/i
/** "Bring the goat in", but not "in the middle" */
const COMING =
  /\b(?:bring|put|take|let|get|have)\b.* (?:in|back)(?: (?:too|again|as well|please))*$/i
const isEdge = (token?: Token): boolean =>
  token !== undefined &&
  /^(?:first|last|middle|beforeLast|before|after|between|up|down|number)$/.test(token.is)

/** "Make the goat square", but not "make the square one the first" */
const SHAPING = new RegExp(String.raw`\b(?:make|want|need|get|have)\b.*\b${SHAPE}$`, 'i')

const ONLY_SHAPE = new RegExp(`^${SHAPE}$`, 'i')

/** "One more, about the cake": it tells of what comes. */
const TELLING = /^(?:about|where|when|how|from)\b/i
/** "A funny one", "four upright clips", "2 more": what comes is none that there is. */
const INDEFINITE =
  /^(?:an?|some|any|every|each|one|two|three|four|five|six|seven|eight|nine|ten|\d+)\s\p{L}|\b(?:more|another|further|extra|additional|else|(?<!\b(?:who|that|where|which|when)\b.*)(?:something|anything|someone)|(?<!\b(?:the|that|my) )new (?=ones?|clips?|stor))\b/iu

function withoutFilling(text: string): string {
  const words = text.replaceAll('’', "'").split(/\s+/).filter(Boolean)
  const isFilling = (word: string): boolean => FILLING.test(word) || ARTICLE.test(word)
  const first = words.findIndex((word) => !isFilling(word))
  if (first < 0) return ''
  const last = words.findLastIndex((word) => !isFilling(word))
  const start = ARTICLE.test(words[first - 1] ?? '') ? first - 1 : first
  return words.slice(start, last + 1).join(' ')
}

function numberIn(text: string): number {
  const ordinal = ORDINALS.findIndex((each) => new RegExp(`\\b${each}\\b`, 'i').test(text))
  return ordinal < 0
    ? (numbersIn(text.replace(/(\d)(?:st|nd|rd|th)\b/, '$1'))[0] ?? 0)
    : ordinal + 1
}

const ORDERING = /^(?:please )?(?:put|move|bring|place|set|get|make|have|let)\b/i

/** "Swap the goat with the hail", but not "for the hail" */
const SWAPPED_WITH = /\s+with\s+/i

type Context = {
  named: Named
  /** Its numbers count what it wants, and no places. */
  isOfWishes: boolean
  isSwap: boolean
  isWithin: boolean
  /** "The goat 1, the hail 2" */
  isPaired: boolean
}

function clipsIn(words: string, { named, isSwap, isWithin }: Context): Part[] | undefined {
  const isQuoted = /^["'‘]/.test(words)
  if (!isQuoted && (DOING.test(words) || INDEFINITE.test(words))) return undefined
  // "Swap the goat for something funny"
  if (isSwap && /\bfor\b/i.test(words)) return undefined
  // "Tuesday the goat"
  const meant = (text: string): Meant | undefined =>
    named(text, isWithin) ??
    (WEEKDAY.test(text) ? named(text.replace(WEEKDAY, ''), isWithin) : undefined)
  const pair = isSwap ? words.split(SWAPPED_WITH).map(meant) : []
  const isPair = pair.length === 2 && pair.every((own) => own?.clips.length === 1)
  const all = isPair ? pair : [meant(words)]
  return all.every((own) => own !== undefined)
    ? all.map((own) => ({ is: 'clips', isCounted: false, ...own! }))
    : undefined
}

/** All of a text as parts of an order; nothing where it says anything else */
export function partsOfOrder(text: string, named: Named, isOfWishes = false): Part[] | undefined {
  const asides = [DAY, MEANING, ASKING, POLITE, STOPS, /\s+/g]
  const tokens = tokensIn(asides.reduce((left, each) => left.replaceAll(each, ' '), text).trim())
  const has = (pattern: RegExp): boolean => tokens.some(({ is }) => pattern.test(is))
  const isPair = ({ is }: Token, at: number): boolean =>
    is === 'number' && tokens[at - 1]?.is === 'words' && (tokens[at + 1]?.is ?? 'comma') === 'comma'
  const isPaired = tokens.filter(isPair).length > 1
  const context = {
    named,
    isOfWishes,
    isPaired,
    isSwap: has(/swap|round/),
    isWithin: has(/opening|closing/),
  }
  const parts: Part[] = []
  for (let at = 0; at < tokens.length; at++) {
    const token = tokens[at]!
    const next = partOf(token, tokens[at + 1], parts.at(-1), context)
    if (next) {
      parts.push(...next)
      continue
    }
    // "The knife and the skin" may be one clip.
    const [joint, other] = tokens.slice(at + 1, at + 3)
    const isPair = joint?.is === 'and' && other?.is === 'words' && !SHAPING.test(token.text)
    const whole = isPair && `${token.text} and ${other.text}`
    const together = whole ? clipsIn(withoutFilling(whole), context) : undefined
    const coming = together ? undefined : comingAmong(tokens, at, context)
    if (!together && !coming) return undefined
    parts.push(...(together ?? coming!))
    if (together) at += 2
  }
  return parts
}

const isJoint = (token?: Token): boolean => /^(?:comma|next|and)$/.test(token?.is ?? '')

/** "The goat, the trumpet, the hail", of which the trumpet is still to come */
function comingAmong(tokens: Token[], at: number, context: Context): Part[] | undefined {
  const isKnown = (each: Token): boolean =>
    each.is === 'words' && clipsIn(withoutFilling(each.text), context) !== undefined
  const words = withoutFilling(tokens[at]!.text)
  const isThing =
    tokens[at]!.is === 'words' &&
    /^(?:[\p{L}\d'’-]+ ?){1,4}$/u.test(words) &&
    !words.endsWith('ever') &&
    !DOING.test(words) &&
    !INDEFINITE.test(words)
  const isAmong =
    isJoint(tokens[at - 1]) &&
    isJoint(tokens[at + 1]) &&
    tokens.slice(0, at).some(isKnown) &&
    tokens.slice(at + 1).some(isKnown)
  return isThing && isAmong
    ? [{ is: 'clips', isCounted: false, isPiece: false, clips: [comingAlso(words)] }]
    : undefined
}

function partOf(
  token: Token,
  next: Token | undefined,
  before: Part | undefined,
  context: Context,
): Part[] | undefined {
  if (token.is === 'words') {
    if (TELLING.test(token.text)) return undefined
    const isGoing = GOING.test(token.text) && !isEdge(next)
    const isOther = [SHAPING, COMING].some((each) => each.test(token.text))
    if (isGoing || isOther) return undefined
    const words = withoutFilling(token.text)
    // "The goat first, also in square"
    if (ONLY_SHAPE.test(words) && !isEdge(next)) return undefined
    if (words && !POINTING.test(words)) return clipsIn(words, context)
    const isPointing = token.text.split(/\s+/).some((word) => POINTING.test(word))
    return isPointing ? [{ is: 'it', isMany: MANY.test(token.text) }] : []
  }
  if (token.is !== 'number')
    return [{ is: token.is, isBare: !/\s/.test(token.text), steps: numberIn(token.text) || 1 }]
  // "1. put the goat last" numbers what is to be done.
  const isOfOrders = next?.is === 'swap' || (next?.is === 'words' && ORDERING.test(next.text))
  if (token.isNumbering && (isOfOrders || context.isOfWishes)) return []
  const isNumbering = token.isNumbering && next?.is === 'words'
  const place = numberIn(token.text)
  // "The goat second", but not "one new clip, not 2"
  const isNamed = before?.is === 'it' || (before?.is === 'clips' && !before.isCounted)
  const isBehind = isNamed && (context.isPaired || /\p{L}/u.test(token.text))
  // But not "swap the 2nd place with the 3rd"
  const isOfPlace = token.isOfPlace || (token.isSlot && !context.isSwap)
  if (isOfPlace || isNumbering || isBehind) return [{ is: 'place', place, isNumbering }]
  const meant = context.named(`clip ${place}`, true)
  return meant && [{ is: 'clips', isCounted: true, ...meant }]
}
