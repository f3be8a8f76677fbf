/*
 * Fills joined clips whose stories are still to be found. For each clip the sought joins become an
 * order for separate new clips, fittedPlan carries it out, and the moments that come back are
 * dealt out to the joins that wanted them. The results then take the places of those joins, while
 * the others stay as they are. Clips are handled one after another, because a later one may have
 * to avoid what an earlier one has found.
 */
import { doOverlap } from '../../choosing/index.ts'
import type { Meanings } from '../../meaning/likely-passages.ts'
import {
  type PlanLine,
  sharesOf,
  topicNamed,
  topicOf,
  withPlanLines,
} from '../../requests/index.ts'
import type { Brief, JoinedClip, PlannedClip, ToldStory } from '../brief.ts'
import type { Moment } from '../clips/moment.ts'
import { fittedPlan, type Foreseen, type Known } from './fitted-plan.ts'
import { foreseenOf } from './foreseen-results.ts'
import { missingTold } from './missing-told.ts'

type Sought = JoinedClip & { sought: number }
const isSought = (clip: JoinedClip): clip is Sought => clip.sought !== undefined

/** What nobody has found yet by its name */
const namedIn = (sought: Sought[]): Sought[] =>
  sought.filter(({ title, parts }) => title && parts.length === 0)

/** The order for as many new clips as there are stories to look for */
function briefFor(brief: Brief, sought: Sought[], others: JoinedClip[]): Brief {
  // One join for the roof and an untitled one for 3 stories make 4 outputs, but only the roof gets
  // a line of its own.
  const outputs = sought.reduce((sum, { sought: count }) => sum + count, 0)
  const shares = namedIn(sought).map(({ title, sought: count }): PlanLine => {
    return ['Some about', `${count} × ${title}`]
  })
  // A join that has a part already is asked for by that part, so namedIn leaves it out of the
  // lines above.
  const shows = sought.flatMap(({ parts: [story] }): ToldStory[] =>
    story ? [{ ...story, title: '', score: null, isMeant: true }] : [],
  )
  return {
    ...brief,
    goal: 'CLIPS',
    request: withPlanLines(`${outputs} clips`, [['About', 'anything'], ...shares]),
    outputs,
    isCountOpen: false,
    clips: undefined,
    results: undefined,
    shows,
    // No story is told twice in one clip.
    refused: [
      ...others.flatMap(({ parts }) => parts),
      ...sought.flatMap(({ without = [] }) => without),
    ],
  }
}

/** What was found for each thing that was looked for; the strongest of several come as they do in their film. */
function foundFor(
  sought: Sought[],
  moments: Moment[],
  brief: Brief,
): Map<JoinedClip, JoinedClip[]> {
  const left = [...moments]
  // What is taken leaves the common list, so no moment goes to two joins. The filter gives a new
  // array, which keeps the splicing from disturbing the walk.
  const take = (isMeant: (moment: Moment) => boolean, count: number): Moment[] =>
    left
      .filter(isMeant)
      .slice(0, count)
      .map((moment) => left.splice(left.indexOf(moment), 1)[0]!)
  const isAbout = ({ title, parts: [story], sought: count }: Sought) => {
    // The title goes through the same steps as a line of the order, so that its phrase can be
    // compared with the topics of a moment.
    const phrase = title && topicOf(sharesOf([{ ...topicNamed(title), count }], count)[0]!)?.phrase
    // A known story is matched by film and overlap. Without a title there is no phrase, and any
    // moment will do.
    return ({ topics, source, ...moment }: Moment): boolean =>
      story
        ? story.mediaId === source.mediaId && doOverlap(story, moment)
        : !phrase || topics?.includes(phrase) === true
  }
  const films = brief.media
  const inFilm = (one: Moment, other: Moment): number =>
    films.indexOf(one.source.mediaId) - films.indexOf(other.source.mediaId) ||
    one.startMs - other.startMs
  // What may be any story leaves those that are named to their names.
  const named = sought.toSorted(
    (one, other) => Number(one.title === '') - Number(other.title === ''),
  )
  return new Map(
    named.map((each) => {
      // The count is cut off in the order of the moments given, and only then are they sorted by
      // film and time.
      const own = take(isAbout(each), each.sought).toSorted(inFilm)
      return [
        each,
        own.map((moment) => ({ title: moment.title, parts: foreseenOf(moment, brief).parts })),
      ]
    }),
  )
}

type Found = Pick<Foreseen, 'remarks' | 'nothing'> & { clip?: PlannedClip }

async function withFound(
  brief: Brief,
  clip: PlannedClip,
  before: JoinedClip[],
  known: Known,
  meanings: Meanings,
): Promise<Found> {
  const { joins = [] } = clip
  const sought = joins.filter(isSought)
  if (sought.length === 0) return { clip, remarks: [] }
  const isOther = sought.some((each) => each.isOther)
  const others = joins.filter((each) => !isSought(each))
  const ordered = briefFor(brief, sought, isOther ? [...others, ...before] : others)
  const named = { topic: true, place: false, wanted: namedIn(sought).map(({ title }) => title) }
  // With nothing taken, missingTold can't answer that a story is in a finished clip; it is told as
  // missing from this one.
  const own = { ...known, shown: undefined, taken: [], named }
  const { moments, remarks, nothing } = await fittedPlan(ordered, own, meanings)
  const found = foundFor(sought, nothing ? [] : moments, brief)
  const missing = missingTold({ ...own, ordered, moments: nothing ? [] : moments })
  // The map is keyed by the join objects themselves. A sought join with no find has an empty list
  // and vanishes, while one that wasn't sought has no entry and stays.
  const next = joins.flatMap((each) => found.get(each) ?? each)
  return {
    clip: next.length > 0 ? { ...clip, joins: next } : undefined,
    remarks: nothing ? [nothing.text] : [...missing, ...remarks],
    nothing,
  }
}

/**
 * A plan with all stories that it puts together, found as those of its new clips are. One for which there are none goes;
 * `nothing` tells why, where nothing else is planned.
 */
export async function withStoriesSought(
  brief: Brief,
  known: Known,
  meanings: Meanings,
): Promise<Pick<Foreseen, 'brief' | 'remarks' | 'nothing'>> {
  const { clips } = brief
  if (!clips?.some(({ joins }) => joins?.some(isSought))) return { brief, remarks: [] }
  const found: Found[] = []
  // Parts shown in a summary count as told before, but only for joins marked isOther.
  const shown = { title: '', parts: known.taken.filter(({ isOfSummary }) => isOfSummary) }
  for (const clip of clips) {
    const before = [shown, ...found.flatMap((each) => each.clip?.joins ?? [])]
    // Awaited in turn, so that the next clip's list of earlier joins is complete.
    found.push(await withFound(brief, clip, before, known, meanings))
  }
  const left = found.flatMap(({ clip }) => clip ?? [])
  // Outputs drop by the clips that went: 3 outputs with one of two clips gone leave 2.
  const outputs = brief.outputs - (clips.length - left.length)
  const remarks = found.flatMap((each) => each.remarks)
  const nothing = outputs === 0 ? found.find((each) => each.nothing)?.nothing : undefined
  return { brief: { ...brief, clips: left, outputs }, remarks, nothing }
}
