import { countNamed, SHAPE, withShortWordsSpelt } from '../../../../requests/index.ts'
import { partedBySentences } from '../../joined-clips/sentences-cut.ts'
import { GOING } from '../../message/planned-clips.ts'
import { tellsPlace } from '../place-told.ts'
import { wantsOwnClip } from '../stories-ordered.ts'
import { asTogether } from './as-together.ts'
import { fateIn, NO_NEW } from './fate-told.ts'
import { withGoneForIt } from './giving-way.ts'
import type { JoinOrder } from './join-order.ts'
import { CLOSING, isJoining, LOOK } from './joining-said.ts'
import { isKind, isOfOneStory, namesListedIn, tellsNext } from './names-listed.ts'
import { onlyOrder, placeOrdered } from './only-order.ts'
import { namesSome, withNamed, withThoseNamed } from './pointed-to.ts'

const SINGLE_ONES =
  /\b(?:singles|(?:single|separate|individual) (?:(?:wide|square|tall|upright) )?(?:ones|clips|videos))\b/iu

/** What a message puts together, and what else it says */
export type OrdersCut = { joined: JoinOrder[]; others: string[]; isFirst: boolean }

const SENTENCE =
  /(?<=[.!?;])\s+(?!\d+\s*(?:s|sec|min)\b)|\s+(?=\d\) )|(?<=\b(?:two|three|four|five|\d) (?:clips|videos)(?:,? (?:please|pls))?:)\s+/iu
const LINK = /,?\s+(?:and|plus|also|but)\s+|,\s+/giu
const POLITE =
  "(?:(?:also|then|please|pls|maybe|just|now|can you|could you|i|we|i’d|i'd|would|like you to) )*"
const DOING = new RegExp(
  String.raw`^\W*${POLITE}(?:make|give|get|put|join|merge|combine|add|drop|delete|remove|throw|take|lose|cut|keep|leave|shorten|trim|turn|need|want|bring)\b`,
  'iu',
)
const AS_OWN =
  /^[^.!?,;]*\bas (?:an?|its own) (?:(?:[\p{L}\d:]+ )?(?:reel|short|story|clip|video|teaser)|(?:new|single|separate) (?:[\p{L}\d:]+ )?one)\b/iu
/** "One video of the storm and the dog, and one of the cat and the boat" */
const ANOTHER =
  /^\W*(?:and )?(?:another(?: one)?|one) (?:of|with|from|out of) |\b(?:in|into|as) (?:the |an)other(?: one)?(?=\s*(?:[.,;!?]|$))/iu
const NUMBERED = /^\W*\d\)\s*/
const BESIDE =
  /^\W*(?:(?:and|also|plus) )?(?:besides|in addition|apart from)(?: (?:that|this))?,? /iu
const HEADER =
  /^\W*(?:(?:no+|nope|nah|ok|omg|just|only)\b\W*)*(?:(?:\p{L}+|\d+) (?:clips|videos|things)(?:\W+(?:please|pls))?\W*)?$/iu

/** "3 clips: …" counts those that are told next, but not "2 clips and a trailer" */
function isHeader(piece: string, { length }: string[]): boolean {
  const count = countNamed(piece)
  const isOfNext = count === undefined || /:\s*$/u.test(piece) || count === length - 1
  return HEADER.test(piece) && isOfNext
}

/** "Join 3 and 4 into one": a clip by its number is none of so many. */
const NUMBER_LISTED = /^\W*\d+ (?:in|into|as|together|joined)\b/iu
/** "…, and then the same three as one film" */
const SAME_TOGETHER = /^\W*(?:then )?the same\b[^.!?;]*\b(?:one|together)\b/iu
/** "The funny ones in one clip, and the sad ones in another" */
const IN_ANOTHER = /\b(?:in|into|as) (?:the |an)other(?: one)?\W*$/iu
/** "First the storm, and then the dog" */
const GOING_ON = /^\W*then (?:the|my|our|\d)\b/iu
/** "The otters shorter": no clip is put together of that. */
const CHANGING = /\b(?:shorter|longer|goes|without|captions?|subtitles|title)\b/iu

/** "The ring and the goat, put together", "…, one video" */
const ONLY_CLOSING = new RegExp(
  String.raw`^\W*(?:(?:(?:all )?(?:two|three|four|five|\d) )?(?:(?:${CLOSING.source})\W*)+|one (?:clip|video))(?: (?:please|pls))?\W*$`,
  'iu',
)
/** "Take the dog story and make a teaser" wants one of that. */
const TAKING = /^\W*(?:(?:please|pls|can|could|you) )*(?:take|use|grab|pick)\b/iu
const OF_THAT = /^(?:make|do|create|cut|build)\b/iu
/** "Join 1 and 3, and 2 wide" */
const SHAPED = new RegExp(String.raw`\b${SHAPE}\W*$`, 'iu')

