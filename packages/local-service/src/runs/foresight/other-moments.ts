import type { ForeseenResult } from '@kavrix/service-records'

import { doMeet, offeredPartsIn, type Part, speechIn, wordsWithin } from '../../choosing/index.ts'
import { subjectsOf } from '../../english/subjects.ts'
import { type HeardVideo, wordsIn } from '../../media/heard-video.ts'
import { aspectOf } from '../../projects/clip-document.ts'
import type { StoredProject } from '../../projects/stored-project.ts'
import { askedOf, type PlanLine, withPlanLines } from '../../requests/index.ts'
import type { Brief } from '../brief.ts'
import { momentsFor } from '../choice/moments.ts'
import { type Moment, shownMsOf, storyTakenBy } from '../clips/moment.ts'
import { filmFor } from '../film/run-film.ts'
import { isJoined, rangeOf, type Taken, takenOf } from '../record/taken.ts'
import { foreseenOf } from './foreseen-results.ts'
import { sureWishesOf } from './sure-wishes.ts'

/** As many as somebody looks through */
const MOST = 24
/** A last "good night" is no clip. */
const SHORTEST_MS = 6_000

type Known = {
  /** Those of the plan first */
  videos: HeardVideo[]
  taken: Taken[]
  moments: Moment[]
  /** The stories that it was asked for */
  asked: Part[]
}

const storiesIn = (videos: HeardVideo[]): Part[] =>
  videos.flatMap((video) =>
    offeredPartsIn(speechIn({ videos, barred: [] }, video), video.source.mediaId),
  )

const isShownIn = (story: Part, shown: Part[]): boolean => shown.some((each) => doMeet(each, story))

/** Whether the clips of a plan tell a story each: a summary and a teaser show something of many. */
const areOfStories = ({ goal, request }: Brief): boolean =>
  goal === 'CLIPS' && !askedOf(request).isSummary

/** Stories as a plan would show each of them, the strongest first */
function momentsTelling(stories: Part[], brief: Brief, videos: HeardVideo[]): ForeseenResult[] {
  if (stories.length === 0) return []
  const isOfClips = areOfStories(brief)
  const ofEach: Brief = {
    ...brief,
    goal: 'CLIPS',
    request: withPlanLines(brief.request, [
      ...(isOfClips ? [] : [['As', 'clips'] satisfies PlanLine]),
      ['About', 'anything'],
    ]),
    outputs: stories.length,
    clips: undefined,
    refused: undefined,
    shows: stories.map((story) => ({ ...story, title: '', score: null, isMeant: true })),
  }
  return momentsFor(ofEach, filmFor(ofEach, videos))
    .filter((moment) => shownMsOf(moment) >= SHORTEST_MS)
    .toSorted((one, other) => (other.score ?? 0) - (one.score ?? 0))
    .map((moment) => foreseenOf(moment, brief))
}

/**
 * As many as somebody looks through: what was asked for, and then as much of each film, the strongest of it. They stand as
 * they are told, film after film.
 */
function asLookedThrough(
  moments: ForeseenResult[],
  { videos, asked }: Pick<Known, 'videos' | 'asked'>,
): ForeseenResult[] {
  const films = videos.map(({ source }) => source.mediaId)
  const counts = new Map<string, number>()
  const listed = moments.map((moment) => {
    const { mediaId, startMs, endMs } = rangeOf(moment.parts)
    const rank = counts.get(mediaId) ?? 0
    counts.set(mediaId, rank + 1)
    const isOther = !isShownIn({ mediaId, startMs, endMs }, asked)
    return { moment, group: Number(isOther), rank, film: films.indexOf(mediaId), startMs }
  })
  return listed
    .toSorted((one, other) => one.group - other.group || one.rank - other.rank)
    .slice(0, MOST)
    .toSorted(
      (one, other) =>
        one.group - other.group || one.film - other.film || one.startMs - other.startMs,
    )
    .map(({ moment }) => moment)
}

