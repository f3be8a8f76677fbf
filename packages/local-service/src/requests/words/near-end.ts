import { tellingStemsIn } from '../../english/words.ts'

/** The end of a film near which something is told; alone, that is all that is said of it. */
export type NearEnd = { end: 'first' | 'last'; isAlone?: true }

const PIECE = '(?:part|bit|thing|question|story|scene|moment|words?|lines?)'
const OF_FILM =
  '(?! of (?!(?:the |this |my |our )?(?:film|video|talk|speech|episode|interview|lecture)))'
const ENDS = [
  ['last', `end|ending|(?:last|final|closing) ${PIECE}`],
  ['first', `beginning|start|(?:first|opening) ${PIECE}`],
] as const
const NEAR = ENDS.map(([end, names]) => {
  const place = String.raw`,? ?\b(?:(?:right|near|towards?|at|in) )*the (?:very )?(?:${names})\b${OF_FILM}`
  return [end, new RegExp(place, 'i')] as const
})

/** "The toast at the end" is about the toast, and told near the end. */
export function nearEndIn(phrase: string): { near?: NearEnd; rest: string } {
  const [end, place] = NEAR.find(([, words]) => words.test(phrase)) ?? []
  if (!end) return { rest: phrase }
  const rest = phrase.replace(place!, ' ').trim()
  const isAlone = tellingStemsIn(rest).length === 0
  return isAlone ? { near: { end, isAlone }, rest: phrase } : { near: { end }, rest }
}
