import { FIGURE, TELLING } from './words.ts'

/** "They are 20 seconds", "that's 2 minutes" */
const TOLD = new RegExp(
  String.raw`(?:\b(?:but|and|so)\s+)?${TELLING}(?!(?:an?|one) (?!min|sec))${FIGURE}(?:\s+(?:long|now|each|already))*(?!\s+(?:is|are|clips?\b))`,
  'i',
)
/** "30 seconds is too short", "that's too many" */
const JUDGED = new RegExp(
  String.raw`\b${FIGURE}(?:\s+(?:clips?|each))?\s+(?:is|are|was|were|feels?|seems?)\s+(?:(?:way|far|a bit|a little|much|really|just)\s+)*(?<verdict>too (?:long|short|many|few|much)|a lot|not enough)\b`,
  'i',
)
/** "Not a minute", "instead of 60" */
const REFUSED = new RegExp(
  String.raw`,?\s*\b(?:(?:and )?not|instead of|rather than)\s+${FIGURE}(?=\s*(?:$|[.,!?;)]))`,
  'gi',
)
/** "Only 12 seconds?" */
const TOO_LITTLE_TOLD = new RegExp(String.raw`^\W*(?:only|just)\s+${FIGURE}\s*\?`, 'i')
const MORE_THAN_THAT =
  /\b(?:i|we) (?:really )?(?:need|want|wanted) (?:a (?:bit|lot) )?more(?: than that)?\b/i
const ANY_FIGURE = new RegExp(String.raw`\b${FIGURE}`, 'i')
const TOO_LITTLE = /\b(?:only|just)\b/i

/** What a person says of figures that they are tired of, where they don't say which they want. */
const VERDICTS: Record<string, string> = { 'a lot': 'too many' }

/** "They're 20 seconds, I need 40" wishes for 40; of 20, only that it is too short may count. */
export function withoutToldFigures(line: string): string {
  const plain = line.replace(REFUSED, (refused, at: number) =>
    ANY_FIGURE.test(line.slice(0, at) + line.slice(at + refused.length)) ? '' : refused,
  )
  if (TOO_LITTLE_TOLD.test(plain)) {
    const rest = plain.replace(TOO_LITTLE_TOLD, '').replace(MORE_THAN_THAT, '')
    return ANY_FIGURE.test(rest) ? rest.trim() : `they are too short. ${rest.trim()}`
  }
  for (const words of [JUDGED, TOLD]) {
    const found = words.exec(plain)
    if (!found) continue
    const rest = `${plain.slice(0, found.index)}${plain.slice(found.index + found[0].length)}`
    if (ANY_FIGURE.test(rest)) return withoutToldFigures(rest.replace(/^[\s.,;!?]+/, ''))
    const verdict = found.groups?.verdict
    if (verdict) return plain.replace(found[0], `they are ${VERDICTS[verdict] ?? verdict}`)
    return plain.replace(found[0], TOO_LITTLE.test(found[0]) ? 'they are too short' : '')
  }
  return plain
}
