import { inDigits } from '../marked/numbers.ts'

/** But not "10 credits each" and "another 20 credits" */
const CREDITS =
  /(?<!\b(?:another|extra|further) )\b(\d+) credits?\b(?! (?:each|per|apiece|for each)\b)/g

/** What somebody may spend: of "30 credits instead of 50 credits", the lesser. */
export function creditsIn(text: string): number | undefined {
  const amounts = [...inDigits(text).matchAll(CREDITS)].map(([, amount]) => Number(amount))
  return amounts.length > 0 ? Math.min(...amounts) : undefined
}
