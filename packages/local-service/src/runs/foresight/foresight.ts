import type { ForeseenResult } from '@kavrix/service-records'

import type { MessagePart } from '../../assistant/conversation/conversation-shelf.ts'
import { filled, REPLIES } from '../../assistant/replies.ts'
import { offerFor } from '../../assistant/wish/offers/likely-offers.ts'
import { doOverlap, isMentioned, topicSearchIn, wordsWithin } from '../../choosing/index.ts'
import { tellingStemsIn } from '../../english/words.ts'
import type { Meanings } from '../../meaning/likely-passages.ts'
import { type HeardVideo, wordsIn } from '../../media/heard-video.ts'
import type { ProjectShelf } from '../../projects/project-shelf.ts'
import {
  type Asked,
  askedOf,
  type AskedTopic,
  type Place,
  type PlanLine,
  topicNamed,
  topicOf,
  topicsSought,
  withPlanLines,
} from '../../requests/index.ts'
import { askedIn } from '../asked/asked-in.ts'
import { isSpokenOf } from '../asked/films-asked.ts'
import { withParted } from '../asked/parted-topics.ts'
import { type Brief, clipsThat, type PlannedClip } from '../brief.ts'
import { momentsFor } from '../choice/moments.ts'
import { sharesBeside } from '../choice/new-clips.ts'
import type { Moment } from '../clips/moment.ts'
import { isClear, storiesAbout } from '../film/likeness.ts'
import { meantPassagesOf } from '../film/meant-passages.ts'
import { untoldQuestionsIn } from '../film/questions.ts'
import { filmFor, type RunFilm } from '../film/run-film.ts'
import { sharesFor } from '../film/told-topics.ts'
import type { ChangedClips, Shown } from '../record/changed-clips.ts'
import type { Delivered } from '../record/delivered.ts'
import type { Taken } from '../record/taken.ts'
import { withStories } from './clip-stories.ts'
import { foreseenOf, momentForeseen, newStoriesIn, resultsForeseenIn } from './foreseen-results.ts'
import { joiningResultsFor } from './joining-clips.ts'
import { missingTold } from './missing-told.ts'
import { otherMomentsFor, withSubjects } from './other-moments.ts'
import { remarksOnChoice } from './remarks.ts'

/** What the latest message names by itself: whatever else holds is from before. */
export type Named = {
  topic: boolean
  place: boolean
  length?: boolean
  /** Its topics, in its own words, and with what may describe them */
  wanted?: string[]
  /** How many clips it names */
  count?: number
  descriptions?: string[]
}

/** As much of a brief as its videos hold, and what there is to say of that before anybody pays. */
export type Foreseen = {
  brief: Brief
  moments: Moment[]
  remarks: string[]
  /** Nothing answers it: why, with what somebody may have meant instead */
  nothing?: { text: string; card?: MessagePart }
}

type Known = {
  videos: HeardVideo[]
  taken: Taken[]
  shown?: Shown
  named: Named
  /** Whoever pays sees first what is only told in other words. */
  isShown: boolean
}

const { truth } = REPLIES

/** "Every story where…", "the funny bits" */
const SEVERAL =
  /^.*\b(?:all|every\w*|any|clips|shorts|reels|videos|bits|parts|scenes|stories|moments|ones|times)\b/i

/** Where nobody has said how many, each thing has a clip, or as many as are surely about it. */
async function counted(brief: Brief, known: Known, meanings: Meanings): Promise<Brief> {
  const { wanted, isSummary } = askedOf(brief.request)
  const isOpen =
    brief.isCountOpen &&
    !brief.isForeseen &&
    wanted.length > 0 &&
    brief.goal === 'CLIPS' &&
    !isSummary
  if (!isOpen || clipsThat(brief, 'changed').length > 0) return brief
  const named = wanted.filter(({ like }) => !like)
  const each = named.reduce((sum, { count = 1 }) => sum + Math.max(1, count), 0)
  if (each > 1) return { ...brief, outputs: each }
  if (!SEVERAL.test(brief.request)) return { ...brief, outputs: 1 }
  const film = filmFor(brief, known.videos, known)
  const stories = storiesAbout((await meantPassagesOf(brief, film, meanings)).wanted)
  return { ...brief, outputs: Math.max(1, Math.min(brief.outputs, stories)) }
}

