import { tellingStemsIn } from '../../english/words.ts'

/** The end of a film near which something is told; alone, that is all that is said of it. */
export type NearEnd = { end: 'first' | 'last'; isAlone?: true }

const PIECE = '(?:part|bit|thing|question|story|scene|moment|words?|lines?)'
const FILM = '(?:film|video|talk|speech|episode|interview|lecture|podcast|webinar|presentation)'
const OF_FILM = `(?! of (?!(?:the |this |my |our )?${FILM}))`
const ENDS = [
  {
    end: 'last',
    names: `end|ending|(?:last|final|closing) ${PIECE}`,
    does: 'ends?|finish(?:es)?|closes?|concludes?',
  },
  {
    end: 'first',
    names: `beginning|start|opening|(?:first|opening) ${PIECE}`,
    does: 'begins?|starts?|opens?',
  },
] as const
const WHOSE =
  '(?:the|an?|his|her|their|my|our|your) (?:(?:very|strong|good|great|nice|perfect|whole) )*'
const NEAR = ENDS.flatMap(({ end, names, does }) => {
  const place = String.raw`,? ?\b(?:(?:right|near|towards?|at|in) )*${WHOSE}(?:${names})\b${OF_FILM}`
  // "How she starts the talk", but not "how she starts the engine"
  const way = String.raw`^(?:how|where|when|the way) (?:I|you|we|she|he|they|the ${FILM}) (?:${does})(?: (?:it|off|up|out))?(?: (?:the|this|that|his|her|their|my|your) ${FILM})?$`
  return [place, way].map((words) => [end, new RegExp(words, 'i')] as const)
})

/** "The toast at the end" is about the toast, and told near the end. */
export function nearEndIn(phrase: string): { near?: NearEnd; rest: string } {
  const [end, place] = NEAR.find(([, words]) => words.test(phrase)) ?? []
  if (!end) return { rest: phrase }
  const rest = phrase.replace(place!, ' ').trim()
  const isAlone = tellingStemsIn(rest).length === 0
  return isAlone ? { near: { end, isAlone }, rest: phrase } : { near: { end }, rest }
}
