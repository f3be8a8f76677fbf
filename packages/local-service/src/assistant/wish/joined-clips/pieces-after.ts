import { isDeepStrictEqual } from 'node:util'

import { SHAPE } from '../../../requests/index.ts'
import { clausesSaid } from '../clips-together/clauses-said.ts'
import { LENGTH } from '../clips-together/listed/joining-said.ts'
import { namesSaidIn } from '../clips-together/names-said.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { orderTold, withSwapsTold } from '../sequence/order-told.ts'
import { placesCorrected } from './pieces-corrected.ts'
import { type Pieces, withClipsCalled } from './pieces-known.ts'

/** "That's all", "nothing else changes", "only touch that": says nothing of what is shown */
const CLOSING =
  /\b(?:that['’]?s (?:it|all)|nothing else(?: changes| is to change)|(?:only|just) (?:touch|change)|(?:i )?meant?|said)\b|(?<=\b(?:only|anew|out of|from|with) [^.!?]*),? in (?:exactly |just )?(?:this|that) order(?=\W*$|[.,;!?] )/gi
/** "She only asks whether the goat could come first" */
const ASKING =
  /\b(?:only|just) (?=(?:asks?|asked|wonders?|wondered|thinks?|thought|says?|feels?|felt|noticed|realised)\b)/gi
/** "They all stay in their order" */
const ALL_STAYING =
  /\b(?:they|these|those|the (?:clips|others))(?: all| both)? (?:stay|remain|keep)\b[^.!?;,]*/gi
/** "The roof comes second. Everything else in the long one stays" */
export const REST_STAYING =
  /\b(?:(?:everything|all) else|the (?:rest|others?)\b(?! (?:clips|videos)))[^.!?;,]*\b(?:stays?|remains?|unchanged|the same|fine|good|great|perfect|lovely|as (?:it is|they are))\b(?: (?:as (?:it is|they are)|the same))?/gi
/** "Because of the pen", "for my boss", "wide for the website" */
const REASON = new RegExp(
  String.raw`(?<=\p{L}\W+)\b(?:because|since|so that|for (?:my|our|his|her|their))\b[^.,;:!?]*|(?<=\b${SHAPE}(?: too| as well)?,? |(?:^|[.,;])\s*)for (?!it\b|that\b)(?:(?!\b(?:i|we|put|take|start|add)\b)[^.,;:!?])*(?=[.,;:!?]|$)`,
  'giu',
)

/** "I'd rather see the giraffe than the parrot" */
const THAN = /(?<=\brather\b[^.!?;]*)\bthan\b/gi

/** "Everything but the roof" */
const BUT = /\b(?:everything|all(?: of (?:it|them))?) (?:except|but)(?: for)?\b/gi

/** "Make it anew out of the parrot and the lion": of no others */
const ANEW =
  /\b(?:(?:make|do|cut|build)\s+(?:(?:it|that one)\s+)?(?:(?:again|anew|new|afresh)\W+)?(?:out of|from)|re(?:do|make|build|cut)\s+(?:it\s+)?(?:out of|from|with))(?= )/gi

const blank = (words: string): string => ' '.repeat(words.length)

/** Without what names nothing that anybody knows: "under 60 seconds", "the committee wants it" */
function onlyKnown(text: string, { names }: Pieces): string {
  const isNamed = (words: string): boolean => placesNamed(words, names).length > 0
  // "Roof goat ring" names three.
  const isKnown = (words: string): boolean => isNamed(words) || words.split(' ').some(isNamed)
  return clausesSaid(text).reduce((left, clause) => {
    const said = namesSaidIn(clause, names)
    if (said.length === 0 || said.some((name) => isKnown(name.text))) return left
    const end = clause.start + clause.text.length
    return left.slice(0, clause.start) + blank(clause.text) + left.slice(end)
  }, text)
}

/** "It shouldn't begin with the lion" */
const NOT_PLACED = /(?:\bnot|n['’]t) (?:be|begin|start|open|end|finish|come)\b[^.,;:!?]*/gi

/** "Still under 90 seconds", but not "the 12 second one" */
const LASTING = new RegExp(
  String.raw`(?:\bstill )?${LENGTH}(?! (?:ones?|clips?|stor(?:y|ies)|bits?|parts?)\b)`,
  'giu',
)

/** "The goat should open, not the ring" takes out neither. */
const PLACED_INSTEAD =
  /(?<=\b(?:first|last|opens?|opening|starts?|begins?|ends?|closes?|opener|closer)\b[^.!?;,]*),? (?:and )?not (?:with )?(?:the|my|our|his|her)\b[^.!?;,]+/gi

/** "With a bit of the accordion", "the bit with the accordion" */
const A_BIT =
  /\ba (?:(?:little|tiny|small|short) )?(?:bit|piece|snippet) (?:of|from)\b|\bthe (?:bit|part|scene) (?:with|about|of|from)(?= (?:the|my|our|his|her)\b)/gi

/** What a text says of what a clip shows, and not why, how long that lasts, or that this is all */
export const onlyOfContent = (text: string): string =>
  [
    CLOSING,
    ASKING,
    ALL_STAYING,
    REST_STAYING,
    REASON,
    NOT_PLACED,
    PLACED_INSTEAD,
    LASTING,
    A_BIT,
  ].reduce(
    (left, each) => left.replaceAll(each, blank),
    withClipsCalled(text)
      .replaceAll(THAN, 'instead of')
      .replaceAll(BUT, 'without')
      .replaceAll(ANEW, 'only'),
  )

/** The places of what a clip shows once a message has said that, in their order; nothing where it says nothing of it */
export function piecesAfter(inside: string, pieces: Pieces): number[] | undefined {
  const text = onlyKnown(onlyOfContent(inside), pieces)
  const { places, left } = withSwapsTold(text, pieces)
  const shown = placesCorrected(left, places, pieces)
  const after = orderTold(left, { ...pieces, usual: shown ?? places })
  const isTold =
    after !== undefined || shown !== undefined || !isDeepStrictEqual(places, pieces.usual)
  return isTold ? (after ?? shown ?? places) : undefined
}
