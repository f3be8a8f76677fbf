import { tellingStemsIn } from '../../english/words.ts'
import { inDigits, numbersIn, ORDINALS } from './numbers.ts'

const ORDINAL = new RegExp(String.raw`\b(?:${ORDINALS.join('|')})\b`, 'gi')
/** "The last one", "the middle three" */
const EDGE = /\b(first|top|middle|last|final|bottom)\b(?: (\p{L}+|\d+))?/iu
const ALL = /\b(?:all|both|every|each|them|these|those|they)\b/i
const REST = /\b(?:others?|rest|remaining)\b/i
const BUT = /\b(?:all|every\w*) (?:but|except(?: for)?|apart from)\b/i
const THROUGH = /\b(\d+) ?(?:-|–|to|through) ?(\d+)\b/i
/** "The second one", but not "clip one" and "one and three" */
const STANDING_FOR_CLIP = /(?<=\b(?!clip|number|no|nr|and|to)[\p{L}\d]+ )ones?\b/giu
/** "The two with the dog", "the weakest two" */
const COUNTED = /\bthe (?:\p{L}+est )?\d+\b/gu
const AND = /\s*(?:,|&|\band\b)\s*/i

const range = (start: number, count: number): number[] =>
  Array.from({ length: count }, (_, at) => start + at)

/** "The one with the dog", by the titles that say most of it */
export function resultsAbout(stems: string[], titles: string[]): number[] {
  const said = new Set(stems)
  const shared = titles.map((title) => said.intersection(new Set(tellingStemsIn(title))).size)
  const most = Math.max(1, ...shared)
  return titles.flatMap((_, at) => (shared[at] === most ? at : []))
}

function atEdge(edge: string, several: number, count: number): number[] {
  if (/first|top/i.test(edge)) return range(0, several)
  return range(Math.floor((count - several) / (/middle/i.test(edge) ? 2 : 1)), several)
}

/**
 * The places of the clips that some words mean which are known to mean some: "the last two",
 * "1 and 3", "all but the third", "the one with the dog". None where nobody can tell.
 */
export function resultsNamed(said: string, titles: string[], beside: number[] = []): number[] {
  const count = titles.length
  const but = BUT.exec(said)
  const restOf = (named: number[]): number[] => range(0, count).filter((at) => !named.includes(at))
  if (but) return restOf(resultsNamed(said.slice(but.index + but[0].length), titles))
  // "1 and 4 are great, the other two are boring"
  const isOfRest = beside.length > 0 || numbersIn(said).includes(count)
  if (REST.test(said)) return isOfRest ? restOf(beside) : []
  const pieces = said.split(AND).filter(Boolean)
  if (pieces.length > 1)
    return [...new Set(pieces.flatMap((piece) => resultsNamed(piece, titles, beside)))]
  const [, edge, amount = ''] = EDGE.exec(said) ?? []
  if (edge) return atEdge(edge, Math.min(count, numbersIn(amount)[0] ?? 1), count)
  const plain = said.replace(STANDING_FOR_CLIP, '')
  const text = inDigits(plain)
    .replaceAll(COUNTED, '')
    .replaceAll(ORDINAL, (word) => String(ORDINALS.indexOf(word.toLowerCase()) + 1))
  const [, from, to] = THROUGH.exec(text) ?? []
  const numbers = from ? range(Number(from), Number(to) - Number(from) + 1) : numbersIn(text)
  const named = numbers.flatMap((number) => (number > 0 && number <= count ? number - 1 : []))
  if (ALL.test(said)) return range(0, count)
  return named.length > 0 ? named : resultsAbout(tellingStemsIn(plain), titles)
}
