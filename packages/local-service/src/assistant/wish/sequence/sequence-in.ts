import { withoutJoin } from '../../../requests/index.ts'
import type { Meant } from './ordered-parts.ts'
import { alsoComing, broughtBy, type Placing } from './placing.ts'
import { listKnown, placingsIn } from './placings.ts'
import { isOfRest, numbersPlaces, tellsOrder } from './tokens.ts'
import { groupsInTurn } from './turns-taken.ts'

/** But not "2. the goat" */
const SENTENCES =
  /(?<=(?:[!?…]|(?<!\b(?:\d{1,2}|no|nr|mr|mrs|ms|dr|st))\.)\s+)(?=\S)|(?<=⏎\s*)(?=[^\s⏎])/iu
/** "Bring it back at the end" and "add the hail as number 2" say two things. */
const PLACE = String.raw`(?:right |directly |just |straight )?(?:(?:at|to|as) the (?:very )?(?:top|start|beginning|front|head|end|bottom|back|finish|first|last|opener)|(?:as|at|in|to) (?:number|no|nr|place|position|spot|\d|first|second|third)|(?:between|before|after|behind|in front of) (?=\p{L}|\d))\b`
const THING = String.raw`(?:^|[,.;:!?]\s+|\b(?:and|also|then|plus) )(?:the|my|an?|one) (?:(?!(?:with|where|that|who|about|of)\b)[\p{L}\d'’-]+ ){1,4}`
const CLAUSES = new RegExp(
  [
    String.raw`(?<=[,;:]\s+|\s[–—+-]\s+)(?=\S)`,
    String.raw`(?<=\b(?:add|insert|include|more|another|back|in|too|as well) (?:[^,.;:!?]+ )?)(?=${PLACE})`,
    String.raw`(?<=${THING})(?<!\b(?:goes?|comes?|be|moves?|stays?|stands?) )(?=${PLACE})`,
    String.raw`(?<=\s)(?=(?:and|but|then|plus|because|otherwise|so that)\b)`,
  ].join('|'),
  'iu',
)
/** A sentence of more is no order. */
const MOST_CLAUSES = 16

/** "The order isn't right" */
const ORDER = /\b(?:the|that|this|my|your|wrong|right|list|in|new) (?:order|sequence)\b/i

