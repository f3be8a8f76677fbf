import { countNamed, ordersSaidIn, type Present, readingOf } from '../../../requests/index.ts'
import { tellingIn } from '../named-clips/telling-words.ts'

/** "Make it two more", but not "make it 20 seconds" */
const COUNTING =
  /^(?:(?:just|please|let['’]?s|then) )*make (?:it|that|them) (?<count>[\p{L}\d]+)(?! ?(?:s|secs?|seconds?|mins?|minutes?)\b)(?: more)?(?: (?:new )?(?:ones|clips))?(?=\W|$)[\s.,:;!–-]*(?:and\b\s*)?/iu

/**
 * "One more, the cake. | Make it two more, take the tank as well": the number that is said anew counts, and all else that was
 * ordered stays. Nothing where no clips were counted before.
 */
export function countedAnew(said: string, behind: string, present: Present): string | undefined {
  const { 0: words = '', groups } = COUNTING.exec(behind) ?? {}
  if (countNamed(groups?.count ?? '') === undefined) return undefined
  const { passages } = readingOf(said, present)
  const last = passages.findLast(({ mark }) => mark === 'further' || mark === 'count')
  if (!last) return undefined
  const [before, after] = [said.slice(0, last.start), said.slice(last.start)]
  const rest = behind.slice(words.length)
  return `${before}${after.replace(/^\S+/, groups!.count!)}${rest && `, ${rest}`}`
}

const ONLY_NAMED = /^(?:just|only) (?<name>(?:the|my|our) [^.,;:!?]+?)(?: please| pls)?\W*$/i

/** "Two more, the ring and the roof. | Only the roof": of all that was listed, just that */
export function onlyOfListed(said: string, behind: string, present: Present): string | undefined {
  const { name } = ONLY_NAMED.exec(behind)?.groups ?? {}
  const order = ordersSaidIn(said, present).at(-1)!
  const { passages } = readingOf(order, present)
  const wanted = passages.filter(({ mark }) => mark === 'wanted')
  const stems = tellingIn(name ?? '')
  const isListed = wanted.some(({ text }) => stems.every((stem) => tellingIn(text).includes(stem)))
  if (stems.length === 0 || !isListed) return undefined
  const [start, last] = [wanted[0]!.start, wanted.at(-1)!]
  const before = order.slice(0, start).replace(/\b\S+ more\b/i, 'one more')
  const left = before + name! + order.slice(last.start + last.text.length)
  return said.slice(0, said.length - order.length) + left
}
