import { NUMBER_WORDS } from '../../english/numbers-said.ts'
import { numbersIn } from './numbers.ts'

const DAYS = ['mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun']
const DAY = String.raw`(?:${DAYS.join('|')})\p{L}*`
const RANGE = String.raw`(?:from )?(?<first>${DAY}) ?(?:to|till?|until|through|[-–]) ?(?<last>${DAY})`
const THINGS = '(?: (?:clip|video|reel|short|post)s?)?'
/** "A clip a day from Monday to Friday", "one per weekday", but not "one a day" alone */
const OF_DAYS = new RegExp(
  String.raw`\b(?<count>an?|\d|${NUMBER_WORDS.slice(1).join('|')})${THINGS} (?:(?:for )?(?:each|every)|an?|per) (?:(?:week|work(?:ing)? ?)day(?: of the week)?|day,? (?:${RANGE}|(?:for|of) (?:the|this|next|an?)(?<work> work(?:ing)?)? week))(?![\p{L}\d])`,
  'giu',
)

function daysIn({ first, last, work }: Record<string, string | undefined>, words: string): number {
  if (!first || !last) return work || /(?:week|work(?:ing)? ?)day/i.test(words) ? 5 : 7
  const [from, to] = [first, last].map((day) => DAYS.indexOf(day.slice(0, 3).toLowerCase()))
  return ((to! - from! + 7) % 7) + 1
}

/** Whoever wants so many for each of some days wants as many as these are together. */
export const withDaysCounted = (text: string): string =>
  text.replaceAll(OF_DAYS, (words: string, ...found) => {
    const groups = found.at(-1) as Record<string, string | undefined>
    const [count = 1] = numbersIn(groups.count!)
    return `${count * daysIn(groups, words)} clips`
  })
