import { tellingStemsIn } from '../../english/words.ts'
import { inDigits, numbersIn } from './numbers.ts'

const ORDINALS = 'first second third fourth fifth sixth seventh eighth ninth tenth'.split(' ')
const ORDINAL = new RegExp(String.raw`\b(?:(${ORDINALS.join('|')})|(\d+)(?:st|nd|rd|th))\b`, 'gi')
const EDGE = /\b(first|top|last|final|bottom) (\p{L}+|\d+)\b/iu
const LAST = /\b(?:last|final)\b/i
/** "The middle three" */
const MIDDLE = /\bmiddle\b(?: (\p{L}+|\d+))?/iu
const ALL = /\b(?:all|both|every|each|them|these|those|they)\b/i
const REST = /\b(?:others?|rest)\b/i
const BUT = /\b(?:all|every\w*) (?:but|except(?: for)?|apart from)\b/i
const THROUGH = /\b(\d+) ?(?:-|–|to|through) ?(\d+)\b/i
/** "The second one", but not "clip one" and "one and three" */
const STANDING_FOR_CLIP = /(?<=\b(?!clip|number|no|nr|and|to)\p{L}+ )ones?\b/giu
/** "The two with the dog" */
const COUNTED = /\bthe \d+\b/g

const range = (start: number, count: number): number[] =>
  Array.from({ length: count }, (_, at) => start + at)

/** "The one with the dog", by the titles that the clips have */
function byTitle(said: string, titles: string[]): number[] {
  const stems = tellingStemsIn(said).filter((stem) => stem !== 'clip')
  return titles.flatMap((title, at) => {
    const own = tellingStemsIn(title)
    return stems.some((stem) => own.includes(stem)) ? at : []
  })
}

const AND = /\s*(?:,|&|\band\b)\s*/i

/**
 * The places of the clips that some words mean which are known to mean some: "the last two",
 * "1 and 3", "all but the third", "the one with the dog". None where nobody can tell.
 */
export function resultsNamed(said: string, titles: string[], beside: number[] = []): number[] {
  const count = titles.length
  const but = BUT.exec(said)
  const restOf = (named: number[]): number[] => range(0, count).filter((at) => !named.includes(at))
  if (but) return restOf(resultsNamed(said.slice(but.index + but[0].length), titles))
  // "The first two and the last one"
  const pieces = said.split(AND).filter(Boolean)
  if (pieces.length > 1 && pieces.some((piece) => EDGE.test(piece)))
    return [...new Set(pieces.flatMap((piece) => resultsNamed(piece, titles, beside)))]
  // "1 and 4 are great, the other two are boring"
  if (REST.test(said) && beside.length > 0) return restOf(beside)
  const [, edge, amount = ''] = EDGE.exec(said) ?? []
  const several = numbersIn(amount)[0]
  if (edge && several) {
    const isAtEnd = /^(?:last|final|bottom)$/i.test(edge)
    return range(isAtEnd ? Math.max(0, count - several) : 0, Math.min(several, count))
  }
  const text = inDigits(said.replace(STANDING_FOR_CLIP, ''))
  const [, from, to] = THROUGH.exec(text) ?? []
  const ordinals = [...said.matchAll(ORDINAL)].map(([, word, digits]) =>
    word ? ORDINALS.indexOf(word.toLowerCase()) : Number(digits) - 1,
  )
  const places = from
    ? range(Number(from) - 1, Number(to) - Number(from) + 1)
    : ordinals.length > 0
      ? ordinals
      : numbersIn(text.replace(COUNTED, '')).map((number) => number - 1)
  if (LAST.test(said)) places.push(count - 1)
  const middle = MIDDLE.exec(said)
  if (middle) {
    const [amount = 1] = numbersIn(middle[1] ?? '')
    places.push(...range(Math.floor((count - amount) / 2), amount))
  }
  const named = places.filter((at) => at >= 0 && at < count)
  if (named.length > 0 && !ALL.test(said)) return [...new Set(named)]
  if (REST.test(said)) return restOf(beside)
  if (ALL.test(said)) return range(0, count)
  return byTitle(said, titles)
}
