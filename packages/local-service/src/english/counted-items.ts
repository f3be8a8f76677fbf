import { NUMBER_WORDS } from './words.ts'

/** Something of a list, with how many are wanted of it: "rye: 2", "rye x2", "rye (2 clips)", "rye 2" */
export type CountedItem = {
  start: number
  end: number
  name: string
  /** The number, and what stands behind it: "2 clips about the crust" */
  wanted: string
  /** "Rye 2", "2 rye": no more than a number stands beside it. */
  isBare: boolean
  /** The number stands in front of it. */
  isCountFirst: boolean
}

export const CLIP = String.raw`(?:clips?|shorts?|reels?|tiktoks?|videos?|moments?|highlights?)`
const NUMBER = String.raw`(?:[1-9]|[12]\d|30|${NUMBER_WORDS.slice(1).join('|')})`
/** "2 min" are no two clips. */
const UNIT = '(?:s|secs?|seconds?|m|mins?|minutes?|h|hrs?|hours?|credits?)'
const WANTED = String.raw`(?<wanted>${NUMBER}(?: (?!${UNIT}\b).*?)?)`
const SIGN = String.raw`(?:(?<!\d) ?[:=|\t] ?|[:=|\t] | [–—-] | ?\((?=.*\)$))`
const BEHIND = new RegExp(
  String.raw`^(?<name>\P{N}*?\p{L}.*?)(?:${SIGN}(?:[x×] ?)?${WANTED}(?: ?[x×])?\)?| [x×] ?(?<wanted>${NUMBER})| (?<wanted>${NUMBER}) ?[x×]| (?<number>\d{1,2}(?: ${CLIP})?))$`,
  'iu',
)
const BEFORE = new RegExp(
  String.raw`^(?<number>${NUMBER})(?: ${CLIP})? (?!(?:about|of|from|for|on|in|with|more|others?|each)\b)(?<name>\p{L}.*?)(?: ${CLIP})?$`,
  'iu',
)

/** Whatever is longer is no name with a number. */
const MOST_LETTERS = 300

/** "6 clips: rye x2", "please make rye x2" */
const OPENING = new RegExp(
  String.raw`^(?:.*\b(?:${CLIP}|more|this|these|following|list)\b[^:]*(?::| [–-])(?! ?\d) ?|(?:(?:hi|hello|hey|please|pls|can|could|you|i|we|i['’]d|would|like|want|need|make|do|give|me|us|get|create|cut|just|then|also|and|so) )+)`,
  'i',
)
const CLOSING = /(?:[\s.!?]|\b(?:please|pls|thanks|thank you|thx)\b)+$/i
const BULLET = /^\s*(?:[-•*] )?/

function itemIn(text: string, start: number): CountedItem | undefined {
  if (text.length > MOST_LETTERS) return undefined
  const closed = text.replace(CLOSING, '')
  const bullet = BULLET.exec(closed)![0].length
  const lead = bullet + (OPENING.exec(closed.slice(bullet))?.[0].length ?? 0)
  const behind = BEHIND.exec(closed.slice(lead))
  const found = behind ?? BEFORE.exec(closed.slice(lead))
  if (!found) return undefined
  const { name, wanted, number } = found.groups!
  return {
    start: start + lead,
    end: start + closed.length,
    name: name!.trim(),
    wanted: (wanted ?? number)!.trim(),
    isBare: number !== undefined,
    isCountFirst: !behind,
  }
}

const PARTING = /[\n⏎,;]|[.!] /
const AND = / (?:and|&|plus) /

/** Where the pieces of a text begin, with each of them */
function piecesOf(text: string, parting: RegExp, from = 0): { text: string; start: number }[] {
  let start = from
  return text.split(new RegExp(`(${parting.source})`)).flatMap((piece, at) => {
    const own = { text: piece, start }
    start += piece.length
    return at % 2 === 0 ? own : []
  })
}

/** All things of a text that each have their number. */
export const countedItemsIn = (text: string): CountedItem[] =>
  piecesOf(text, PARTING).flatMap((piece) => {
    const each = piecesOf(piece.text, AND, piece.start).map((part) => itemIn(part.text, part.start))
    // "Bread and butter: 2" is one thing.
    return each.every((item) => item !== undefined) ? each : (itemIn(piece.text, piece.start) ?? [])
  })