/** What is changed of a brief that its videos don't hold as it is */
type Correction = {
  lines: PlanLine[]
  outputs?: number
  remarks?: string[]
  /** What holds of it from now on as if the message had named it */
  named?: Partial<Named>
}

const LONGEST_OF_CLIP_MS = 90_000
const ANYTHING: PlanLine = ['About', 'anything']
const ONLY_NAMED: PlanLine = ['Only', 'what is named']
const LIST = new Intl.ListFormat('en')

/** Clips that tell of several things at once are planned as such. */
function joinedIn(moments: Moment[], { aside }: Asked): Correction | undefined {
  const named = moments.flatMap(({ topics = [] }) => (topics.length > 0 ? [topics] : []))
  const joined = named.filter(({ length }) => length > 1)
  if (joined.length === 0) return undefined
  const lines = named.map((topics): PlanLine => ['Clips about', `1 × ${LIST.format(topics)}`])
  const only: PlanLine[] = aside.length > 0 ? [ONLY_NAMED] : []
  return { lines: [ANYTHING, ...only, ...lines], outputs: moments.length }
}

/** Some of its clips can't be made: what they were to be about goes. */
function withFewer(brief: Brief, asked: Asked, moments: Moment[], film: RunFilm): Correction {
  const made = moments.filter(({ isKept }) => !isKept)
  const kept = moments.filter(({ isKept }) => isKept)
  const shares = sharesBeside(sharesFor(brief, asked), kept, film).flatMap((share) => {
    const topic = share.topics.length > 0 ? topicOf(share) : undefined
    const found = made.filter(({ topics }) => topic && topics?.includes(topic.phrase)).length
    return topic ? [{ ...share, topic, found }] : []
  })
  const short = shares.filter(({ found, count }) => found < count)
  if (short.length === 0) {
    const joined = joinedIn(made, asked)
    return joined && kept.length === 0 ? joined : { lines: [], outputs: moments.length }
  }
  // "Three clips. The soup would be wonderful": where it has one, the others may be about anything.
  const loose = short.flatMap(({ topics, found }) =>
    found > 0 ? topics.filter(({ isLoose }) => isLoose) : [],
  )
  if (loose.length > 0)
    return { lines: loose.map(({ phrase }) => ['Clips about', `1 × ${phrase}`]) }
  return {
    lines: short.flatMap(({ topics, topic, found }): PlanLine[] => {
      if (found === 0) return topics.map(({ phrase }) => ['Ending', phrase])
      return shares.length > 1 ? [['Clips about', `${found} × ${topic.phrase}`]] : []
    }),
    outputs: Math.min(brief.outputs - 1, moments.length),
  }
}

/** Who wants more of what was shown already: of a place, of a story, or of anything. */
function openedFor(brief: Brief, asked: Asked, named: Named): Correction | undefined {
  const { isMore, topic, places } = asked
  const inFilm = places.filter(({ isOut }) => !isOut)
  if (!isMore) return undefined
  // What was shown of a place was all of it, and the next clip is from anywhere.
  if (inFilm.length > 0 && !named.place) {
    const lines = inFilm.map(({ phrase }): PlanLine => ['Ending', phrase])
    return { lines, named: { place: true } }
  }
  if (!topic || named.topic) return undefined
  // Nothing else takes the place of a clip whose story is told.
  if (clipsThat(brief, 'replaced').length > 0) return undefined
  return { lines: [ANYTHING], named: { topic: true } }
}

/** Whether a clip that is there shows where its films say most of a topic */
function isInClip(topic: AskedTopic, taken: Taken[], { videos }: RunFilm): boolean {
  const [said] = topicSearchIn(videos, topic).passagesBy()
  return (
    said !== undefined &&
    taken.some((part) => part.mediaId === said.mediaId && doOverlap(part, said))
  )
}

async function nothingIn(
  brief: Brief,
  { topic, isMore }: Asked,
  film: RunFilm,
  { taken, meanings }: { taken: Taken[]; meanings: Meanings },
): Promise<NonNullable<Foreseen['nothing']>> {
  if (topic && isMore && isInClip(topic, taken, film))
    return { text: filled(truth.there, { topic: topic.phrase }) }
  const offer = topic && (await offerFor({ topic, brief, film }, meanings))
  if (offer) return offer
  const isUnheard = (named: AskedTopic): boolean => !isSpokenOf(named, film.videos)
  if (topic && isUnheard(topic)) return { text: filled(truth.none.topic, { topic: topic.phrase }) }
  return { text: truth.none[isMore ? 'further' : 'fitting'] }
}

