import { type ClipSentence, sharesSaid } from '../../../../choosing/index.ts'

/** "The free breakfast" is told by "breakfast" alone. */
const LEAST_SAID = 0.4

/** Which sentences are named, by their places: for each name the one that says most of it */
export const placesNamedBy = (named: string[], sentences: ClipSentence[]): number[] => [
  ...new Set(
    named.flatMap((words) => {
      const shares = sharesSaid(words, sentences)
      const most = Math.max(...shares)
      return most >= LEAST_SAID ? shares.indexOf(most) : []
    }),
  ),
]

const ONLY = String.raw`\b(?:(?:only|just) (?:really )?(?:keep|need|want|leave)|(?:keep|need|want|leave) (?:only|just)|all (?:i|we) (?:need|want))\b`
/** "I only need the goat and the note": whatever a reader makes of that, none of it is to go. */
export const ONLY_KEPT = new RegExp(ONLY, 'i')
const ONLY_THAT = new RegExp(String.raw`${ONLY}(?: is| are)? ([^.!?;]+)`, 'i')

/** Both stay, and where a network has taken out just these, all others go instead. */
export function withOnlyNamed(places: number[], text: string, sentences: ClipSentence[]): number[] {
  const [, names = ''] = ONLY_THAT.exec(text) ?? []
  const named = placesNamedBy(names.split(/,| and /), sentences).filter(
    (at) => sentences[at]!.isShown,
  )
  if (named.every((at) => places.includes(at))) return places
  const isOpposite = !named.some((at) => places.includes(at))
  return [...sentences.keys()].filter(
    (at) => named.includes(at) || (sentences[at]!.isShown && places.includes(at) !== isOpposite),
  )
}