/** "Numbers 3 and 4: put these together" */
const NUMBERS = /\b(?:clips|numbers|videos) \d+(?:, \d+)*\W*$/iu
/** "A teaser, put together from both films", "several stories, say the goat and the loaf" */
const MADE_OF =
  /^\W*(?:(?:put|joined|cut|stitched) together (?:of|from|out of)|(?:say|for example|such as|namely) (?:the|my|our))\b/iu
/** "…, as a teaser for the second evening": what it is for */
const PURPOSE = /^\W*as (?:an?|the|our|my) (?:\p{L}+ )?(?:teaser|trailer|opener|intro|finale)\b/iu

/** Whether the words behind a link order something that those before it don't */
function isNext(before: string, next: string): boolean {
  if (NUMBER_LISTED.test(next) || (NUMBERS.test(before) && /^\W*\d/u.test(next))) return false
  if (isJoining(before) && ORDER.test(before)) return false
  if (MADE_OF.test(next) || (isJoining(before) && PURPOSE.test(next))) return false
  if (ONLY_CLOSING.test(next)) return false
  if (TAKING.test(before) && !GOING.test(before) && OF_THAT.test(next)) return false
  if (wantsOwnClip(next) || DOING.test(next) || AS_OWN.test(next)) return true
  if (SAME_TOGETHER.test(next) || (isJoining(before) && IN_ANOTHER.test(next))) return true
  if (GOING_ON.test(next)) return false
  const [clause = ''] = /^[^.!?;,]*/.exec(next) ?? []
  const isOther = CHANGING.test(clause) || GOING.test(clause) || SHAPED.test(clause)
  if (isJoining(before) && isOther && namesSome(clause)) return true
  const [order = ''] = clause.split(/ (?:and|but) /iu)
  if (fateIn(order) || (GOING.test(before) && !isJoining(before))) return true
  // "All in one: the parrot, the owl, the lion" goes on with its list.
  const closing = before.includes(':') || tellsNext(before) ? -1 : before.search(CLOSING)
  const [first] = closing < 0 ? [] : namesListedIn(before.slice(0, closing))
  const isListed = first !== undefined && !isKind(first)
  return isListed && !tellsPlace(next) && namesSome(clause)
}

function ordersIn(sentence: string): string[] {
  const pieces: string[] = []
  let start = 0
  for (const { 0: link, index } of sentence.matchAll(LINK)) {
    const before = sentence.slice(start, index)
    if (!before.trim() || !isNext(before, sentence.slice(index + link.length))) continue
    pieces.push(before)
    start = index + link.length
  }
  return [...pieces, sentence.slice(start)].map((each) => each.trim()).filter(Boolean)
}

const WITHOUT = /^\W*(?:(?:but|and|only|just)\W+)*(?:without|minus|except|leave out)\b/iu
const SINGLE = /\b(?:clips?|numbers?) \d|\b(?:single|original)s?\b/iu

