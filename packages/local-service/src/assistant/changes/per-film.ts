import { AMOUNT } from '../../english/words.ts'
import { CLIP_NOUN, FILM_NOUN } from '../../film-names/film-nouns.ts'
import { inDigits, msNamed, numbersIn } from '../../requests/index.ts'

const FILM = `(?:${FILM_NOUN}|days?|nights?|weeks?|months?|parts?|modules?|units?|teams?|bands?|students?|rooms?|recipes?)`
const GETS = '(?:gets?|needs?|wants?|has|should (?:get|have))'
/** "From each", "one per video", "each client gets two", but not "for each experiment" */
const EACH = new RegExp(
  [
    String.raw`\b(?:of|from|for|out of) (?:each|every)\b(?: (?:one )?(?:of )?(?:them|these|those|the|my|our)(?: (?:two|three|four|2|3|4))?)?(?: ${FILM})?(?! (?!and|please|pls|but|so|in|with|then|one|a|take)\p{L})`,
    String.raw`\bfrom (?:each|every) ${FILM}|\bper ${FILM}|\bapiece\b`,
    String.raw`^(?:each|every)(?: of (?:them|these|the))?(?: ${FILM})? ${GETS}\b`,
    String.raw`(?<=\b(?:${CLIP_NOUN}|${AMOUNT}) )each(?! (?:about|of|with|\d|long|under|up|at)\b)|\beach(?=\W*$)`,
  ].join('|'),
  'iu',
)
const DURATION = /\b\d+(?:\.\d+)?[ -]?(?:s|secs?|seconds?|m|mins?|minutes?)\b/g
const CLOCK = /\b\d+(?::\d+)+/g

/** Of a shot in a film of many */
const USUAL_MS = 5_000

/** What a message says of each of several films */
type OfEach = {
  /** So many, or one */
  count: number
  /** Another number that it names */
  told?: number
  /** So much of each is to be seen. */
  lengthMs?: number
}

/** What is left of a message without these words, which name no subject */
export const withoutEach = (text: string): string =>
  text.replace(EACH, '').replaceAll(/ +(?= |[,.;!?]|$)|^ +/g, '')

/** "3 from each video", "2 of each, so 4", "10 seconds of each" */
export function ofEachFilm(text: string): OfEach | undefined {
  const said = inDigits(text)
  const found = EACH.exec(said)
  if (!found) return undefined
  // "A clip of 10 seconds from each" is no film with so much of each.
  const [, length] =
    new RegExp(String.raw`^(?!.*\b${CLIP_NOUN}\b).*?(${DURATION.source}) $`).exec(
      said.slice(0, found.index),
    ) ?? []
  const end = found.index + found[0].length
  const [before, behind] = [said.slice(0, found.index), said.slice(end)].map((part) =>
    numbersIn(part.replaceAll(DURATION, '').replaceAll(CLOCK, '')),
  )
  // "2 clips, the first 20 seconds of each"
  const isOfPart = /\b(?:first|last) \S+ \p{L}+ $/iu.test(said.slice(0, found.index))
  if (isOfPart && before!.length > 0) return { count: 1, told: before!.at(-1) }
  // "From each video take 2 clips", but "a clip of each, so 4"
  const isAhead = before!.length === 0 && !/\ban? /i.test(said.slice(0, found.index))
  const count = (isAhead ? behind!.shift() : before!.pop()) ?? 1
  const told = [...before!, ...behind!].find((number) => number !== count)
  return { count, told, lengthMs: length ? msNamed(length, USUAL_MS) : undefined }
}
