import { openPlanIn } from '@kavrix/service-records'

import { isTake, type StoredMedia } from '../../media/media-record.ts'
import { descriptionsIn, isLength } from '../../requests/index.ts'
import type { Brief } from '../../runs/brief.ts'
import type { Foreseen } from '../../runs/foresight/fitted-plan.ts'
import type { PlannedResults } from '../../runs/price/new-results.ts'
import type { RecordStore } from '../../store/record-store.ts'
import type {
  Message,
  MessagePart,
  StoredConversation,
} from '../conversation/conversation-shelf.ts'
import { lengthOf, videosIn } from '../conversation/conversation-videos.ts'
import { latestTextIn } from '../conversation/latest-text.ts'
import { factsOf } from '../films/conversation-facts.ts'
import { filmsOf } from '../films/films-spoken-of.ts'
import { filmsWanted, heardFilmsOf, withFilmsLetIn } from '../films/films-wanted.ts'
import { wordsSeen } from '../films/words-seen.ts'
import type { Asked } from '../questions/questions-asked.ts'
import { REPLIES } from '../replies.ts'
import { wishOf } from '../wish/conversation-wish.ts'
import type { Offer } from '../wish/offer.ts'
import { changesPlan, type Wish } from '../wish/wish.ts'
import { asidesOf } from './asides/asides.ts'
import { type Collaborators as Known, whatHoldsIn } from './asides/what-holds.ts'
import { countIn, remarksOn, wantedIn } from './limits.ts'
import { notedIn } from './noted.ts'
import { askedOnce, openQuestionOf, type Question } from './open-questions.ts'
import { isAgreed, isChanged, isComplaint, isWithoutTopic, isYes } from './plan-due.ts'
import { briefOf, inOwnShape } from './plans-told/brief-writing.ts'
import { createProposals } from './plans-told/proposals.ts'
import type { Asides, Draft, Reply, Turn } from './reply.ts'
import { toolAnswersTo } from './result-tools.ts'
import { isToldInFull, withWays } from './ways-offered.ts'
import { whichClipsOf } from './which-clips.ts'
import { writtenOut } from './written-out.ts'

/** What the assistant says next in a conversation. */
export type Answerer = (
  conversation: StoredConversation,
  language: string,
  /** What the plan that it would show leads to */
  foreseen?: Foreseen,
) => Reply

type Collaborators = Known & { store: RecordStore; plannedResultsOf?: PlannedResults }

const isFilmedUpright = ({ width, height }: StoredMedia): boolean => (height ?? 0) > (width ?? 0)

/** The card that nobody has started yet: whoever agrees gets what it has told. */
const openCardIn = (messages: Message[]) =>
  openPlanIn(messages)?.parts.find((part) => part.type === 'brief')

const lastCardIn = (messages: Message[]) =>
  messages.flatMap(({ parts }) => parts).findLast((part) => part.type === 'brief')

/** As if the person had chosen the first answer */
function withReply(conversation: StoredConversation, { options }: Question): StoredConversation {
  const message = conversation.messages.at(-1)!
  const parts: MessagePart[] = [{ type: 'text', text: options[0]!.reply }]
  return { ...conversation, messages: [...conversation.messages, { ...message, parts }] }
}

/** Nothing answers a plan: why, with what somebody may have meant instead */
const unmade = ({ text, card }: NonNullable<Foreseen['nothing']>, told: string[]): Draft =>
  card ? { told, question: text, card } : { told: [text, ...told] }

