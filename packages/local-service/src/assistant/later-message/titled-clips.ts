import { isLength, type MarkedPassage, type Reading } from '../../requests/index.ts'
import { placesAbout, tellingIn } from '../named-clips.ts'
import type { PresentPlan } from './present.ts'

/** "Another version of the first one" is that one, and no other moment. */
export const VERSION =
  /\b(?:an?|another|second|third|further|extra|additional) (?:[\w:]+ )?(?:version|copy)\b/i

const isClip = ({ mark }: MarkedPassage): boolean => mark === 'results' || mark === 'kept'

const AND = /^(?:\s*(?:,|&|\+|and))+\s*$/i

/** "1 and 2 also in wide": a number that stands in a row with that of a clip names one, and counts none. */
function withRows(said: Reading): Reading {
  const { text, acts, passages } = said
  const isInRow = ({ mark, text: words, start }: MarkedPassage): boolean =>
    mark === 'further' &&
    /^\d+$/.test(words) &&
    passages.some(
      (other) => isClip(other) && AND.test(text.slice(start + words.length, other.start)),
    )
  if (!passages.some(isInRow)) return said
  const named = passages.map((each) =>
    isInRow(each) ? { ...each, mark: 'results' as const } : each,
  )
  const isMore = named.some(({ mark }) => mark === 'further')
  const asChange = acts.map((act) => (act === 'more' ? 'change' : act))
  return { ...said, passages: named, acts: isMore ? acts : [...new Set(asChange)] }
}

/** "Only the last" and "one" may be marked apart. */
const joinedIn = ({ text, passages }: Reading): MarkedPassage[] =>
  passages.reduceRight<MarkedPassage[]>((later, each) => {
    const [next, ...others] = later
    const isParted =
      next && [each, next].every(isClip) && next.start === each.start + each.text.length + 1
    if (!isParted) return [each, ...later]
    return [
      { ...next, start: each.start, text: text.slice(each.start, next.start + next.text.length) },
      ...others,
    ]
  }, [])

/** "The funny one", but not "that one" */
const CALLED = /\b(?:the|that) (?:[\p{L}'’-]+ ){1,3}one\b/iu

const FINE =
  /^(?:['’]s| is| are|:)? (?:just |really |already )?(?:fine|good|great|ok(?:ay)?|perfect|lovely)\b/i

/** Clips that somebody names though nothing marks it: by their titles as they stand there, or by what they are like. */
function unmarkedIn({ text, passages, acts }: Reading, titles: string[]): MarkedPassage[] {
  const isMarked = acts.includes('more') || passages.some((each) => !isLength(each))
  const [like = ''] = isMarked ? [] : (CALLED.exec(text) ?? [])
  return [...titles, tellingIn(like).length > 0 ? like : ''].flatMap((name) => {
    const words = name.toLowerCase()
    const start = text.toLowerCase().indexOf(words)
    const isMarked = passages.some((each) => each.text.toLowerCase().includes(words))
    if (!name || start < 0 || isMarked) return []
    const mark = FINE.test(text.slice(start + name.length)) ? 'kept' : 'results'
    return { mark, text: name, start, likelihood: 1, contrary: 0 }
  })
}

/** "The moose and the helicopter": of several stories, one that a clip tells already stays as that clip. */
function withStoriesThere(said: Reading, { isThere }: PresentPlan): Reading {
  const { acts, passages } = said
  const isMore = acts.includes('more')
  const wanted = passages.filter(({ mark }) => mark === 'wanted')
  if (wanted.length < 2 || !(isMore || acts.includes('others'))) return said
  const there = wanted.filter(({ text }) => isThere(text, isMore))
  if (there.length === wanted.length) return said
  const asKept = (each: MarkedPassage): MarkedPassage =>
    there.includes(each) ? { ...each, mark: 'kept' } : each
  return { ...said, passages: passages.map(asKept) }
}

/**
 * "The tandem in widescreen", "the kebab has to go", "rather the cheese than the kebab": what a finished
 * clip is called by is that clip, and no topic.
 */
export function withNamedClips(read: Reading, plan: PresentPlan): Reading {
  const { present, titles } = plan
  if (present.state !== 'made') return read
  const said = withStoriesThere(withRows(read), plan)
  const { acts, looks } = said
  if (titles.length < 2) return { ...said, passages: joinedIn(said) }
  const marked = [...joinedIn(said), ...unmarkedIn(said, titles)]
  const isOfLook = (looks.aspect ?? looks.length) !== undefined || marked.some(isLength)
  const clips = marked.filter(({ mark }) => mark === 'results')
  if (isOfLook && clips.length > 0 && VERSION.test(said.text))
    return {
      ...said,
      acts: ['change'],
      subjects: [],
      passages: [...clips, ...marked.filter(isLength)],
    }
  // "The toast again, but tall"
  const isOfOthers = acts.includes('others') && !(isOfLook && /\bagain\b/i.test(said.text))
  const isName = ({ mark, text }: MarkedPassage): boolean =>
    (mark === 'unwanted' || (mark === 'wanted' && isOfLook && !isOfOthers)) &&
    placesAbout(text, plan).length === 1
  const all = marked.map((each) => (isName(each) ? { ...each, mark: 'results' as const } : each))
  const isOfClips = all.every(({ mark }) => mark === 'results')
  const isOut = isOfClips && !isOfOthers && !isOfLook
  // What is to stay out of clips may be said in one of them.
  const isNamed = marked.some(isName) && (isOfClips || isOfOthers || isOfLook)
  if (acts.includes('more') || !isNamed) return { ...said, passages: marked }
  const out = isOut && ({ acts: ['tool'], subjects: ['delete'] } satisfies Partial<Reading>)
  const isAgain = acts.includes('others') && !isOfOthers && { acts: ['change' as const] }
  return { ...said, passages: all, struck: [], ...out, ...isAgain }
}
