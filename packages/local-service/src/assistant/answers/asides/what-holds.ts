import type { Credits } from '../../../credits/credits.ts'
import type { KnownMeanings } from '../../../meaning/known-meanings.ts'
import type { StoredMedia } from '../../../media/media-record.ts'
import type { MediaShelf } from '../../../media/media-shelf.ts'
import type { Transcripts } from '../../../media/transcripts.ts'
import type { ProjectShelf } from '../../../projects/project-shelf.ts'
import { type Brief, clipsThat } from '../../../runs/brief.ts'
import { lengthIn } from '../../../runs/foresight/spoken-length.ts'
import type { Estimator } from '../../../runs/price/estimates.ts'
import type { Delivered } from '../../../runs/record/delivered.ts'
import type { RecordStore } from '../../../store/record-store.ts'
import { latestBriefIn, lengthOf } from '../../conversation/conversation-videos.ts'
import { factsOf } from '../../films/conversation-facts.ts'
import { filmsOf } from '../../films/films-spoken-of.ts'
import { filled, REPLIES } from '../../replies.ts'
import { presentOf } from '../../wish/clips-spoken-of/present.ts'
import type { Facts } from '../../wish/facts.ts'
import { advisedCount } from '../../wish/measures/advised-count.ts'
import type { Wish } from '../../wish/wish.ts'
import { clipValuesFor } from '../clips-told/clips-answered.ts'
import { namesOfAll } from '../clips-told/clips-told.ts'
import { plannedLengthsTold } from '../clips-told/lengths-told.ts'
import { clipShowing, clipsSayingOf } from '../films-told/contents-told.ts'
import { clipsCounted } from '../open-questions.ts'
import { briefOf } from '../plans-told/brief-writing.ts'
import type { Draft, Turn } from '../reply.ts'
import type { Told } from './asides.ts'
import { countAskedIn } from './asked-price.ts'
import { minutesTold, pricesTold } from './prices-told.ts'
import { topicBefore } from './topic-before.ts'

export type Collaborators = {
  store: RecordStore
  media: MediaShelf
  projects: ProjectShelf
  transcripts: Pick<Transcripts, 'hearingOf'>
  deliveredIn: Delivered
  knownMeanings?: Pick<KnownMeanings, 'passagesOf' | 'nearnessIn' | 'kindsIn'>
  estimator: Estimator
  credits: Pick<Credits, 'balanceOf' | 'spentBy'>
}

const titlesOf = (titles: string[]): string =>
  new Intl.ListFormat('en').format(titles.map((title) => `“${title}”`))

const nameOf = ({ name, fileName }: Pick<StoredMedia, 'name' | 'fileName'>): string =>
  name ?? fileName

/** The finished clips as a question speaks of them: "is the first one square? And how long is it?" */
const clipsAsked = (
  there: Partial<Wish>,
  plan: Brief | undefined,
  places: number[],
  facts: Facts,
) => {
  const spokenOf = places.length > 0 ? { spokenOf: places } : {}
  const finished = { ...(there as Wish), isDone: true, ...spokenOf }
  return {
    results: there.results ?? { projectIds: [], titles: [], shapes: [] },
    clips: there.results ? presentOf(finished, facts) : { titles: [] },
    plan,
  }
}