/** Only what comes closest to a single topic that nobody names */
function isOnlyGuessed(brief: Brief, asked: Asked, moments: Moment[]): boolean {
  const [topic, ...others] = sharesFor(brief, asked).flatMap(topicsSought)
  return (
    topic !== undefined &&
    topic.stems.length > 0 &&
    others.length === 0 &&
    !asked.isSummary &&
    moments.every(({ meant }) => meant)
  )
}

/** "The piano for the school", where one story tells of both; nothing where the school is only to have the clip */
function describedBy(
  description: string,
  topic: AskedTopic,
  videos: HeardVideo[],
): string | undefined {
  const [story] = topicSearchIn(videos, topicNamed(description)).passagesBy()
  const video = videos.find(({ source }) => source.mediaId === story?.mediaId)
  const told = video ? wordsWithin(wordsIn(video), story!.around) : []
  if (!isMentioned(told, topic)) return undefined
  const said = new Set(told.flatMap(({ text }) => tellingStemsIn(text)))
  const words = description.split(' ')
  const last = words.findLastIndex((word) => tellingStemsIn(word).some((stem) => said.has(stem)))
  const full = words.slice(0, last + 1).join(' ')
  return full.length > topic.phrase.length ? full : undefined
}

/** A plan names what is wanted as fully as its film tells it. */
function inFull(brief: Brief, { videos, named }: Known): Brief {
  const { wanted } = askedOf(brief.request)
  const lines = (named.descriptions ?? []).flatMap((description): PlanLine[] => {
    const topic = wanted.find(({ phrase }) => description.startsWith(`${phrase} `))
    const full = topic && describedBy(description, topic, videos)
    return full ? [['In full', full]] : []
  })
  return lines.length > 0 ? { ...brief, request: withPlanLines(brief.request, lines) } : brief
}

/**
 * What keeps a story from being shown again: clips that are there. Whoever names one gets all of it, also
 * where a summary has a part of it, or a clip that is gone.
 */
const takenFor = ({ clips }: Brief, { taken, named }: Known): Taken[] =>
  named.topic
    ? taken.filter(
        ({ projectId, isOfSummary }) =>
          !isOfSummary &&
          (!clips || !projectId || clips.some((clip) => clip.projectId === projectId)),
      )
    : taken

/** A part that is a clip of its own: it says nothing of the next one, which is about something else. */
const isOfOneClip = ({ isOut, from, to }: Place): boolean =>
  !isOut && from.share === to.share && to.ms - from.ms <= LONGEST_OF_CLIP_MS

/** Whoever has said where clips begin and end, and wants nothing else, leaves nothing to choose. */
function onlyCut(brief: Brief, { videos, shown }: Known): Moment[] {
  const isOfCuts = shown?.clips.every(({ cut }) => cut) && shown.clips.length === brief.outputs
  return isOfCuts ? momentsFor(brief, filmFor(brief, videos, { shown })) : []
}

async function chosen(brief: Brief, known: Known, meanings: Meanings): Promise<Foreseen> {
  const cut = onlyCut(brief, known)
  if (cut.length > 0) return { brief, moments: cut, remarks: [] }
  const { videos, named, isShown } = known
  const corrected = async (correction: Correction) => {
    const { lines, outputs = brief.outputs, remarks = [], ...own } = correction
    const request = withPlanLines(brief.request, lines)
    const beside = { ...known, named: { ...named, ...own.named } }
    const next = await chosen({ ...brief, request, outputs }, beside, meanings)
    return { ...next, remarks: [...remarks, ...next.remarks] }
  }
  const asked = askedIn(videos, brief)
  const questions = untoldQuestionsIn(asked, videos)
  if (questions?.isOut)
    return corrected({
      lines: [['Ending', questions.phrase]],
      remarks: [REPLIES.remarks.questions.leftOut],
    })
  const over = named.topic && !named.place ? asked.places.filter(isOfOneClip) : []
  if (over.length > 0) return corrected({ lines: over.map(({ phrase }) => ['Ending', phrase]) })
  // How long others were to be says nothing of a clip that is told by its times.
  const isOfTimes = named.place && named.length === false && asked.places.some(isOfOneClip)
  if (isOfTimes && asked.length && !asked.isSummary)
    return corrected({ lines: [['Lasting', 'as told']] })
  const film = filmFor(brief, videos, {
    ...known,
    taken: asked.topic ? takenFor(brief, known) : known.taken,
  })
  const nothing = () => nothingIn(brief, asked, film, { taken: takenFor(brief, known), meanings })
  const meant = await meantPassagesOf(brief, film, meanings)
  // Where nobody speaks, nobody can tell which further clip is about a topic.
  const isTold =
    !asked.isMore || !asked.topic || videos.some(({ hearing }) => hearing.kind === 'heard')
  const moments = isTold ? momentsFor(brief, film, meant) : []
  if (moments.length === 0) {
    const opened = isTold ? openedFor(brief, asked, named) : undefined
    const next = opened && (await corrected(opened))
    // What is only shown again is offered to nobody.
    if (next && (opened.named || !next.nothing)) return next
    return { brief, moments, remarks: [], nothing: await nothing() }
  }
  if (brief.goal === 'CLIPS' && moments.length < brief.outputs)
    return corrected(withFewer(brief, asked, moments, film))
  const { isSaid, isSure } = meant.wanted[0] ?? {}
  const isMeant = isSaid || isSure || (isShown && isClear(meant.wanted))
  if (!isMeant && isOnlyGuessed(brief, asked, moments))
    return { brief, moments, remarks: [], nothing: await nothing() }
  return { brief, moments, remarks: remarksOnChoice(brief, videos, moments, meant) }
}

