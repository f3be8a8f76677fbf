import type { MarkedPassage } from '../../../requests/index.ts'
import type { NamedClips } from '../named-clips/clip-names.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'

/** Some words that name clips, and the places of these */
export type Name = MarkedPassage & { places: number[] }

/** What parts a text into pieces of which each names one clip at most */
const BETWEEN = /[^\p{L}\d'’\s-]+|\b(?:and|but|then|plus|before|finally|followed by)\b/giu
/** "Helmet first", "start with the goat", but not "the first two" */
const PLACING =
  /(?<!\b(?:the|my|our|these|those) )\b(?:first|last|(?:at|to) the (?:very )?(?:end|start|beginning|front|back|top|bottom))\b(?! (?:one|two|three|few|\d))|\b(?:start|begin|open|end|finish|clos)\w* (?:it )?(?:off )?(?:with|on)\b/i
const IN_TURN = /\b(?:then|before|finally|followed by)\b/i
/** "In this order: race, brake, paper clip" */
const LISTING = /\border\b\W*$/i
/** What stands around the name of a clip there, and tells nothing of it */
const AROUND =
  /\b(?:no|with|on|off|it|is|are|as|at|to|in|comes?|goes|should|must|be|being|first|last|then|start\w*|begin\w*|open\w*|end\w*|finish\w*|clos\w+|front|back|top|bottom|order)\b/gi

/** Whether a text tells where something comes, "starting with the roof" */
export const tellsPlace = (text: string): boolean => PLACING.test(text)

const NUMBERS = /\border\b:? ((?:\d+\b(?:[\s,>–-]+|$)(?:(?:and|then) )?){2,})/i

/** "In the order 5, 3, 1": the places that a text lists by their numbers; nothing where it lists none */
export function numbersInOrder(text: string, { titles }: NamedClips): number[] | undefined {
  const [, list] = NUMBERS.exec(text) ?? []
  const places = [...new Set(list?.match(/\d+/g)?.map((number) => Number(number) - 1))]
  return places.length > 1 && places.every((at) => at in titles) ? places : undefined
}

type Piece = { text: string; start: number; link: string }

function piecesOf(text: string): Piece[] {
  const links = [...text.matchAll(BETWEEN)]
  const starts = [0, ...links.map(({ 0: link, index }) => index + link.length)]
  return starts.map((start, at) => ({
    text: text.slice(start, links[at]?.index),
    start,
    link: links[at - 1]?.[0] ?? '',
  }))
}

/** "Helmet first, brothers last", "chain, then knees": the clips that a text names by telling where they come, whatever else it marks */
export function namesInOrder(text: string, marked: Name[], clips: NamedClips): Name[] {
  let isList = false
  return piecesOf(text).flatMap((piece, at, all): Name[] => {
    const { start, link } = piece
    const end = start + piece.text.length
    isList = /[.!?]/.test(link) ? false : isList || LISTING.test(all[at - 1]?.text ?? '')
    const isInTurn = [link, all[at + 1]?.link ?? ''].some((each) => IN_TURN.test(each))
    const isPlaced = isList || isInTurn || PLACING.test(piece.text)
    const isMarked = marked.some(
      (each) => each.start < end && start < each.start + each.text.length,
    )
    const name = piece.text.replaceAll(AROUND, ' ').trim()
    if (!isPlaced || isMarked || tellingIn(name).length === 0) return []
    const places = placesNamed(name, clips)
    if (places.length !== 1) return []
    // What is said around it tells where it comes.
    const words = name.split(/\s+/)
    const from = piece.text.indexOf(words[0]!)
    const to = piece.text.lastIndexOf(words.at(-1)!) + words.at(-1)!.length
    const own = { text: piece.text.slice(from, to), start: start + from, places }
    return [{ mark: 'results', likelihood: 1, contrary: 0, ...own }]
  })
}
