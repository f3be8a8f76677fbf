import { doOverlap, type Part } from '../../../choosing/index.ts'
import { countNamed, messageLineOf, shapesOfEachIn } from '../../../requests/index.ts'
import type { ToldStory } from '../../../runs/brief.ts'
import { rangeOf, type ShownPart } from '../../../runs/record/taken.ts'
import { asClips } from '../clips-first.ts'
import { isPutTogether, storiesShownIn } from '../clips-together/put-together.ts'
import { wishWith } from '../clips-wanted/plan-wanted.ts'
import type { Entry } from '../clips-wanted/there/planned-clips.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { placesTelling } from '../named-clips/clips-about.ts'
import { formOf, type Wish } from '../wish.ts'

const IT = String.raw`(?:it|them|['’]?em|that|this|those|these|the (?:long|joined|combined|merged|big) (?:one|clip|video|vid))`
const NUMBER = String.raw`(?:two|three|four|five|six|\d+)`
const CLIPS = '(?:clips|videos|vids)'
/** "Split them up again", "these three stories as single clips, too" */
export const APART = new RegExp(
  String.raw`\b(?:(?:separate|single|individual) ${CLIPS} (?:out )?of (?:it|them|that)\b|(?:split|break|chop) ${IT}(?: back| all)? up\b|(?:split|break|pull|take) ${IT}(?: back| all)? apart\b|split ${IT}(?: back)? into\b|(?:these|those|(?:the|its) same|its)(?: same)? (?:${NUMBER} )?(?:stories|parts|pieces|bits|moments)\b[^.!?]*\b(?:(?:as|into) (?:\p{L}+ )?(?:single|separate|individual|own)\b|on their own\b|one by one\b|separately\b))`,
  'iu',
)
const COUNTED = new RegExp(String.raw`\b${NUMBER} (?:\p{L}+ )?(?:stories|parts|${CLIPS})\b`, 'iu')

/** What a clip shows of a story, as a clip of its own */
export const toldAlone = (parts: ShownPart[], title: string): ToldStory => ({
  ...rangeOf(parts),
  title,
  score: null,
  parts: parts.map(({ startMs, endMs }) => ({ startMs, endMs })),
  isExact: true,
})

/** The stories that a clip shows one after the other: a summary has only lines of each. */
function storiesIn(id: string, facts: Facts): ToldStory[] {
  const shown = facts.shownIn(id)
  if (isPutTogether(id, facts))
    return storiesShownIn(shown, facts).map((own) =>
      toldAlone(own, facts.titleWithin(rangeOf(own))),
    )
  const isShown = (story: Part): boolean =>
    shown.some((part) => part.mediaId === story.mediaId && doOverlap(part, story))
  return facts
    .storiesTold()
    .filter(isShown)
    .map((story) => ({ ...story, title: facts.titleWithin(story), score: null }))
}

/** The clip of several stories of which a message may speak: the one that came last, or the only one */
function severalIn({ results, newest = [] }: Wish, facts: Facts): string | undefined {
  const { projectIds } = results!
  const joined = projectIds.filter((id) => isPutTogether(id, facts))
  const last = joined.findLast((id) => newest.includes(id))
  return last ?? (joined.length > 1 ? undefined : joined[0])
}

/**
 * What a message makes that wants each story of a clip that shows several as a clip of its own: a plan for those that have
 * none. Nothing where it names some of them, or counts others.
 */
export function wishOfPartsAsClips(given: Wish, message: string, facts: Facts): Wish | undefined {
  const text = messageLineOf(message)
  if (!given.isDone || !given.results || given.baseProject || !APART.test(text)) return undefined
  const isSummary = formOf(given) === 'summary' && given.results.projectIds.length === 1
  if (!isSummary && formOf(given) !== 'clips') return undefined
  const there = { ...(isSummary ? asClips(given) : given), clips: undefined, options: undefined }
  const { projectIds, shapes } = there.results!
  const id = isSummary ? projectIds[0] : severalIn(there, facts)
  const stories = id ? storiesIn(id, facts) : []
  const [counted] = COUNTED.exec(text) ?? []
  const isCounted = (countNamed(counted ?? '') ?? stories.length) === stories.length
  const isNaming = placesTelling(text, { titles: stories.map(({ title }) => title) }).length > 0
  if (!id || stories.length < 2 || !isCounted || isNaming) return undefined
  const singles = projectIds.filter((each) => each !== id && !isPutTogether(each, facts))
  const hasClip = (story: Part): boolean =>
    singles.some((each) =>
      facts.shownIn(each).some((part) => part.mediaId === story.mediaId && doOverlap(part, story)),
    )
  const read = changedWish(there, text, facts).latest!
  // Nobody has to do by hand what the plan does.
  const latest = { ...read, said: { ...read.said, subjects: [] } }
  const { aspect: said } = latest.said.looks
  const own = shapes[projectIds.indexOf(id)]!
  const ofEach = shapesOfEachIn(text)
  const aspects = ofEach.length > 0 ? ofEach : [said && said !== 'own' ? said : own]
  const news = stories
    .filter((story) => !hasClip(story))
    .flatMap((told) =>
      aspects.map((aspect): Entry => ({ becomes: 'new', told, aspect, isAsLong: true })),
    )
  if (news.length === 0) return undefined
  const kept = projectIds.map((projectId): Entry => ({ projectId, becomes: 'kept' }))
  return wishWith(there, [...kept, ...news], [], latest, facts)
}
