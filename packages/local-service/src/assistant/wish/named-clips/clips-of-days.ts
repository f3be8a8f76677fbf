import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Wish } from '../wish.ts'
import { clipsNumbered } from './clips-described.ts'

const DAYS = 'monday tuesday wednesday thursday friday saturday sunday'.split(' ')
/** Who wants a clip for each day calls them by these. */
const A_DAY =
  /\b(?:(?:one|a (?:clip|video)|1) (?:a|per|each|every|for (?:each|every)) (?:week)?day|(?:each|every) (?:week)?day of the week|for (?:the|my|our|this|next) (?:\w+ )?week)\b/i
const CLIP = '(?:one|clip|video|story)'
/** "Wednesday's too sad", "the Friday one", but not "post it on Friday" */
const DAY = new RegExp(
  String.raw`(?<!\b(?:on|by|until|till|from|before|after|for|since|next|last|every|this|an?|one) )\b(?:the )?(?<day>${DAYS.join('|')})(?:(?:['’]s)? ${CLIP}\b|(?<is>['’]s\b)|\b)`,
  'gi',
)

/** A message with the clips by their numbers that it calls by the days for which they were asked */
export function withDaysNumbered(text: string, wish: Wish): string {
  const count = thereIn(wish)?.results?.projectIds.length ?? wish.count ?? 0
  if (count > DAYS.length || !A_DAY.test(wish.request)) return text
  return text.replace(DAY, (words, ...found) => {
    const { day, is } = found.at(-1) as { day: string; is?: string }
    const place = DAYS.indexOf(day.toLowerCase())
    return place < count ? `${clipsNumbered([place])}${is ? ' is' : ''}` : words
  })
}
