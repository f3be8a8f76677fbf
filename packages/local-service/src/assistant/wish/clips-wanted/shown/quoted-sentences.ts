import { type ClipSentence, sharesSaid } from '../../../../choosing/index.ts'
import { quotedIn } from '../../../../requests/index.ts'

/** A sentence that says less of a quote isn't meant by it. */
const LEAST_SHARE = 0.6
const SENTENCES = /(?<=[.!?…])\s+/

/** Between two quotes, and behind one: "from … to …", "from … on", "from … to the end" */
const TO = /^\W*(?:(?:up )?to|until|till|through)\W*$/i
export const ONWARDS =
  /^\W*(?:on(?:wards?)?\b(?! (?:its?|their|his|her|the|an?|my|our)\b)|(?:(?:up )?to|until|till) the (?:very )?end\b(?: of (?:the|that|this|it|his|her)(?: \p{L}+)?)?)/iu

function placeOf(quote: string, sentences: ClipSentence[]): number | undefined {
  const shares = sharesSaid(quote, sentences)
  const most = Math.max(...shares)
  return most >= LEAST_SHARE ? shares.indexOf(most) : undefined
}

const between = (from: number, to: number): number[] =>
  Array.from({ length: to - from + 1 }, (_, at) => from + at)

/** The places of the sentences of a story that somebody quotes; nothing where they quote anything else */
export function placesQuoted(words: string, sentences: ClipSentence[]): number[] | undefined {
  const quotes = quotedIn(words)
  const said = quotes.map(({ start, end }) =>
    words
      .slice(start, end)
      .split(SENTENCES)
      .map((quote) => placeOf(quote, sentences)),
  )
  const places = said.flat().filter((at) => at !== undefined)
  if (places.length === 0 || places.length < said.flat().length) return undefined
  const first = Math.min(...places)
  if (ONWARDS.test(words.slice(quotes.at(-1)!.end)))
    return between(
      first,
      sentences.findLastIndex(({ isBeyond }) => !isBeyond),
    )
  const [one, other] = quotes
  const isRange = other && quotes.length === 2 && TO.test(words.slice(one!.end, other.start))
  return isRange
    ? between(first, Math.max(...places))
    : [...new Set(places)].toSorted((left, right) => left - right)
}
