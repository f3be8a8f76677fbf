import { greetingOf } from '@kavrix/meaning'

type Told = { text: string }[]

/** From which odds on the first and the last story of a film may be a greeting, and surely are one */
const ODDS = { likely: { first: -1.8, last: -1.4 }, sure: { first: -1.3, last: -1.3 } }

/** Whether one of the stories of a film, by its place, only welcomes people or takes leave of them */
export function isGreeting(
  story: Told,
  { place, stories }: { place: number; stories: number },
  how: keyof typeof ODDS,
): boolean {
  const edge = place === 0 ? 'first' : place === stories - 1 ? 'last' : undefined
  // What is all that a film tells is told for its own sake.
  if (!edge || stories < 3) return false
  return greetingOf(story.map(({ text }) => text)) > ODDS[how][edge]
}
