import { FILM_NOUN } from '../../film-names/film-nouns.ts'
import { inDigits, msNamed, numbersIn } from '../../requests/index.ts'

const FILM = `(?:${FILM_NOUN}|speakers?|guests?|customers?|clients?|days?|weeks?|parts?)`
/** "From each", "one per video", but not "for each experiment" */
const EACH = new RegExp(
  String.raw`\b(?:(?:of|from|for|out of) (?:each|every)(?: (?:one )?(?:of )?(?:them|these|those|the)(?: (?:two|three|four|2|3|4))?)?(?: ${FILM})?(?! (?!and|please|pls|but|so|in|with|then|one|a|take)\p{L})|from (?:each|every) ${FILM}|per ${FILM}|(?<=\b(?:clips?|shorts?|reels?|teasers?|one|\d) )each(?! (?:about|of|with|\d|long|under|up|at)\b)|each(?=\W*$))`,
  'iu',
)
const DURATION = /\b\d+(?:\.\d+)?[ -]?(?:s|secs?|seconds?|m|mins?|minutes?)\b/g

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

/** "3 from each video", "2 of each, so 4", "10 seconds of each" */
export function ofEachFilm(text: string): OfEach | undefined {
  const said = inDigits(text)
  const found = EACH.exec(said)
  if (!found) return undefined
  const [length] =
    new RegExp(String.raw`${DURATION.source} $`).exec(said.slice(0, found.index)) ?? []
  const [before, behind] = [said.slice(0, found.index), said.slice(found.index)].map((part) =>
    numbersIn(part.replaceAll(DURATION, '')),
  )
  const count = before!.at(-1) ?? 1
  const told = [...before!.slice(0, -1), ...behind!].find((number) => number !== count)
  return { count, told, lengthMs: length ? msNamed(length, USUAL_MS) : undefined }
}
