import { isTake } from '../media/media-record.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import type { Transcripts } from '../media/transcripts.ts'
import { aspectOf } from '../projects/clip-document.ts'
import type { ProjectShelf } from '../projects/project-shelf.ts'
import { countNamed, isLength } from '../requests/index.ts'
import { wantsHeadline } from '../runs/asked-headline.ts'
import { type Brief, levelOf } from '../runs/brief.ts'
import type { Delivered, LatestShown } from '../runs/delivered.ts'
import type { Estimator } from '../runs/estimates.ts'
import type { RecordStore } from '../store/record-store.ts'
import { asidesOf } from './asides.ts'
import { briefOf, inOwnShape } from './brief-writing.ts'
import { factsOf } from './conversation-facts.ts'
import type { MessagePart, StoredConversation } from './conversation-shelf.ts'
import { latestBriefIn, lengthOf, videosIn } from './conversation-videos.ts'
import { latestTextIn, wishOf } from './conversation-wish.ts'
import type { Unheard } from './likely-offers.ts'
import { remarksOn } from './limits.ts'
import { openQuestionOf } from './open-questions.ts'
import { wholePlanOf } from './plan.ts'
import { changesOf, introductionOf, isSamePlan } from './proposal-text.ts'
import { REPLIES } from './replies.ts'
import { keptResourcesOf } from './resources.ts'
import { toolAnswerOf } from './result-tools.ts'
import { truePlanOf } from './true-plan.ts'
import { changesPlan, isOfTools, type Latest, wantsOthers, type Wish } from './wish.ts'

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

/** Only files were sent. */
const SILENT: Pick<Latest, 'text' | 'acts'> = { text: '', acts: ['go'] }

/** "How much would 5 clips cost?" */
const OF_CLIPS =
  /\b(\w+(?:-\w+)?) (?:\p{L}+ )?(?:clips?|shorts?|reels?|videos?|more|of (?:them|these|those))\b/iu

const countAskedIn = (text: string): number | undefined =>
  countNamed(OF_CLIPS.exec(text)?.[1] ?? '')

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

  /** The first plan, or a changed one. */
  const planned = (conversation: StoredConversation, brief: Brief, wish: Wish): Reply => {
    const { userId, messages } = conversation
    const isMute = brief.media.every((id) => media.find(userId, id).hasAudio === false)
    const plan = wholePlanOf(brief, isMute)
    const earlier = latestBriefIn(messages.flatMap((message) => message.parts))
    const remarks = remarksOn(wish.latest, brief, isMute, earlier === undefined)
    if (!earlier) {
      return propose(
        userId,
        brief,
        [introductionOf(brief, media, isMute), ...remarks].join(' '),
        plan,
      )
    }
    const { creditsExpected } = estimateOf(userId, brief)
    const changes = changesOf(earlier, brief, isMute, creditsExpected)
    if (isSamePlan(earlier, brief) && !wantsOthers(wish.latest)) {
      const { passages = [], isGranted } = wish.latest?.said ?? {}
      // What is there already is told of a plan, and of the length that results have.
      const isNamed = passages.some((each) => !wish.isDone || isLength(each))
      const same = isNamed || isGranted ? REPLIES.asides.already : REPLIES.asides.unclear
      return { text: remarks.join(' ') || same.replace('{plan}', () => plan) }
    }
    const told = wish.isDone ? REPLIES.nextPlan : REPLIES.amendedTo
    const text = told.replace('{changes}', () => changes || plan)
    return propose(userId, brief, [text, ...remarks].join(' '), plan)
  }

  return (conversation, language) => {
    const { userId, messages } = conversation
    if (latestTextIn(messages) === REPLIES.truth.offers.none)
      return { text: REPLIES.truth.offers.other }
    const wish = wishOf(messages, factsOf(conversation, collaborators))
    if (wish.baseProject) return proposeChange(conversation, wish, language)
    const videos = videosIn(conversation, media).map((id) => media.find(userId, id))
    if (videos.length === 0) return { text: REPLIES.askForVideo }

    const latest = wish.latest ?? SILENT
    const resources = resourcesOf(conversation)
    const used = { media: videos.map(({ mediaId }) => mediaId), resources }
    const question = openQuestionOf(wish, lengthOf(videos), resources.length > 0)
    const isDone = wish.isDone === true
    // Whoever asks before there is a plan gets the answer for as many clips as they speak of.
    const priced = { ...wish, aspect: undefined, count: countAskedIn(latest.text) ?? wish.count }
    const estimate = estimateOf(userId, briefOf(priced, wish.goal ?? 'CLIPS', used, language))
    const asides = asidesOf(latest, { estimate, isDone, isPlanned: wish.goal !== undefined })
    if (question) {
      const isAsked = wish.latest !== undefined && !changesPlan(latest.acts)
      const text = isAsked && !wish.goal ? REPLIES.helpQuestion : question.text
      const card = { type: 'choices', options: question.options } as const
      return { text: [...asides, text].join(' '), card }
    }
    const isOfTool = wish.latest !== undefined && isOfTools(wish.latest, isDone)
    const isTooled = isOfTool || (isDone && latest.acts.includes('tool'))
    const toolAnswer = isDone
      ? toolAnswerOf(latest as Latest, wish.results?.titles ?? [])
      : REPLIES.asides.oneByOne
    const tool = isTooled ? [toolAnswer] : []
    const isChanged = !wish.latest || (changesPlan(latest.acts) && !isOfTool)
    const isAgreed = latest.acts.includes('go') && !latest.acts.includes('chat')
    const isAgain = !isChanged && (wish.latest?.said.isAgain ?? (!isDone && isAgreed))
    if (!isChanged && !isAgain) {
      // "Can you blur his face?"
      const beyond = latest.acts.includes('ask') ? remarksOn(wish.latest, wish, false, false) : []
      return { text: [...tool, ...(beyond.length > 0 ? beyond : asides)].join(' ') }
    }

    const brief = briefOf(inOwnShape(wish, videos[0]!), wish.goal!, used, language)
    if (brief.goal === 'EDIT' && videos.every(isTake)) brief.outputs = 1
    if (isAgain)
      return propose(userId, brief, [...asides, REPLIES.again].join(' '), wholePlanOf(brief))
    const taken = deliveredIn(conversation.conversationId)
    const isTopicNamed = (wish.latest?.said.passages ?? []).some(({ mark }) => mark === 'wanted')
    const shown = latestShownIn?.(conversation.conversationId)
    const truth = truePlanOf(brief, isTopicNamed, taken, { media, transcripts, shown })
    if (!truth.brief) return { text: truth.remarks.join(' '), unheard: truth.unheard }
    const reply = planned(conversation, truth.brief, wish)
    const { level, family = 'auto' } = wish
    const isPlain = level === 'basic' && family !== 'auto'
    const lack = isPlain ? [REPLIES.fastLook.replace('{look}', family)] : []
    return { ...reply, text: [...truth.remarks, reply.text, ...lack, ...tool, ...asides].join(' ') }
  }
}
