import { isLength, type MarkedPassage, type Reading } from '../../../requests/index.ts'
import { placesCalled } from '../named-clips/clips-about.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { isLeftAt } from './clip-standing.ts'
import type { PresentPlan } from './present.ts'

/** "Another version of the first one" is that one, and no other moment. */
export const VERSION =
  /\b(?:an?|another|second|third|further|extra|additional) (?:[\w:]+ )?(?:version|copy)\b/i

/** "The funny one", but not "that one" */
const CALLED = /\b(?:the|that) (?:[\p{L}'’-]+ ){1,3}one\b/iu

/**
 * Clips that somebody names though nothing marks it: by their titles as they stand there, by what they were
 * asked for, “for the fair, without the arguing”, or by what they are like.
 */
function unmarkedIn({ text, passages, acts, struck }: Reading, titles: string[]): MarkedPassage[] {
  const isMarked = acts.includes('more') || passages.some((each) => !isLength(each))
  const [like = ''] = isMarked ? [] : (CALLED.exec(text) ?? [])
  return [...titles, ...struck, tellingIn(like).length > 0 ? like : ''].flatMap((name) => {
    const words = name.toLowerCase()
    const start = text.toLowerCase().indexOf(words)
    const isMarked = passages.some((each) => each.text.toLowerCase().includes(words))
    if (!name || start < 0 || isMarked) return []
    const mark = isLeftAt(text, start) ? 'kept' : 'results'
    return { mark, text: name, start, likelihood: 1, contrary: 0 }
  })
}

const ONLY = /\b(?:only|just)\b/i

/** "Only the life stories, please": what some of the clips were asked for or are called by stays, and nothing new is sold for it. */
function keptAlone(said: Reading, { titles, topics }: PresentPlan): Reading | undefined {
  const { text, acts, passages } = said
  const isSaid = acts.includes('others') && ONLY.test(text)
  const asked = passages.flatMap((each) => placesCalled(each.text, { titles, topics }))
  const isOfSome = asked.length > 0 && new Set(asked).size < titles.length
  if (!isSaid || !isOfSome || !passages.every(({ mark }) => mark === 'wanted')) return undefined
  const kept = passages.map((each) => ({ ...each, mark: 'kept' as const }))
  return { ...said, acts: ['tool'], subjects: ['delete'], passages: kept, struck: [] }
}

/**
 * "The tandem in widescreen", "the kebab has to go", "rather the cheese than the kebab": what a finished
 * clip is called by is that clip, and no topic.
 */
export function withNamedClips(said: Reading, plan: PresentPlan): Reading {
  const { present, titles } = plan
  if (present.state !== 'made' || titles.length < 2) return said
  const alone = keptAlone(said, plan)
  if (alone) return alone
  const { acts, looks } = said
  const marked = [...said.passages, ...unmarkedIn(said, titles)]
  const isOfLook = (looks.aspect ?? looks.length) !== undefined || marked.some(isLength)
  const clips = marked.filter(({ mark }) => mark === 'results')
  // "Put them into one video, and a square version too" is said of what is put together.
  const isOfClip = VERSION.test(said.text) && !said.subjects.includes('join')
  if (isOfLook && clips.length > 0 && isOfClip)
    return {
      ...said,
      acts: ['change'],
      subjects: [],
      passages: [...clips, ...marked.filter(isLength)],
    }
  // "The toast again, but tall"
  const isOfOthers = acts.includes('others') && !(isOfLook && /\bagain\b/i.test(said.text))
  // What is only said in a clip may be cut out of it.
  const isName = ({ mark, text }: MarkedPassage): boolean =>
    clips.length === 0 &&
    (mark === 'unwanted' || (mark === 'wanted' && isOfLook && !isOfOthers)) &&
    placesCalled(text, plan).length === 1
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
