import { itemsNumberedIn } from '../../../requests/index.ts'
import { isJoining } from '../clips-together/listed/joining-said.ts'

/** "1) square 2) wide" tells by each number which clip it means. */
const NAMING = /\b(?:ones?|clips?|videos?|new|more|another|the)\b/i

/**
 * "I want 1) the cheese one in square 2) a new clip": what a message counts of its own orders, as a sentence each. Whoever
 * orders the first clips only lists what these show, unless one of them is put together.
 */
export function withItemsApart(text: string, isFirst = false): string {
  const found = itemsNumberedIn(text)
  const items = found.map(({ index, 0: number }, at) =>
    text.slice(index + number.length, found[at + 1]?.index).replace(/[\s,.;]+$/, ''),
  )
  if (items.length === 0 || !items.every((each) => NAMING.test(each))) return text
  if (isFirst && !items.some(isJoining)) return text
  return text.slice(0, found[0]!.index) + items.join('. ')
}