type Collaborators = {
  deliveredIn: Delivered
  changedClipsOf: ChangedClips
  meanings: Meanings
  projects: Pick<ProjectShelf, 'allOf'>
}
type Order = { userId: string; conversationId: string; brief: Brief }

/** What a plan does with clips, as it turned out: one of which nothing may be shown gives way to a new one. */
function clipsAsFound({ clips }: Brief, moments: Moment[]): Brief['clips'] {
  const left = [...moments]
  return clips?.map((clip): PlannedClip => {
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

/**
 * What comes of a plan. It is looked up once, before it is shown: from then on its results are those that
 * were told, unless its card asks for something else.
 */
export const createForesight =
  ({ deliveredIn, changedClipsOf, meanings, projects }: Collaborators) =>
  async (order: Order, videos: HeardVideo[], named?: Named): Promise<Foreseen> => {
    const { userId, conversationId } = order
    const sources = videos.map(({ source }) => source)
    const told = resultsForeseenIn(order.brief)?.flatMap((each) => momentForeseen(each, sources))
    if (told?.length === order.brief.outputs)
      return { brief: order.brief, moments: told, remarks: [] }
    const brief = { ...order.brief, shows: newStoriesIn(order.brief), results: undefined }
    const known = {
      videos,
      taken: deliveredIn(conversationId),
      shown: changedClipsOf(userId, conversationId, brief),
      named: named ?? { topic: true, place: true },
      isShown: named !== undefined || brief.isForeseen === true,
    }
    const whole = inFull(withParted(brief, videos), known)
    const ordered = await counted(whole, known, meanings)
    const plan = await chosen(ordered, known, meanings)
    // Of a whole film nothing is chosen: what is cut out of it, its request tells.
    if (brief.goal === 'EDIT') return plan
    const outcome = { ...known, ordered, named: named ?? {}, moments: plan.moments }
    const remarks = [...(plan.nothing ? [] : missingTold(outcome)), ...plan.remarks]
    const clips = clipsAsFound(plan.brief, plan.moments)
    const found = plan.moments.map((moment) => foreseenOf(moment, plan.brief))
    const next = { ...plan.brief, clips, shows: undefined, results: withTold(found, order.brief) }
    // The card tells them in the order of its clips.
    const results = resultsForeseenIn(next) ?? next.results
    const moments = results.flatMap((each) => momentForeseen(each, sources))
    const others = otherMomentsFor(next, { ...known, moments })
    const joining = joiningResultsFor(next, {
      videos,
      projects: projects.allOf(userId),
      shownFor: (joined) => changedClipsOf(userId, conversationId, joined),
    })
    const listed = { ...next, ...withSubjects(results, others, videos), joining }
    const isOfStories = next.goal === 'CLIPS' && !askedOf(next.request).isSummary
    const { taken } = known
    return {
      ...plan,
      moments,
      remarks,
      brief: isOfStories
        ? withStories(listed, { videos, taken, asked: askedOf(next.request) })
        : listed,
    }
  }

export type Foresight = ReturnType<typeof createForesight>
