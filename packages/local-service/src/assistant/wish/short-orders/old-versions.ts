import { shapeIn } from '../../../requests/index.ts'

const GOING = String.raw`(?:without|no more|(?:and |then |so )*(?:please |you can )?(?:lose|drop|delete|remove|bin|scrap|ditch|(?:get )?rid of))`
/** But not "delete the old ones about the goat": what is said behind it would be of other clips. */
const OLD_GOING = new RegExp(
  String.raw`,? ${GOING} (?:(?:the|my|those|any|all) )*(?:old|original|previous|former) (?:ones?|versions?|clips?|shapes?|formats?)(?=\W*$)`,
  'i',
)
const TOO = / (?:too|also|as well)\b/gi

/** "All of them upright too, without the old ones": a clip that is to go for its new shape is only changed. */
export function withOldVersionsLeft(text: string): string {
  const left = text.replace(OLD_GOING, '')
  return left !== text && shapeIn(left) ? left.replaceAll(TOO, '') : text
}
