import { clockOf, MINUTE, SECOND } from './times.ts'

const TO = String.raw`\s*(?:[-–—~→>]+|\b(?:to|until|till?|bis|and)\b)\s*`
const CLOCK = String.raw`\d{1,3}:[0-5]\d(?![:\d])`
/** Behind a number that names no unit and counts nothing */
const BARE_END = String.raw`(?=\s*(?:$|[,;)⏎\n]|[.!](?!\d)|(?:and|too|also|only|as|please|pls|thanks|thx)\b))`

/** "12:05-45" and "14:20 to 15": the seconds, or the minutes, that come next */
function closingOf(clock: string, link: string, number: string): string {
  const [minutes, seconds] = clock.split(':').map(Number) as [number, number]
  const value = Number(number)
  const isOfSameMinute = /^\s*[-–—]\s*$/.test(link) && number.length === 2 && value > seconds
  if (isOfSameMinute && value < MINUTE / SECOND) return `${minutes}:${number}`
  return value > minutes ? `${value}:00` : number
}

type Spelling = [words: RegExp, asClock: string | ((...found: string[]) => string)]

/** How people write two times beside "3:10 to 3:40": alone, each number may be something else. */
const SPELLINGS: Spelling[] = [
  [/[➔➙➜➝➞➡⇒⟶⮕]\uFE0F?/gu, '→'],
  [/(?<=\d)ish\b/gi, ''],
  // "Mark in 1:04, out point 1:24"
  [/\b(?:mark )?(in|out)(?:[ -]?point)?(?=:? *\d+:\d\d)/gi, '$1'],
  // "1h04 - 1h10"
  [
    new RegExp(String.raw`\b(\d{1,2})h([0-5]\d)(${TO})(\d{1,2})h([0-5]\d)\b`, 'gi'),
    '$1:$2:00$3$4:$5:00',
  ],
  // "00.12.00 - 00.12.45"
  [
    new RegExp(
      String.raw`\b(0?\d)\.([0-5]\d)\.([0-5]\d)(${TO})(0?\d)\.([0-5]\d)\.([0-5]\d)\b`,
      'gi',
    ),
    '$1:$2:$3$4$5:$6:$7',
  ],
  // "2,14 - 3,01", "2.14 min - 3.01 min"
  [
    new RegExp(
      String.raw`(?<![\d.,:])(\d{1,3})[.,]([0-5]\d)(?: ?min)?(${TO})(\d{1,3})[.,]([0-5]\d)(?: ?min)?(?![\d:%€$£]|[.,]\d| ?(?:%|€|\$|£|\p{L}{1,3}\b(?<!pls|thx|and)))`,
      'giu',
    ),
    '$1:$2$3$4:$5',
  ],
  // "Min 12 to min 14", "minutes 12-14"
  [
    new RegExp(
      String.raw`(?<!\d ?)\bmin(?:ute)?s?\.? (\d{1,3})(${TO})(?:min(?:ute)?\.? )?(\d{1,3})\b(?![:.,]\d| ?[smh]\w*)`,
      'gi',
    ),
    '$1:00$2$3:00',
  ],
  // "The 12th to the 14th minute"
  [
    new RegExp(
      String.raw`\b(?:the )?(\d{1,3})(?:st|nd|rd|th)(?: min(?:ute)?)?(${TO})(?:the )?(\d{1,3})(?:st|nd|rd|th) min(?:ute)?\b`,
      'gi',
    ),
    '$1:00$2$3:00',
  ],
  // "8 till 8:45"
  [
    new RegExp(
      String.raw`(?<=(?:^|[\n⏎,;(]|\b(?:from|between|and)) ?)(\d{1,3})(?= (?:to|until|till?) ${CLOCK})`,
      'gi',
    ),
    '$1:00',
  ],
  [
    new RegExp(`(?<![\\d:])(${CLOCK})(${TO})(\\d{1,3})${BARE_END}`, 'gi'),
    (_, clock, link, number) => clock + link + closingOf(clock!, link!, number!),
  ],
  // "From 410 to 450 seconds"
  [
    new RegExp(
      String.raw`(?<=^|[\n⏎,;]\s*|\b(?:from|between) )(\d{3,4})(${TO})(\d{3,4}) ?s(?:ec(?:ond)?s?)?\b`,
      'gi',
    ),
    (_, from, link, to) => [from, to].map((each) => clockOf(Number(each) * SECOND)).join(link),
  ],
  // "45 seconds from 12:00 and 40 from 20:10"
  [
    new RegExp(
      String.raw`(\d+ ?([sm]\w*) (?:from|at) ${CLOCK}(?:,| and|, and) \d+)(?= (?:from|at) ${CLOCK})`,
      'gi',
    ),
    '$1 $2',
  ],
  // "Starts 14:20, 40 seconds long"
  [
    new RegExp(String.raw`\b(?:start|begin)\w*:? (?:at )?(${CLOCK}),? (\d+ ?[sm]\w*) long\b`, 'gi'),
    '$1 for $2',
  ],
  // "Start 12:00 ⏎ Stop 12:45"
  [
    new RegExp(
      String.raw`\b(?:start|begin|in|from)\w*:? *(${CLOCK}),? *(?:\n|⏎) *(?:stop|end|out|to|until|finish)\w*:? *(${CLOCK})`,
      'gi',
    ),
    '$1 to $2',
  ],
]

/** With times that only stand for such in pairs as clocks show them */
export const inClocks = (text: string): string =>
  SPELLINGS.reduce((said, [words, asClock]) => said.replaceAll(words, asClock as string), text)
