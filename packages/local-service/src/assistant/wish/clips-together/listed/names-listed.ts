import { countNamed } from '../../../../requests/index.ts'
import { isOfMost, isOfSeveral } from '../../named-clips/clips-about.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'
import { COMPILED } from '../compilations.ts'
import type { StoryName } from '../stories-ordered.ts'
import { AROUND_NAMES } from './joining-said.ts'

const OUT = String.raw`(?:except(?: for)?|without|minus|but not|not|other than|apart from)`
const BETWEEN = new RegExp(
  String.raw`[|,;:()+&./!?]+|\s[–-]\s|\b(?:and|then|plus|followed by)\b|\s(?=${OUT}\b)`,
  'giu',
)
/** "For the foyer", "because of the pen": why, and not what */
const REASON = /(?:^|\s)(?:for|because|so|since|as|cause)\b.*$/iu
const PLACED_BEFORE = new RegExp(
  String.raw`^(?:(?:first(?! (?:two|three|four|five|\d))(?: of all)?|finally|(?:start|begin|open|end|finish|clos)\w*(?: it)?(?: off)? (?:with|on)|with|of|from|put|stick|add|now|also|just|only|but|great|ok|no+|nope|nah|yes+|yeah|wow|please|pls|could|can|would|you|a bit of|${OUT})(?:\s+|$))+`,
  'iu',
)
const PLACED_BEHIND =
  /(?:\s+(?:(?:goes|comes|should (?:be|come|go)|to be|is|right|please|pls|too|also|instead|then|thanks|first|last|(?:at|to|in) the (?:very )?(?:start|end|beginning|front|back|top|bottom))\b))+\s*$/iu
/** "1 to 4", "the last", "all of them" */
const COUNTING =
  /\d|\b(?:ones|clips|videos|all|everything|every|them|these|those|both|rest|others|singles|(?:the|that|my) [\p{L}\d:]+ (?:one|clip|video)|(?:first|last) (?:two|three|four|five|\d)|(?:the|my) (?:\w+ )?(?:first|second|third|fourth|fifth|last|two|three|four|five|six))\b/iu

const blank = (words: string): string => '|'.repeat(words.length)

const isName = (text: string): boolean => tellingIn(text).length > 0 || COUNTING.test(text)

function nameIn({ text, start }: StoryName): StoryName | [] {
  const said = text.replace(REASON, '')
  const [before = ''] = /^\s*/.exec(said) ?? []
  const [placed = ''] = PLACED_BEFORE.exec(said.trim()) ?? []
  const whole = said.trim().slice(placed.length)
  const name = whole.replace(PLACED_BEHIND, '')
  // "The last" is one that only tells its place.
  const own = isName(name) ? name : whole
  return isName(own) ? { text: own, start: start + before.length + placed.length } : []
}

const LEFT_OUT = new RegExp(String.raw`\b${OUT}\s*$`, 'iu')

/** Whether an order names something that is to stay out, "all of them except the storm" */
export const isLeftOut = (order: string, { start }: StoryName): boolean =>
  LEFT_OUT.test(order.slice(0, start))

/** "Several mishaps, say the pond, the fish and the goat", "the animal teaser: goat, boars, bees": what comes next tells which */
const SUCH_AS = new RegExp(
  String.raw`^.*?\b(?:for example|e\.g|such as|namely|say)\b[:.]?(?= (?:the|my|our)\b)|^[^,:.!?]*\b${COMPILED}(?: (?:please|pls))?:`,
  'iu',
)

/** Whether an order only tells the kind of what it lists next */
export const tellsNext = (order: string): boolean => SUCH_AS.test(order)

/** The names that an order lists of clips or stories which are to be put together, each where it stands */
export function namesListedIn(order: string): StoryName[] {
  const said = order.replace(SUCH_AS, blank).replaceAll(AROUND_NAMES, blank)
  const links = [...said.matchAll(BETWEEN)]
  const starts = [0, ...links.map(({ 0: link, index }) => index + link.length)]
  return starts.flatMap((start, at) => nameIn({ text: said.slice(start, links[at]?.index), start }))
}

/** "The best gardening tips": where others are listed next, these tell which. */
export const isKind = ({ text }: StoryName): boolean =>
  isOfSeveral(text) && (isOfMost(text) || /\b(?:best|top)\b/iu.test(text))

/** How many of the strongest stories an order wants that names none, "one clip of the 3 best stories" */
export function strongestCounted(order: string): number | undefined {
  const [name, other] = namesListedIn(order)
  const isOnly = name && !other && isKind(name) && tellingIn(name.text).length === 0
  const count = isOnly ? countNamed(name.text) : undefined
  return count && count > 1 ? count : undefined
}

/** Whether a piece names a single story, whatever it is to be: "the hedgehogs as a single clip" */
export function isOfOneStory(piece: string): boolean {
  const [name, other] = namesListedIn(piece)
  return name !== undefined && !other && !COUNTING.test(name.text) && !isKind(name)
}
