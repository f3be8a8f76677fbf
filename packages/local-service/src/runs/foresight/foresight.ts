import { type ForeseenResult, inOwnTitles } from '@kavrix/service-records'

import type { Part } from '../../choosing/index.ts'
import type { Meanings } from '../../meaning/likely-passages.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import type { ProjectShelf } from '../../projects/project-shelf.ts'
import type { StoredProject } from '../../projects/stored-project.ts'
import { askedOf } from '../../requests/index.ts'
import type { Named } from '../asked/named.ts'
import { withParted } from '../asked/parted-topics.ts'
import { inFull } from '../asked/told-in-full.ts'
import type { Brief, PlannedClip } from '../brief.ts'
import { withTitlesCounted } from '../clips/counted-titles.ts'
import { contentOf, type Moment } from '../clips/moment.ts'
import type { ChangedClips } from '../record/changed-clips.ts'
import type { Delivered } from '../record/delivered.ts'
import type { Taken } from '../record/taken.ts'
import { storiesAskedFor } from './asked-stories.ts'
import { withStories } from './clip-stories.ts'
import { fittedPlan, type Foreseen } from './fitted-plan.ts'
import { foreseenOf, momentForeseen, newStoriesIn, resultsForeseenIn } from './foreseen-results.ts'
import { type HearingsOf, joiningResultsFor, videosToChoose } from './joining-clips.ts'
import { madeOnce } from './made-once.ts'
import { missingTold } from './missing-told.ts'
import { withCount } from './open-count.ts'
import { furtherFor, otherMomentsFor, withSubjects } from './other-moments.ts'
import { withStoriesSought } from './stories-sought.ts'

type Collaborators = {
  deliveredIn: Delivered
  changedClipsOf: ChangedClips
  meanings: Meanings
  projects: Pick<ProjectShelf, 'allOf'>
  hearingsOf: HearingsOf
}
type Order = {
  userId: string
  conversationId: string
  brief: Brief
  /** All films that a card may offer something of */
  films?: string[]
}

/** What a plan does with clips, as it turned out: one of which nothing may be shown gives way to a new one. */
function clipsAsFound({ clips }: Brief, moments: Moment[]): Brief['clips'] {
  const left = [...moments]
  return clips?.map(({ isAgain: _untilFound, ...clip }): PlannedClip => {
    const { projectId, becomes, isBeside } = clip
    const at = left.findIndex((moment) => moment.projectId === projectId)
    if (becomes !== 'changed') return clip
    if (at >= 0) left.splice(at, 1)
    return at >= 0 ? clip : { projectId, becomes: isBeside ? 'kept' : 'replaced' }
  })
}

/** What was told of a clip that is there holds, whatever else its card asks for since. */
function withTold(results: ForeseenResult[], { results: told = [] }: Brief): ForeseenResult[] {
  const isSame = (one: ForeseenResult, other: ForeseenResult): boolean =>
    one.projectId === other.projectId && one.aspect === other.aspect
  return results.map((result) => {
    return (result.projectId && told.find((each) => isSame(each, result))) || result
  })
}

type Found = Brief & { results: ForeseenResult[] }

/** A plan with what its results show, in the order in which its card tells its clips */
function withResults({ brief, moments }: Foreseen, before: Brief): Found {
  const found = moments.map((moment) => foreseenOf(moment, brief))
  const next = {
    ...brief,
    clips: clipsAsFound(brief, moments),
    shows: undefined,
    results: withTold(found, before),
  }
  const results = resultsForeseenIn(next)
  return results ? madeOnce({ ...next, results }) : next
}

/** A plan with all that its card lists to choose from */
function withChoice(
  plan: Found,
  shown: {
    videos: HeardVideo[]
    taken: Taken[]
    moments: Moment[]
    asked: Part[]
    projects: StoredProject[]
  },
): Brief {
  const { videos } = shown
  const asked = askedOf(plan.request)
  const others = otherMomentsFor(plan, shown)
  const listed = { ...plan, ...withSubjects(plan.results, others, videos) }
  const further = furtherFor(listed, shown)
  return withStories({ ...listed, others: listed.others ?? [], further }, { ...shown, asked })
}

/**
 * What comes of a plan. It is looked up once, before it is shown: from then on its results are those that
 * were told, unless its card asks for something else.
 */
export function createForesight(collaborators: Collaborators) {
  const { deliveredIn, changedClipsOf, meanings, projects, hearingsOf } = collaborators

  /** A plan as it turned out, with all that its card lists to choose from */
  const withCard = async (
    order: Order,
    plan: Foreseen,
    videos: HeardVideo[],
  ): Promise<Foreseen> => {
    const { userId, conversationId, films = [] } = order
    const sources = videos.map(({ source }) => source)
    const own = projects.allOf(userId)
    const found = withResults(plan, order.brief)
    const next = { ...found, results: inOwnTitles(found.results, own) }
    const moments = next.results.flatMap((each) => momentForeseen(each, sources))
    const taken = deliveredIn(conversationId)
    const all = videosToChoose(next, { videos, taken, films, hearingsOf })
    const joining = joiningResultsFor(next, {
      videos: all,
      projects: own,
      shownFor: (joined) => changedClipsOf(userId, conversationId, joined),
    })
    const choice = { ...next, joining: joining && inOwnTitles(joining, own) }
    const asked = await storiesAskedFor(next, all, meanings)
    const listed = withChoice(choice, { videos: all, taken, moments, asked, projects: own })
    return { ...plan, moments, brief: listed }
  }

  return async (order: Order, videos: HeardVideo[], named?: Named): Promise<Foreseen> => {
    const { userId, conversationId } = order
    const sources = videos.map(({ source }) => source)
    const told = resultsForeseenIn(order.brief)?.flatMap((each) => momentForeseen(each, sources))
    if (told?.length === order.brief.outputs) {
      const asTold = {
        brief: order.brief,
        moments: withTitlesCounted(told, contentOf),
        remarks: [],
      }
      // What only brings clips back, or takes them out, may still be given others.
      return told.length === 0 && named ? withCard(order, asTold, videos) : asTold
    }
    const planned = { ...order.brief, shows: newStoriesIn(order.brief), results: undefined }
    const known = {
      videos,
      taken: deliveredIn(conversationId),
      shown: changedClipsOf(userId, conversationId, planned),
      named: named ?? { topic: true, place: true },
      isShown: named !== undefined || planned.isForeseen === true,
    }
    const sought = await withStoriesSought(planned, known, meanings)
    const { brief } = sought
    if (sought.nothing) return { ...sought, moments: [], remarks: [] }
    const whole = inFull(withParted(brief, videos), videos, named?.descriptions)
    const ordered = await withCount(whole, known, meanings)
    const plan = await fittedPlan(ordered, known, meanings)
    // Of a whole film nothing is chosen: what is cut out of it, its request tells.
    if (brief.goal === 'EDIT') return plan
    const outcome = { ...known, ordered, named: named ?? {}, moments: plan.moments }
    const missing = plan.nothing ? [] : missingTold(outcome)
    const remarks = [...new Set([...sought.remarks, ...missing, ...plan.remarks])]
    return withCard(order, { ...plan, remarks }, videos)
  }
}

export type Foresight = ReturnType<typeof createForesight>
