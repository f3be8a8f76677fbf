import { itemsNumberedIn } from '../../../requests/index.ts'

/** "1) square 2) wide" tells by each number which clip it means. */
const NAMING = /\b(?:ones?|clips?|videos?|new|more|another|the)\b/i

/** "I want 1) the cheese one in square 2) a new clip": what a message counts of its own orders, as a sentence each */
export function withItemsApart(text: string): string {
  const found = itemsNumberedIn(text)
  const items = found.map(({ index, 0: number }, at) =>
    text.slice(index + number.length, found[at + 1]?.index).trim(),
  )
  if (items.length === 0 || !items.every((each) => NAMING.test(each))) return text
  return text.slice(0, found[0]!.index) + items.map((each) => each.replace(/[,;]$/, '')).join('. ')
}
