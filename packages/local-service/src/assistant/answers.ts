import { isTake } from '../media/media-record.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import type { Transcripts } from '../media/transcripts.ts'
import { aspectOf } from '../projects/clip-document.ts'
import type { ProjectShelf } from '../projects/project-shelf.ts'
import type { StoredProject } from '../projects/stored-project.ts'
import { askedOf, isFarewell, readingOf, topicsTogether } from '../requests/index.ts'
import { wantsHeadline } from '../runs/asked-headline.ts'
import { type Brief, type Goal, levelOf } from '../runs/brief.ts'
import type { Delivered, LatestShown } from '../runs/delivered.ts'
import type { Estimate, Estimator } from '../runs/estimates.ts'
import type { RecordStore } from '../store/record-store.ts'
import { asideOf, isAsking, isThanks } from './asides.ts'
import { briefOf, inOwnShape } from './brief-writing.ts'
import type { MessagePart, StoredConversation } from './conversation-shelf.ts'
import { latestBriefIn, lengthOf, videosIn } from './conversation-videos.ts'
import type { Unheard } from './likely-offers.ts'
import { limitsOf } from './limits.ts'
import { openQuestionOf } from './open-questions.ts'
import { wholePlanOf } from './plan.ts'
import { changesOf, introductionOf, isSamePlan } from './proposal-text.ts'
import { REPLIES } from './replies.ts'
import { keptResourcesOf } from './resources.ts'
import { toolFor } from './result-tools.ts'
import { resultNamedIn } from './result-words.ts'
import { afterSteps } from './steps.ts'
import { truePlanOf } from './true-plan.ts'
import { latestTextIn, type Wish, wishOf } from './wish.ts'

export type Reply = {
  text: string
  card?: MessagePart
  /** What nobody names may be told in other words: somebody has to look for it. */
  unheard?: Unheard
}

/** What the assistant says next in a conversation. */
export type Answerer = (conversation: StoredConversation, language: string) => Reply

type Collaborators = {
  store: RecordStore
  media: MediaShelf
  projects: ProjectShelf
  estimator: Estimator
  transcripts: Pick<Transcripts, 'hearingOf'>
  deliveredIn: Delivered
  latestShownIn?: LatestShown
}

/** What a video without sound gives anyway */
const SPEECHLESS = /^(?:no|without|not any) (?:talk\p{L}*|speech|speaking|voices?|words?|sound)$/iu

/** What is still open, after the answer to what was said. */
function questionAfter(text: string, question: string, goal: Goal | undefined, estimate: Estimate) {
  const answer = isAsking(text) ? asideOf(text, { text: '', estimate, isDone: false }) : undefined
  const said = readingOf(text)
  const limits = limitsOf({ ...said, without: topicsTogether(said.without) }, goal)
  return [answer ?? [], ...limits, answer && !goal ? REPLIES.helpQuestion : question]
    .flat()
    .join(' ')
}

/** Single results are changed with their own tools. */
function answerAboutResult(text: string, results: StoredProject[]): string | undefined {
  const named = results.at(resultNamedIn(text) ?? results.length)
  const tool = toolFor(text)
  if (tool) {
    const title = (named ?? (results.length === 1 ? results[0] : undefined))?.title
    const result = title === undefined ? REPLIES.anyResult : `“${title}”`
    return REPLIES.tools[tool].replace('{result}', () => result)
  }
  // "I don't like the second one, give me another"
  const { isMore, isNew } = readingOf(text)
  if (!named || isMore || isNew) return undefined
  return REPLIES.asides.oneResult.replace('{title}', () => named.title)
}

