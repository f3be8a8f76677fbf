import { isTake } from '../media/media-record.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import type { Transcripts } from '../media/transcripts.ts'
import type { ProjectShelf } from '../projects/project-shelf.ts'
import { countNamed } from '../requests/index.ts'
import type { Brief } from '../runs/brief.ts'
import type { Delivered, LatestShown } from '../runs/delivered.ts'
import type { Estimator } from '../runs/estimates.ts'
import type { RecordStore } from '../store/record-store.ts'
import { asidesOf } from './asides.ts'
import { briefOf, inOwnShape } from './brief-writing.ts'
import { factsOf } from './conversation-facts.ts'
import type { StoredConversation } from './conversation-shelf.ts'
import { lengthOf, videosIn } from './conversation-videos.ts'
import { latestTextIn, wishOf } from './conversation-wish.ts'
import { remarksOn } from './limits.ts'
import { openQuestionOf } from './open-questions.ts'
import { wholePlanOf } from './plan.ts'
import { createProposals } from './proposals.ts'
import { REPLIES } from './replies.ts'
import type { Reply } from './reply.ts'
import { toolAnswersTo } from './result-tools.ts'
import { truePlanOf } from './true-plan.ts'
import { changesPlan, isOfTools, type Wish } from './wish.ts'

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

/** "How much would 5 clips cost?" */
const OF_CLIPS =
  /\b(\w+(?:-\w+)?) (?:\p{L}+ )?(?:clips?|shorts?|reels?|videos?|more|of (?:them|these|those))\b/iu

const countAskedIn = (text: string): number | undefined =>
  countNamed(OF_CLIPS.exec(text)?.[1] ?? '')

/** Whether a plan has to be made anew: also where only files were sent. */
const isChanged = ({ latest, isDone = false }: Wish): boolean =>
  latest === undefined || (changesPlan(latest.acts) && !isOfTools(latest, isDone))

/** "Yes, go ahead" wants to see the plan once more, and so does the button that says so. */
function isAgreed(wish: Wish): boolean {
  const { latest, isDone } = wish
  if (!latest || isChanged(wish)) return false
  const isYes = latest.acts.includes('go') && !latest.acts.includes('chat')
  return latest.said.isAgain ?? (!isDone && isYes)
}

/** "Can you blur his face?" is a question that has a better answer than most. */
function answersTo(wish: Wish, asides: string[]): string[] {
  const beyond = wish.latest?.acts.includes('ask') ? remarksOn(wish.latest, wish, false, false) : []
  return beyond.length > 0 ? beyond : asides
}

export function createAnswerer(collaborators: Collaborators): Answerer {
  const { media, transcripts, deliveredIn, latestShownIn } = collaborators
  const proposals = createProposals(collaborators)

  /** The plan that a wish leads to, as far as its videos hold it. */
  const planFor = (conversation: StoredConversation, wish: Wish, brief: Brief): Reply => {
    const taken = deliveredIn(conversation.conversationId)
    const isTopicNamed = (wish.latest?.said.passages ?? []).some(({ mark }) => mark === 'wanted')
    const shown = latestShownIn?.(conversation.conversationId)
    const truth = truePlanOf(brief, isTopicNamed, taken, { media, transcripts, shown })
    if (!truth.brief) return { text: truth.remarks.join(' '), unheard: truth.unheard }
    const reply = proposals.planned(conversation, truth.brief, wish)
    const { level, family = 'auto' } = wish
    const isPlain = level === 'basic' && family !== 'auto'
    const lack = isPlain ? [REPLIES.fastLook.replace('{look}', family)] : []
    return { ...reply, text: [...truth.remarks, reply.text, ...lack].join(' ') }
  }

  return (conversation, language) => {
    const { userId, messages } = conversation
    if (latestTextIn(messages) === REPLIES.truth.offers.none)
      return { text: REPLIES.truth.offers.other }
    const wish = wishOf(messages, factsOf(conversation, collaborators))
    if (wish.baseProject) return proposals.proposeChange(conversation, wish, language)
    const videos = videosIn(conversation, media).map((id) => media.find(userId, id))
    if (videos.length === 0) return { text: REPLIES.askForVideo }

    const resources = proposals.resourcesOf(conversation)
    const used = { media: videos.map(({ mediaId }) => mediaId), resources }
    // Whoever asks before there is a plan gets the price of as many clips as they speak of.
    const count = countAskedIn(wish.latest?.text ?? '') ?? wish.count
    const priced = briefOf(
      { ...wish, aspect: undefined, count },
      wish.goal ?? 'CLIPS',
      used,
      language,
    )
    const asides = asidesOf(wish, proposals.estimateOf(userId, priced))
    const question = openQuestionOf(wish, lengthOf(videos), resources.length > 0)
    if (question) {
      const isOpen = !wish.goal && wish.latest && !changesPlan(wish.latest.acts)
      const text = isOpen ? REPLIES.helpQuestion : question.text
      const card = { type: 'choices', options: question.options } as const
      return { text: [...asides, text].join(' '), card }
    }
    const brief = briefOf(inOwnShape(wish, videos[0]!), wish.goal!, used, language)
    if (brief.goal === 'EDIT' && videos.every(isTake)) brief.outputs = 1
    if (isAgreed(wish)) {
      const text = [...asides, REPLIES.again].join(' ')
      return proposals.propose(userId, brief, text, wholePlanOf(brief))
    }
    const tool = toolAnswersTo(wish)
    if (!isChanged(wish)) return { text: [...tool, ...answersTo(wish, asides)].join(' ') }
    const reply = planFor(conversation, wish, brief)
    return { ...reply, text: [reply.text, ...tool, ...asides].join(' ') }
  }
}