/** What answers are made of, as it is now. Each value is worked out only where a text names it. */
export function whatHoldsIn(
  { conversation, wish, videos, language, remarks }: Turn,
  { card, told }: Draft,
  collaborators: Collaborators,
): Told {
  const { userId, messages } = conversation
  const facts = factsOf(conversation, collaborators)
  const shown = card?.type === 'brief' ? card.brief : undefined
  const parts = messages.flatMap((message) => message.parts)
  const plans = parts.filter(({ type }) => type === 'brief').length + (shown ? 1 : 0)
  // What is still being asked about, or what nobody says, is no plan that anybody could start.
  const isThere = wish.goal && (wish.isDone || (plans > 0 && card?.type !== 'choices'))
  const { present, lengthMs } = isThere
    ? presentOf(wish, facts)
    : { present: { state: 'none' } as const, lengthMs: 0 }
  const asked = countAskedIn(wish)
  const { isOfUnknown = false, missed } = wish.latest ?? {}
  const used = { media: videos.map(({ mediaId }) => mediaId) }
  // Without a plan to show, as many as somebody speaks of are priced, or once more what there is.
  const clips = asked === undefined && !wish.isDone ? wish.clips : undefined
  const priced = { ...wish, count: asked ?? (wish.goal && wish.count), clips }
  const brief = shown ?? briefOf(priced, wish.goal ?? 'CLIPS', used, language)
  const runs = parts.flatMap((part) => (part.type === 'run' ? part.runId : []))
  const filmMs = lengthOf(videos)
  const advised = advisedCount(filmMs)
  const own = collaborators.projects.allOf(userId)
  // Beside a plan, too, somebody may ask about what there is.
  const there: Partial<Wish> = wish.isDone ? wish : (wish.before ?? {})
  const { projectIds = [] } = there.results ?? {}
  const results = projectIds.flatMap((id) => own.find(({ projectId }) => projectId === id) ?? [])
  const isAsTold = present.state === 'none' || (present.form === 'clips' && !present.seconds)
  // Whatever a question is about, the card with the plan is still there.
  const isOpen =
    !wish.off && parts.findLast(({ type }) => type === 'brief' || type === 'run')?.type === 'brief'
  const open = shown ?? (isOpen ? latestBriefIn(parts) : undefined)
  const values = {
    result: REPLIES.anyResult,
    topic: missed?.topic,
    speaking: () => titlesOf(missed?.places.map((at) => there.results!.titles[at]!) ?? []),
    strongest: results
      .toSorted((one, other) => (other.score ?? 0) - (one.score ?? 0))
      .map(({ title }) => title)
      .join('”, then “'),
    count: present.count ?? 1,
    asked: brief.outputs,
    clips: clipsCounted(brief.outputs),
    lengths: () =>
      (open && plannedLengthsTold(open)) ??
      filled(REPLIES.lengths[isAsTold ? 'usual' : 'planned'], { length: lengthIn(lengthMs) }),
    there: () => (there.results ? namesOfAll(there.results) : ''),
    filmLength: lengthIn(filmMs ?? 0),
    films: () => titlesOf(filmsOf(conversation, collaborators.media).map(nameOf)),
    film: filmMs === null ? 'this piece' : minutesTold(filmMs / 60_000),
    advised: advised === present.count ? 'as many' : advised,
    // The page calls it otherwise where a plan was there before.
    button: REPLIES.buttons[plans > 1 ? 'further' : 'first'],
    ...pricesTold(userId, brief, runs, collaborators),
  }
  const ofClips = clipsAsked(there, open, wish.latest?.spoken.places ?? [], facts)
  const taken = collaborators.deliveredIn(conversation.conversationId)
  // What a plan takes out is in none of its clips.
  const gone = open ? clipsThat(open, 'replaced') : []
  const isStaying = ({ projectId = '' }: { projectId?: string }): boolean =>
    !gone.includes(projectId)
  const isOfOthers = asked !== undefined && !(present.state === 'plan' && asked === present.count)
  const { label, reply } = REPLIES.further
  const further = { label, reply: filled(reply, { asked }) }
  return {
    present,
    before: topicBefore(messages, there),
    clipWith: clipShowing(there, taken.filter(isStaying)),
    clipsSaying: clipsSayingOf(
      results.filter(isStaying).map(({ title, projectId }) => {
        return { title, said: () => facts.saidIn(projectId) }
      }),
    ),
    plan: open,
    toldParts: parts.flatMap((part) => (part.type === 'text' && part.toldParts) || []),
    shownParts: taken.filter(({ projectId }) => projectIds.includes(projectId ?? '')),
    values,
    ofClips: (question) => clipValuesFor(question, ofClips, facts),
    hasRuns: runs.length > 0,
    isOfOthers,
    offer: isOfOthers && present.state === 'made' ? further : undefined,
    isPriced: shown !== undefined,
    isAnswered:
      remarks.length > 0 || card?.type === 'projects' || isOfUnknown || (told.length > 0 && !card),
  }
}