/** "One more little thing" is none to be made. */
const TALK =
  /,? (?:first|second|third|fourth|fifth|\d\w*) or so\b|\b(?:(?:only|just) )?(?:one|another|two|three|four|\d|a few|a couple of)(?: (?:more|last|little|small|quick|final))* (?:thing|favou?r|request|question)s?\b(?: more)?[\s,:–-]*|\b(?:and )?nothing else\b(?: (?:changes|please|pls|thanks))*|\b(?:can|could|should|shall) (?:we|you) (?:do|try) (?:that|this|it)\b(?=\W*$)|,? \bif (?:you(?:['’]d| would)? (?:be so kind|don['’]?t mind|like|want|please|can)|(?:(?:that|it)(?:['’]?s| is) )?(?:ok(?:ay)?|possible|all ?right|fine))\b/gi
/** Also "as a kind of dessert", "it's my favourite" */
const REASON =
  /^\W*(?:because|cause|cos|since|so that|otherwise|as an? (?:kind|sort|bit)\b|don['’]?t you think|(?:it|that|he|she)['’]s (?:how|why|where|when|my|our|his|her|the (?!wrong|same|old)))\b/i
/** "That's how it happened, twins first, cactus later" */
const TELLING = /^\W*that['’]s (?:how|the (?:order|way))\b/i
const GOING_ON = /^\W*(?:and|but|then|plus|also|please)\b/i

/** What clauses behind an order say beside the reason for it */
function besideReason(clauses: string[]): string[] {
  const next = clauses.findIndex((each, at) => {
    const isTold = clauses.slice(0, at).some((before) => TELLING.test(before))
    return isTold ? GOING_ON.test(each) : !REASON.test(each)
  })
  return next < 0 ? [] : clauses.slice(next)
}

/** "In the first one the goat comes last" and "swap the parts in both" speak of what a clip shows. */
const INSIDE =
  /\b(?:parts|stories|halves|scenes|pieces) (?:in|of|inside|within) (?:the|both|that|this|clip|number)\b|(?:^|[,:;]\s+|\bround )(?:(?:and|but|so|no|now),? )*(?:in|inside|within) (?:the|that|this|my|clip|number)\b(?! (?:(?:right|same|following|new|old) )?(?:order|list|end|beginning|middle|film|talk|interview))/i

/**
 * Whether some clauses say something else with what stands beside them: "other way round: the wife goes", "2. the goat,
 * wide"
 */
const isOfSentence = (text: string): boolean =>
  numbersPlaces(text) || /\bway round\b(?!.*\border\b)/i.test(text)

/** The clips that there are, and what some words name of them; `beside` is what else the message says. */
export type Known = {
  all: string[]
  named: (words: string, isCalled: boolean, beside: string) => Meant | undefined
}

/** What a message says of the order of clips, and what is left of it without that */
export type Sequence = { placings: Placing[]; left: string }

/** "1. the wide ones first 2. the goat in full": of such a list, no number is a place. */
function numbersWishes(message: string): boolean {
  const [, ...items] = message.split(/(?:^|\s)\d+[.)]\s+/)
  return items.length > 1 && items.some(tellsOrder)
}

/** What clauses tell of an order: first the longest part of them that tells nothing else */
function sequenceOf(clauses: string[], before: string, message: string, known: Known): Sequence {
  const { all, named } = known
  // What only lists clips must be all that is said.
  const least = clauses.length <= MOST_CLAUSES && tellsOrder(clauses.join('')) ? 1 : clauses.length
  for (let length = clauses.length; length >= Math.max(1, least); length--)
    for (let start = 0; start + length <= clauses.length; start++) {
      const text = clauses.slice(start, start + length).join('')
      if (length < clauses.length && isOfSentence(text)) continue
      const [ahead, behind] = [clauses.slice(0, start), clauses.slice(start + length)]
      const brings = broughtBy(all.length > 0 ? before + ahead.join('') : '')
      const beside = message.replace(text, ' ')
      const placings = placingsIn(text, {
        all,
        isOfWishes: numbersWishes(message),
        isOfOrder: length === clauses.length && /\border\b/i.test(before),
        brings,
        named: (words, isCalled) => named(words, isCalled, beside),
      })
      if (!placings) continue
      const first = sequenceOf(ahead, before, message, known)
      const last = sequenceOf(besideReason(behind), before + ahead.join('') + text, message, known)
      return {
        placings: [...first.placings, ...placings, ...last.placings],
        left: [withoutJoin(first.left), last.left].filter(Boolean).join(' '),
      }
    }
  return { placings: [], left: clauses.join('') }
}

/** "Not the ring and not the bell. The goat, the hail and the pond": which ones, and in no order */
const REFUSED = /^\W*(?:(?:but|and|no+|please)\W+)*(?:not|no|without) (?:the|my|our)\b/i
const tellsWhich = (sentence: string, before: string): boolean =>
  REFUSED.test(before) && !tellsOrder(sentence)

/** "The goat can go where the hail is now" */
const IN_PLACE_OF =
  /\b(?:go|goes|stand|come|move|put|be) (?:to )?where (?<other>(?:the|my) [^.,;:!?]+?) (?:is|are|stands?|was|were)(?: (?:right )?now)?(?=\W*(?:$|[.,;:!?]|(?:and|but|please)\b))/giu

/** "2, 3, 1 please": whoever only lists clips says little. */
const LONGEST_LIST = 200

/** Whether a message may tell an order at all, whichever clips there are */
export const maySayOrder = (message: string): boolean =>
  tellsOrder(message) ||
  message.search(IN_PLACE_OF) >= 0 ||
  (message.length <= LONGEST_LIST && (message.match(/[,;>→]|\band\b|\d/gi) ?? []).length > 1)

/** "Before everything else the goat should introduce herself" */
const FIRST_AHEAD =
  /(?<=^|[.!?]\s+)(?:and |but )?(?:right )?(?:before (?:everything|everybody|all)(?: else)?|first of all),? (?<order>[^.!?]*?\b(?:should|could|must|can|may)\b[^.!?]*?)(?=\s*(?:$|[.!?]))/giu

/** "Between the goat and the hail I'd like one more" */
const PLACE_AHEAD =
  /(?<=^|[.!?]\s+)(?<place>(?:right )?(?:between|before|after|behind) [^,.:;!?]+?),? (?<order>(?:i(?:['’]d| would)? (?:like|want|need)|(?:please )?(?:add|insert|put|give me|make))\b[^.!?]*?)(?=\s*(?:$|[.!?]))/giu

/** "After the goat comes the hail" */
const CLIP_BEHIND =
  /(?<=^|[.,!?;]\s+)(?<place>(?:right )?(?:between [^,.:;!?]+? and [^,.:;!?]+?|(?:before|after|behind) [^,.:;!?]+?)),? (?<clip>(?:should |must |i want )?(?:comes?|goes?|be|put)? ?(?:the|my) [^.!?;,]+)(?=\s*(?:$|[.,!?;]))/giu

/** "The last one should be about the wedding", but not "the last one should be the first" */
const EDGE_ABOUT =
  /(?:,? (?:and|but) )?\b(?:the|my) (?:very )?(?<edge>first|last) (?:one|clip|video) (?:should|must|has to|needs to|can|could) (?:please )?be (?:about|the one (?:about|with|where)) (?<clip>[^.!?;,]+)/giu

const ITEM = String.raw`(?= (?!(?:and|or|more|new|to|is|was|should|clips?|videos?|sec\w*|min\w*)\b)\p{L})`
/** "1 the goat, 2 the hail and the bell, 3 the ring" */
const ITEMS = new RegExp(
  String.raw`(?<=^\W*|[:.!?]\s+)1${ITEM}[^\d.!?]+\b2${ITEM}[^\d.!?]+\b3${ITEM}[^.!?]*`,
  'iu',
)
const NUMBER = new RegExp(String.raw`(?<![\d:.])\d${ITEM}`, 'giu')

/** What a message says of the order in which clips stand; nothing where it says nothing of that */
export function sequenceIn(written: string, known: Known): Sequence | undefined {
  const message = written
    .replaceAll(TALK, '')
    .replaceAll(/\s*[:;]-?[)(DP]+(?=\s|$)/g, '')
    // "Pig first. Then the goat."
    .replaceAll(/\.\s+(?=then\b)/gi, ', ')
    // "So that the goat's in the middle"
    .replaceAll(/['’]s(?= (?:in|at|first|last|before|after|between)\b)/g, ' is')
    .replace(ITEMS, (items) => items.replaceAll(NUMBER, '$&.'))
    .replace(IN_PLACE_OF, 'stand before $<other>')
    .replace(FIRST_AHEAD, '$<order>, and put it at the top')
    .replace(PLACE_AHEAD, '$<order>, and put it $<place>')
    .replace(CLIP_BEHIND, '$<clip> $<place>')
    .replace(EDGE_ABOUT, '. $<clip> $<edge>')
  if (!maySayOrder(message)) return undefined
  let before = ''
  const found = message.split(SENTENCES).map((sentence) => {
    const named = (words: string, isCalled: boolean) => known.named(words, isCalled, message)
    const turns = groupsInTurn(sentence, named)
    const own: Sequence = turns
      ? { placings: [{ to: 'alternating', groups: turns.groups }], left: turns.left }
      : INSIDE.test(sentence) || tellsWhich(sentence, before)
        ? { placings: [], left: sentence }
        : sequenceOf(sentence.split(CLAUSES), before, message, known)
    const isOfOrder = own.placings.length === 0 && ORDER.test(before)
    const placings = isOfOrder ? listKnown(sentence, named) : []
    before = sentence
    return placings.length > 0 ? { placings, left: '' } : own
  })
  const placings = found.flatMap((each) => each.placings)
  const left = found
    .filter((each) => each.placings.length > 0 || !(ORDER.test(each.left) || isOfRest(each.left)))
    .map((each) => each.left.replaceAll(TALK, '').replace(/[\s,;:+–—-]+$/, ''))
    .filter(Boolean)
  // What belonged to several sentences still does.
  const isEnded = (text: string): boolean => /[.!?…⏎]$/.test(text)
  const sentences = left.map((each, at) =>
    at === left.length - 1 || isEnded(each) ? each : `${each}.`,
  )
  const coming = placings
    .flatMap((each) => ('clips' in each ? each.clips : []))
    .flatMap((clip) => {
      const words = alsoComing(clip)
      return words ? `One more about ${words}.` : []
    })
  return placings.length > 0 ? { placings, left: [...sentences, ...coming].join(' ') } : undefined
}