export function createAnswerer(collaborators: Collaborators): Answerer {
  const { media } = collaborators
  const proposals = createProposals(collaborators)

  /** The plan that a wish leads to, as far as its videos hold it. */
  const planFor = ({ conversation, wish, remarks, foreseen }: Turn, wanted: Brief): Draft => {
    const { nothing, remarks: foretold = [], brief = wanted } = foreseen ?? {}
    const isKnown = (remark: string): boolean =>
      conversation.messages.some(({ parts }) =>
        parts.some((part) => part.type === 'text' && part.text.includes(remark)),
      )
    const seen = foretold.filter((remark) => !isKnown(remark))
    if (nothing) return unmade(nothing, [...seen, ...remarks])
    const draft = proposals.planned(conversation, brief, wish, remarks)
    const { family = 'auto' } = wish
    const isPlain = brief.level !== 'advanced' && family !== 'auto'
    const lack = isPlain ? [REPLIES.fastLook.replace('{look}', family)] : []
    const { passages = [] } = wish.latest?.said ?? {}
    const names = (wanted: string): boolean => passages.some(({ mark }) => mark === wanted)
    const descriptions = wish.latest ? descriptionsIn(wish.latest.said) : []
    const named = {
      topic: names('wanted'),
      place: names('from'),
      length: passages.some(isLength),
      // Whoever is shown all stories that they mean misses none of them.
      wanted: wish.latest && !isToldInFull(wish) ? wantedIn(wish.latest) : undefined,
      count: wish.latest && countIn(wish.latest),
      descriptions,
    }
    const told = [...seen, ...draft.told, ...lack]
    return { ...draft, told, planned: { brief: wanted, named } }
  }

  /** A question, a plan, or only what there is to say */
  const draftFor = (turn: Turn): Draft => {
    const { conversation, wish, videos, language, remarks, foreseen } = turn
    const { messages } = conversation
    const { latest } = wish
    if (wish.isArranged)
      return proposals.showSet(conversation, wish.sets!.at(-1)!, wish.made!, remarks)
    if (latest?.isOfUnknown && (latest.gone ?? wish.results!).titles.length > (latest.gone ? 0 : 1))
      return whichClipsOf(wish)
    const resources = proposals.resourcesOf(conversation)
    const used = { media: videos.map(({ mediaId }) => mediaId), resources }
    // "Here you are", with the video that was missing for what somebody has ordered before
    const hasCome = !wish.isDone && messages.at(-1)!.parts.some(({ type }) => type === 'media')
    const heard = { opening: REPLIES.fine, told: remarks }
    const question = openQuestionOf(wish, lengthOf(videos))
    if (question) {
      // "You decide": what is recommended stands first.
      if (isYes(latest)) return draftIn(withReply(conversation, question), language, foreseen)
      const isOpen = !wish.goal && latest && !changesPlan(latest.acts)
      const isFirst = messages.every(({ role }) => role === 'USER')
      // Nobody who only talks on has to be asked again what they want.
      if (isOpen && !isFirst && !hasCome) return heard
      return {
        isHelp: isOpen,
        opening: isOpen ? REPLIES[isFirst ? 'hello' : 'fine'] : undefined,
        told: [...notedIn(wish, used.media), ...remarks],
        question: isOpen ? REPLIES.helpQuestion : askedOnce(question, messages),
        card: { type: 'choices', options: question.options },
      }
    }
    const isPlan = isAgreed(wish) || isChanged(wish) || hasCome
    if (!isPlan) return heard
    if (isWithoutTopic(wish)) return { told: remarks, question: REPLIES.truth.offers.other }
    const brief = briefOf(wish, wish.goal!, used, language)
    if (brief.goal === 'EDIT' && videos.every(isTake)) brief.outputs = 1
    if (isAgreed(wish)) {
      const card = wish.stopped ? lastCardIn(messages) : openCardIn(messages)
      const { brief: proposed = brief, summary } = card ?? {}
      if (foreseen?.nothing) return unmade(foreseen.nothing, foreseen.remarks)
      const shown = foreseen?.brief ?? proposed
      const plan = (!foreseen && summary) || proposals.toldOf(conversation.userId, shown, wish).plan
      const again = wish.stopped === 'failed' ? `${REPLIES.failed} ${REPLIES.again}` : REPLIES.again
      const agreed = latest?.said.isAgain ? again : REPLIES.agreed
      const told = [agreed, ...(foreseen?.remarks ?? [])]
      const isUntold = !proposed.isForeseen && proposed.goal !== 'EDIT'
      return {
        ...proposals.propose(conversation.userId, shown, plan, { told }),
        planned: isUntold ? { brief: proposed, named: { topic: true, place: true } } : undefined,
      }
    }
    return planFor(turn, brief)
  }

  const asidesBeside = (turn: Turn, draft: Draft): Asides =>
    asidesOf(turn.wish.latest, whatHoldsIn(turn, draft, collaborators))

  /** What is written of a single result: a change of it, or a question. */
  const draftOfOne = (turn: Turn<Wish>): Draft => {
    const { conversation, wish, videos, language } = turn
    const [first] = videos
    const draft = proposals.proposeChange(conversation, wish, language)
    if (draft.card || !first || !wish.beside?.goal) return draft
    const there = { ...inOwnShape(wish.beside, first), latest: wish.latest }
    const asides = asidesBeside({ ...turn, wish: there, remarks: draft.told }, draft)
    return asides.told().length > 0 ? { told: [], asides } : draft
  }

  const draftIn = (
    conversation: StoredConversation,
    language: string,
    foreseen?: Foreseen,
  ): Draft => {
    const { userId, messages } = conversation
    if (latestTextIn(messages) === REPLIES.truth.offers.none)
      return { told: [REPLIES.truth.offers.other] }
    const facts = factsOf(conversation, collaborators)
    const wanted = wishOf(messages, facts)
    const used = filmsWanted(wanted, conversation, collaborators)
    const wish = withFilmsLetIn(wanted, used)
    const videos = used.map((id) => media.find(userId, id))
    const [first] = videos
    if (wish.baseProject) return draftOfOne({ conversation, wish, videos, language, remarks: [] })
    if (!first) return { told: [REPLIES[wish.links.length > 0 ? 'unknownLink' : 'askForVideo']] }
    const { latest } = wish
    const films = filmsOf(conversation, media).map(({ mediaId }) => mediaId)
    const seen = wordsSeen(films, facts, foreseen)
    const remarks =
      latest && isComplaint(latest, wish.isDone === true)
        ? []
        : [...remarksOn(latest, wish, seen), ...toolAnswersTo(wish, isFilmedUpright(first), seen)]
    const shaped = inOwnShape(wish, first)
    const turn = { conversation, wish: shaped, videos, language, remarks, foreseen }
    const draft = draftFor(turn)
    const asides = asidesBeside(turn, draft)
    // An answer to a question has buttons of its own.
    return { ...(asides.questions.length > 0 ? draft : withWays(draft, wish)), asides }
  }

  return (conversation, language, foreseen) => {
    const draft = draftIn(conversation, language, foreseen)
    const { card, planned, asides, isHelp, ways, ...words } = draft
    const { messages } = conversation
    const replyWith = (asked?: Asked[], offers?: Offer[]): Reply => {
      const beside = asides?.told(asked) ?? []
      // Whoever has asked about the film goes on from what it says.
      if (!offers || (card && !isHelp)) return { text: writtenOut(words, beside, messages), card }
      const text = writtenOut({ ...words, question: undefined }, beside, messages)
      return { text, card: offers.length > 0 ? { type: 'choices', options: offers } : undefined }
    }
    const reply = { ...replyWith(), planned, ways }
    if (!asides?.questions.length) return reply
    const used = { media: videosIn(conversation, media) }
    const heard = heardFilmsOf(conversation, collaborators)
    const films = filmsOf(conversation, media).map(({ mediaId }) => mediaId)
    const isOffered = !card || isHelp === true
    return { ...reply, open: { ...asides, ...used, heard, films, replyWith, isOffered } }
  }
}
