import { type Present, readingOf } from '../../requests/index.ts'
import { wantsOthers } from './wish.ts'

const MAYBE =
  '(?:maybe|perhaps|ideally|for (?:instance|example)|would be (?:nice|great|good|lovely))'
/** "The one with the two brothers", "maybe the goat", but not "and the one with the goat" */
const WHICH = new RegExp(
  String.raw`^\W*(?:${MAYBE}\b|(?:the|that) (?:one|story|clip) (?:with|about|where|of)\b|(?!and\b|plus\b|also\b)[^,;]+ ${MAYBE}\W*$)`,
  'iu',
)

/** "Could I get another one there? | The one with the two brothers, maybe": both order the same clip. */
export function tellsWhich(before: string, next: string, present: Present): boolean {
  if (!WHICH.test(next)) return false
  const said = readingOf(before, present)
  const { looks } = readingOf(next, present)
  const isOpen = wantsOthers(said) && !said.passages.some(({ mark }) => mark === 'wanted')
  return isOpen && (looks.aspect ?? looks.length) === undefined
}
