import { inDigits } from './numbers.ts'

/** But not "10 credits each", "another 20 credits" and "10 credits or 50?" */
const CREDITS =
  /(?<!\b(?:another|extra|further) )\b(\d+) credits?\b(?! (?:each|per|apiece|for each)\b| or \d)/g

/** What somebody may spend: of "30 credits instead of 50 credits", the lesser. */
export function creditsIn(text: string): number | undefined {
  const amounts = [...inDigits(text).matchAll(CREDITS)].map(([, amount]) => Number(amount))
  return amounts.length > 0 ? Math.min(...amounts) : undefined
}

/** Nothing costs less than ten. */
const AMOUNT = String.raw`(?:\d{2,3}|(?:twen|thir|for|fif|six|seven|eigh|nine)ty|ten|a hundred)`
/** Not "20 clips", "20 seconds" and "20:15", but "20 for this" */
const ALONE = String.raw`(?![\w:.-]*\d)(?= *(?:$|[,;!?)\n]|\.(?!\d)|(?:for|on|and|but|not|or|at|in|as|is|so|to|tops?|max\w*|left|please|pls|then|thanks|instead|would|altogether|together|total|all|with|this|today)\b))`
const BEFORE = [
  String.raw`\b(?:spend(?:ing)?|pay(?:ing)?|afford|budget)(?: (?!(?:for|on|about|at)\b)[\p{L}'’]+){0,5},? `,
  String.raw`\bprice (?:at|to|under|below|within|down to) `,
  String.raw`\b(?:expensive|dear|pricey|steep|broke)\b[^\d.]*\b(?:have|got|than|only|for|under|below|spend) (?:only |just )?`,
  String.raw`\b(?:do|get|have) (?:it|this|that|them|these)(?: all)? for (?:under |less than )?`,
  // "60 is too much. 40 would be ok": of a length, people say that it is too long.
  String.raw`\b\d+ (?:credits )?(?:is|are) (?:\p{L}+ )?too much\b[^\d\n]*`,
  String.raw`\bfor (?:max\w*|at most|under|less than|(?:no|not) more than) `,
]
/** "I've got 30 left", "40 is all I can pay" */
const AFTER = String.raw`(?= (?:(?:is|are) (?:\p{L}+ )?too much\b|left\b|to spend\b|to pay\b|is (?:all|what|the most) (?:I|we)\b|is (?:my|our) (?:limit|budget)\b))`
const SPENT = new RegExp(
  String.raw`(?<=${BEFORE.join('|')})\b${AMOUNT}\b${ALONE}|\b${AMOUNT}${AFTER}`,
  'giu',
)

/** "I only want to spend 30" means credits, and whoever reads messages has learnt that word. */
export const withCreditsSpelt = (text: string): string =>
  text.replaceAll(SPENT, (amount) => `${amount} credits`)