/**
 * What new clips may show instead of those of a plan or beside them, each as it would be made, what was asked for first.
 * Nothing where nobody chooses among moments: for a summary, or where nobody speaks.
 */
export function otherMomentsFor(
  brief: Brief,
  { videos, taken, moments, asked }: Known,
): ForeseenResult[] | undefined {
  const isOfMoments = areOfStories(brief) && videos.some(({ hearing }) => hearing.kind === 'heard')
  if (!isOfMoments) return undefined
  const joined = moments.flatMap(({ sequels = [] }) =>
    isJoined(sequels) ? sequels.map(takenOf) : [],
  )
  // What is one of many in a clip may have one of its own.
  const alone = taken.filter(({ isOfSummary }) => !isOfSummary)
  const shown: Part[] = [...alone, ...moments.map(storyTakenBy), ...joined]
  const free = storiesIn(videos).filter((story) => !isShownIn(story, shown))
  return asLookedThrough(momentsTelling(free, brief, videos), { videos, asked })
}

/** A finished clip just as it is */
const asFinished = (project: StoredProject, taken: Taken[]): ForeseenResult[] => {
  const { projectId, title } = project
  const parts = taken
    .filter((each) => each.projectId === projectId)
    .map(({ mediaId, startMs, endMs, isCut, isJoint }) => ({
      mediaId,
      startMs,
      endMs,
      ...(isCut && { isCut }),
      ...(isJoint && { isJoint }),
    }))
  const name = title ?? ''
  const own = { title: name, headline: name, score: null, aspect: aspectOf(project), projectId }
  return parts.length > 0 ? [{ ...own, parts }] : []
}

/**
 * What a card may still need beside all that its plan lists. It puts behind a clip the finished ones, and the stories that
 * were taken out, that a clip has shown which is gone, or that only clips tell which are put together; and it has those from
 * before come back in another shape.
 */
export function furtherFor(
  plan: Brief,
  { videos, taken, asked, projects }: Omit<Known, 'moments'> & { projects: StoredProject[] },
): ForeseenResult[] {
  const { clips = [], results = [], others, refused = [] } = plan
  const finished = projects
    .filter((project) => clips.some(({ projectId }) => projectId === project.projectId))
    .flatMap((project) => asFinished(project, taken))
  const former = projects
    .filter(({ projectId: id }) => clips.every(({ projectId }) => projectId !== id))
    .flatMap((project) => asFinished(project, taken))
    .slice(-MOST)
  const listed = [...results.filter(({ projectId }) => !projectId), ...(others ?? []), ...finished]
  const told = listed.flatMap(({ parts }) => (isJoined(parts) ? [] : rangeOf(parts)))
  const known = [...taken, ...refused, ...results.flatMap(({ parts }) => parts)]
  const stories = storiesIn(videos).filter(
    (story) => (!others || isShownIn(story, known)) && !isShownIn(story, told),
  )
  const open = asLookedThrough(momentsTelling(stories, plan, videos), { videos, asked })
  return [...finished, ...former, ...open]
}

/** What a card lists to choose from is told apart by what each is about, and was asked for. */
export function withSubjects(
  results: ForeseenResult[],
  others: ForeseenResult[] | undefined,
  videos: HeardVideo[],
): Pick<Brief, 'results' | 'others'> {
  if (!others) return { results }
  const listed = [...results.filter(({ projectId }) => !projectId), ...others]
  const saidIn = ({ parts }: ForeseenResult): string =>
    parts
      .flatMap((part) =>
        videos.flatMap((video) =>
          video.source.mediaId === part.mediaId ? wordsWithin(wordsIn(video), part) : [],
        ),
      )
      .map(({ text }) => text)
      .join(' ')
  const said = listed.map(saidIn)
  const subjects = subjectsOf(said)
  const wishes = sureWishesOf(listed, said)
  const told = (result: ForeseenResult): ForeseenResult => {
    const at = listed.indexOf(result)
    return at < 0 ? result : { ...result, subjects: subjects[at], wishes: wishes[at] }
  }
  return { results: results.map(told), others: others.map(told) }
}
