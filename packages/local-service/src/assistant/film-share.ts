const PARTS: Record<string, number> = { half: 2, third: 3, quarter: 4, fifth: 5, tenth: 10 }
const PART = String.raw`(?:(?:an?|one) )?(?<part>half|third|quarter|fifth|tenth)`
/** "To a third", "half as long" */
const TO = new RegExp(
  String.raw`\b(?:to|in|down to) ${PART}\b(?! (?:an? )?(?:min|sec|hour))|\b${PART} (?:as long|(?:of )?(?:the|its|that) (?:length|time))\b`.replace(
    '(?<part>',
    '(?<first>',
  ),
  'i',
)
/** "By a third", "a third shorter" */
const BY = new RegExp(String.raw`\bby ${PART}\b`, 'i')
const SHORTER_BY = new RegExp(String.raw`\b${PART} shorter\b`, 'i')
const TO_PERCENT = /\b(?:to|down to) (\d{1,2}) ?(?:%|per ?cent)/i
const BY_PERCENT = /\bby (\d{1,2}) ?(?:%|per ?cent)|\b(\d{1,2}) ?(?:%|per ?cent) shorter\b/i

/** How much of a film is to be left, where somebody says it as a share. */
function shareLeftIn(text: string): number | undefined {
  const part = (words: RegExp): number | undefined => {
    const { first, part: name = first } = words.exec(text)?.groups ?? {}
    return name === undefined ? undefined : 1 / PARTS[name.toLowerCase()]!
  }
  const percent = (words: RegExp): number | undefined => {
    const [, first, second] = words.exec(text) ?? []
    const number = first ?? second
    return number === undefined ? undefined : Number(number) / 100
  }
  const gone = part(BY) ?? part(SHORTER_BY) ?? percent(BY_PERCENT)
  return part(TO) ?? percent(TO_PERCENT) ?? (gone === undefined ? undefined : 1 - gone)
}

/** "Make this film shorter" leaves about so much of it. */
const USUAL_SHARE = 1 / 3
const LONG_MS = 90_000
/** A summary lasts no longer. */
const LONGEST_MS = 1_800_000

/** How long a whole film becomes that is to be shorter: to 5 seconds, or to whole minutes. */
export function shorterFilmMs(text: string, filmMs: number): number {
  const ms = Math.min(LONGEST_MS, (shareLeftIn(text) ?? USUAL_SHARE) * filmMs)
  const stepMs = ms > LONG_MS ? 60_000 : 5_000
  return Math.max(stepMs, Math.round(ms / stepMs) * stepMs)
}