/** "In this order. Nothing else." */
const ONLY_THESE =
  /^\W*(?:in (?:exactly )?(?:this|that) order|(?:and )?nothing else|that['’]?s (?:it|all))\W*$/iu

/** "With a bit of the accordion in it", "3 stories, 15 seconds each" */
const WITHIN_IT =
  /\bwith (?:a bit of |some of )?(?:the|my) [^.!?]+ in (?:it|there)\W*$|^\W*(?:\d|two|three|four|five) stories\b[^.!?]*\beach\b/iu

/** "In one reel, order: the goat, the loaf" */
const ORDER = /\border:? [^.!?;]*$/iu

/** "Not just the soloist: say the pond, the fish and the goat" */
const NOT_ONLY = /^\W*not (?:just|only)\b/iu

/** "Square, a minute at most", "the gorilla first", "without the last sentence": said of what was ordered before it */
function isOfBefore(text: string): boolean {
  if (WITHOUT.test(text) || partedBySentences(text).ofSentences) return !SINGLE.test(text)
  if (
    ONLY_THESE.test(text) ||
    NOT_ONLY.test(text) ||
    WITHIN_IT.test(text) ||
    /^\W*order:/i.test(text)
  )
    return true
  const isNaming = namesSome(text)
  // "All in one", once it is said what
  if (CLOSING.test(text)) return !isNaming
  if (wantsOwnClip(text) || GOING.test(text)) return false
  return tellsPlace(text) || (!isNaming && (LOOK.test(text) || /\bit\b/iu.test(text)))
}

/** "2) The storm" is a clip of it. */
function asOrder(piece: string): string {
  const order = piece.replace(NUMBERED, '').replace(BESIDE, '')
  const isName =
    NUMBERED.test(piece) && !isJoining(order) && !wantsOwnClip(order) && !DOING.test(order)
  return isName ? `one clip about ${order}` : order
}

const OF_EACH = new RegExp(
  String.raw`(?<=[,.] (?:and )?)(?:both|all|each) (?:in )?${SHAPE}\b`,
  'iu',
)

/** "You forgot the joined one: …" only opens what comes next. */
const FORGOTTEN = /^\W*(?:(?:no|hey|but)\W+)*(?:you|u) (?:forgot|missed)\b[^,.:;!?]*[,.:;!?]/iu

/** "Five clips are too many, one film instead": all of them go for it. */
const FEWER =
  /\btoo many\b[^?]*\b(?:one|a single) (?:\p{L}+ )?(?:film|clip|video|reel) instead\b(?! of)/iu

/** "Two videos: the ring with the roof, and the goat with the loaf" */
const PAIRS =
  /\b(?:two|2) (?:clips|videos|vids|films|reels)\b[^:.!?]*: (?<one>(?!one|an? )[^,.:;!?]+?) with (?<two>[^,.:;!?]+?)(?:, (?:and )?| and )(?<three>[^,.:;!?]+?) with (?<four>[^,.:;!?]+)/iu

/** "Two long ones, wide, 40 seconds each: the first two together, and the last two together" */
const HEADING =
  /\b(?:two|three|[23]) (?:(?!clips|videos)\p{L}+ ){0,2}(?:ones|clips|videos|vids|films|reels)(?<look>,[^:.!?]*): (?<list>[^:.!?]+)/iu

/** A list of what is to be put together, each with what its heading says of all */
const withLookOfEach = (text: string): string =>
  text.replace(HEADING, (words: string, ...found: unknown[]) => {
    const { look = '', list = '' } = found.at(-1) as Record<string, string>
    const orders = ordersIn(list)
    if (orders.length < 2 || !orders.every((each) => isJoining(each) || ANOTHER.test(each)))
      return words
    const own = look.replace(/\b(?:each|apiece|per clip)\b/i, '').trimEnd()
    return orders.map((order) => order.replace(/\W+$/u, '') + own).join('. ')
  })

/** "The storm and the dog", "the two sad ones" */
function namesSeveral(piece: string): boolean {
  const [name, other] = namesListedIn(piece)
  return other !== undefined || (name !== undefined && (countNamed(name.text) ?? 1) > 1)
}

/** The orders of a message, of which those that put clips together are read apart from all others */
export function ordersCut(line: string): OrdersCut {
  const told = withLookOfEach(
    asTogether(onlyOrder(line.replace(FORGOTTEN, '').replace(NO_NEW, ''))),
  ).replace(PAIRS, '$<one> and $<two> in one video, and $<three> and $<four> in another one')
  const pieces = withShortWordsSpelt(told)
    .split(SENTENCE)
    .flatMap(ordersIn)
    .map(asOrder)
    .filter((each, _, all) => !isHeader(each, all))
  const cut: OrdersCut = { joined: [], others: [], isFirst: false }
  let isBehind = false
  for (const piece of pieces) {
    const last = cut.joined.at(-1)
    const fate = last && fateIn(piece)
    if (fate) {
      last.isOldGoing ||= fate === 'gone'
      last.areSinglesGoing ||= fate === 'gone' && SINGLE_ONES.test(piece)
      last.isOnlyLeft ||= fate === 'others gone'
    } else if (last && isBehind && isOfBefore(piece))
      last.text = `${last.text.replace(/\W+$/u, '')}, ${piece}`
    else {
      const isOwn = pieces.length > 1 && AS_OWN.test(piece) && isOfOneStory(piece)
      isBehind =
        (isJoining(piece) && !isOwn) || (isBehind && ANOTHER.test(piece) && namesSeveral(piece))
      const named = isBehind ? withNamed(piece, cut.others.at(-1)) : undefined
      if (named) cut.others.pop()
      const told = named ?? (isBehind ? withThoseNamed(piece, cut.others) : undefined) ?? piece
      const isInstead = FEWER.test(line)
      const fate = {
        isOldGoing: isInstead,
        isOnlyLeft: isInstead,
        ...(NO_NEW.test(line) && { isInPlace: true }),
      }
      if (isBehind) cut.joined.push({ ...placeOrdered(told), ...fate })
      else cut.others.push(last ? withGoneForIt(piece) : piece)
      cut.isFirst ||= isBehind && cut.others.length === 0
    }
  }
  // "…, both wide" is said of each.
  const [ofEach] = OF_EACH.exec(cut.joined.at(-1)?.text ?? '') ?? []
  for (const order of ofEach ? cut.joined.slice(0, -1) : []) order.text += `, ${ofEach}`
  return cut
}
