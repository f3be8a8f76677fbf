import { isLength, type MarkedPassage, type Reading } from '../../requests/index.ts'
import type { PresentPlan } from './present.ts'

/** "The", "the one about": the beginning of a name */
const OPEN = /^(?:the|an?|my|your)$|^(?:the|that) (?:ones?|clips?) (?:about|with|where|on|from)$/i

/** A name may be marked in two pieces, of which the first tells what becomes of it. */
const joinedIn = ({ text, passages }: Reading): MarkedPassage[] =>
  passages.reduceRight<MarkedPassage[]>((later, each) => {
    const [next, ...others] = later
    if (!OPEN.test(each.text)) return [each, ...later]
    if (next?.start !== each.start + each.text.length + 1)
      return each.mark === 'kept' ? later : [each, ...later]
    const words = text.slice(each.start, next.start + next.text.length)
    return [{ ...each, text: words }, ...others]
  }, [])

/** Whoever writes a title as it stands there names that clip. */
const titledIn = ({ text, passages }: Reading, titles: string[]): MarkedPassage[] =>
  titles.flatMap((title) => {
    const start = text.toLowerCase().indexOf(title.toLowerCase())
    const isMarked = passages.some((each) => each.text.toLowerCase().includes(title.toLowerCase()))
    if (!title || start < 0 || isMarked) return []
    return { mark: 'results', text: title, start, likelihood: 1, contrary: 0 }
  })

/**
 * "The tandem in widescreen", "the kebab has to go", "rather the cheese than the kebab": what a finished
 * clip is called by is that clip, and no topic.
 */
export function withNamedClips(said: Reading, { present, titles, called }: PresentPlan): Reading {
  const { acts, looks } = said
  if (present.state !== 'made' || titles.length < 2) return said
  const marked = [...joinedIn(said), ...titledIn(said, titles)]
  const isOfLook = (looks.aspect ?? looks.length) !== undefined || marked.some(isLength)
  const isOfOthers = acts.includes('others')
  const isName = ({ mark, text }: MarkedPassage): boolean =>
    (mark === 'unwanted' || (mark === 'wanted' && isOfLook && !isOfOthers)) &&
    called(text).length === 1
  if (acts.includes('more') || !marked.some(isName)) return { ...said, passages: marked }
  const passages = marked.map((each) =>
    isName(each) ? { ...each, mark: 'results' as const } : each,
  )
  const isOut = !isOfOthers && !isOfLook && passages.every(({ mark }) => mark === 'results')
  return { ...said, passages, struck: [], ...(isOut && { acts: ['tool'], subjects: ['delete'] }) }
}