export function createAnswerer(collaborators: Collaborators): Answerer {
  const { store, media, projects, estimator, transcripts, deliveredIn, latestShownIn } =
    collaborators
  const brands = store.table<{ style: { colors?: unknown } }>('brandStyles')

  const resourcesOf = (
    conversation: StoredConversation,
    since = '',
  ): NonNullable<Brief['resources']> =>
    keptResourcesOf(conversation, media)
      .filter(({ addedAt }) => addedAt > since)
      .map(({ mediaId, note }) => ({ mediaId, note }))

  /** What the last run made, in the order in which it is shown. */
  const resultsOf = ({ userId, messages }: StoredConversation): StoredProject[] => {
    const told = messages
      .flatMap(({ parts }) => parts.flatMap((part) => (part.type === 'projects' ? part : [])))
      .at(-1)
    const own = projects.allOf(userId)
    return (told?.projectIds ?? []).flatMap(
      (id) => own.find(({ projectId }) => projectId === id) ?? [],
    )
  }

  const estimateOf = (userId: string, brief: Brief) =>
    estimator.estimate(userId, brief)[levelOf(brief)]

  const propose = (userId: string, brief: Brief, text: string, summary: string): Reply => {
    const colors = brands.get(userId)?.style.colors
    const savedStyle =
      brief.level === 'advanced' && Array.isArray(colors) ? { summary: null, colors } : null
    const estimate = estimateOf(userId, brief)
    return { text, card: { type: 'brief', brief, estimate, savedStyle, summary } }
  }

  const proposeChange = (conversation: StoredConversation, wish: Wish, language: string): Reply => {
    const { userId, messages } = conversation
    const lastRun = messages.findLast(({ parts }) => parts.some(({ type }) => type === 'run'))
    const project = projects
      .allOf(userId)
      .find(({ projectId }) => projectId === wish.baseProject?.projectId)
    if (!project) return { text: REPLIES.unknownProject }
    const { projectId, type, width, height } = project
    const added = resourcesOf(conversation, lastRun?.createdAt)
    if (added.length === 0 && !wantsHeadline(wish.request)) return { text: REPLIES.cannotChange }
    const sources = media
      .allOf(userId)
      .filter(
        ({ projectIds, contentKind }) => contentKind === 'VIDEO' && projectIds.includes(projectId),
      )
    const used = {
      media: sources.map(({ mediaId }) => mediaId),
      resources: added,
    }
    const shaped = { ...wish, aspect: aspectOf({ width, height }) }
    const brief = briefOf(shaped, type === 'CLIP' ? 'CLIPS' : 'EDIT', used, language)
    const text = brief.resources ? REPLIES.changeWithMaterial : REPLIES.change
    return propose(userId, brief, text, REPLIES.changeSummary)
  }

  /** The first plan, a changed one, or an answer to words that change none. */
  const replyWith = (conversation: StoredConversation, brief: Brief, latest: string): Reply => {
    const { userId, messages } = conversation
    const isMute = brief.media.every((id) => media.find(userId, id).hasAudio === false)
    const plan = wholePlanOf(brief, isMute)
    const parts = messages.flatMap((message) => message.parts)
    const earlier = latestBriefIn(parts)
    const placeOf = (kind: MessagePart['type']) => parts.findLastIndex(({ type }) => type === kind)
    const isDone = placeOf('run') > placeOf('brief')
    const said = readingOf(latest, earlier !== undefined)
    const isNew = earlier?.goal !== brief.goal
    // A new plan has to answer for everything that led to it.
    const without = isNew ? askedOf(brief.request).without : topicsTogether(said.without)
    const hasBrand = brief.level === 'advanced'
    const beyond = isMute ? said.beyond.filter((wish) => !SPEECHLESS.test(wish)) : said.beyond
    // "Half as long" is known once the plan tells how long that is.
    const vagueLengths = askedOf(brief.request).length ? [] : said.vagueLengths
    const limits = limitsOf({ ...said, beyond, without, vagueLengths }, brief.goal, hasBrand)
    if (isNew) {
      const text = [introductionOf(brief, media, isMute), ...limits].join(' ')
      return propose(userId, brief, text, plan)
    }
    if (!isSamePlan(earlier, brief) || (isDone && (said.isMore || said.isNew))) {
      const changes = changesOf(earlier, brief, isMute) || (isDone ? plan : '')
      const told = isDone ? REPLIES.nextPlan : REPLIES.amendedTo
      const text = changes ? told.replace('{changes}', () => changes) : REPLIES.amended
      return propose(userId, brief, [text, ...limits].join(' '), plan)
    }
    if (limits.length > 0) return { text: limits.join(' ') }
    // "How much would 5 clips cost?"
    const isPriced = said.isQuestion && brief.goal === 'CLIPS'
    const aside = asideOf(latest, {
      text: `${plan}, ${REPLIES.shapes[brief.format.aspect]}`,
      estimate: estimateOf(userId, {
        ...brief,
        outputs: (isPriced && said.count) || brief.outputs,
      }),
      isDone,
    })
    return aside === undefined ? propose(userId, brief, REPLIES.again, plan) : { text: aside }
  }

  return (conversation, language) => {
    const { userId, messages } = conversation
    const latest = latestTextIn(messages)
    if (isThanks(latest)) return { text: REPLIES.asides.thanks }
    if (isFarewell(latest)) return { text: REPLIES.asides.told }
    if (latest === REPLIES.truth.offers.none) return { text: REPLIES.truth.offers.other }
    const taken = deliveredIn(conversation.conversationId)
    const asked = wishOf(messages, taken.length > 0)
    const text = asked.latest ?? latest
    if (asked.baseProject) return proposeChange(conversation, asked, language)
    const videos = videosIn(conversation, media).map((id) => media.find(userId, id))
    if (videos.length === 0) return { text: REPLIES.askForVideo }

    const results = asked.made ? resultsOf(conversation) : []
    const aboutResult = results.length > 0 ? answerAboutResult(text, results) : undefined
    if (aboutResult) return { text: aboutResult }

    const resources = resourcesOf(conversation)
    const resultsMs = lengthOf(results)
    const wish = afterSteps(asked, {
      videoMs: lengthOf(videos) ?? Infinity,
      resultMs: resultsMs === null ? undefined : resultsMs / results.length,
    })
    const used = { media: videos.map(({ mediaId }) => mediaId), resources }
    const question = openQuestionOf(wish, lengthOf(videos), resources.length > 0)
    if (question) {
      // Whoever asks before there is a plan gets the answer for as many clips as they speak of.
      const clips = { ...wish, aspect: undefined, count: readingOf(text).count }
      const estimate = estimateOf(userId, briefOf(clips, wish.goal ?? 'CLIPS', used, language))
      const card = { type: 'choices', options: question.options } as const
      return { text: questionAfter(text, question.text, wish.goal, estimate), card }
    }
    const brief = briefOf(inOwnShape(wish, videos[0]!), wish.goal!, used, language)
    if (brief.goal === 'EDIT' && videos.every(isTake)) brief.outputs = 1
    const shown = latestShownIn?.(conversation.conversationId)
    const truth = truePlanOf(brief, text, taken, { media, transcripts, shown })
    if (!truth.brief) return { text: truth.remarks.join(' '), unheard: truth.unheard }
    const reply = replyWith(conversation, truth.brief, text)
    const { level, family = 'auto' } = wish
    const isPlain = level === 'basic' && family !== 'auto'
    const lack = isPlain ? [REPLIES.fastLook.replace('{look}', family)] : []
    return { ...reply, text: [...truth.remarks, reply.text, ...lack].join(' ') }
  }
}
