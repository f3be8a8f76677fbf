const ITEM = /(?<=^|\s)(\d)[).] (?=\S)/g
/** "1) square 2) wide" tells by each number which clip it means. */
const NAMING = /\b(?:ones?|clips?|videos?|new|more|another|the)\b/i

/** "I want 1) the cheese one in square 2) a new clip": what a message counts of its own orders, as a sentence each */
export function withItemsApart(text: string): string {
  const [before = '', ...pieces] = text.split(ITEM)
  const numbers = pieces.filter((_, at) => at % 2 === 0)
  const items = pieces.filter((_, at) => at % 2 === 1).map((each) => each.trim())
  const isList = numbers.length > 1 && numbers.every((each, at) => Number(each) === at + 1)
  if (!isList || !items.every((each) => NAMING.test(each))) return text
  return before + items.map((each) => each.replace(/[,;]$/, '')).join('. ')
}
