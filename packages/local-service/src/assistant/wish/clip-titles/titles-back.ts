import { REPLIES } from '../../replies.ts'
import { isSettled, type Offer } from '../offer.ts'

const UNDOING =
  /^\W*(?:(?:no|oh|please|ok|can you)\W+)*(?:undo|revert)(?: (?:that|it|this|(?<title>the title)))?(?: (?:again|please))?\W*$/i

/**
 * What clips are called again where a message takes back their new titles, as the button of the latest answer does: "undo
 * that" is said of a title only where nothing else has changed.
 */
export function titlesBackIn(text: string, options: Partial<Offer>[] = []) {
  const undoing = UNDOING.exec(text)
  const isBack = ({ reply }: Partial<Offer>): boolean =>
    reply === text ||
    (undoing !== null && (reply === REPLIES.buttons.undo || undoing.groups!.title !== undefined))
  return options.find((each) => each.titles && isBack(each))?.titles
}

/** Whether a message means a button that carries what it leads to */
export const takesOffer = (text: string, options: Partial<Offer>[]): boolean =>
  titlesBackIn(text, options) !== undefined ||
  options.some((each) => isSettled(each) && each.reply === text)
