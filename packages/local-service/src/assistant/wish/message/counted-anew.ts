import { countNamed, type Present, readingOf } from '../../../requests/index.ts'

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
