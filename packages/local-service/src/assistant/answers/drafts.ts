import {
  type ForeseenResult,
  isInNewOrder,
  openPlanIn,
  setsIn,
  uncounted,
} from '@kavrix/service-records'

import { isTake, type StoredMedia } from '../../media/media-record.ts'
import type { GivenName } from '../../requests/index.ts'
import type { Foreseen } from '../../runs/foresight/fitted-plan.ts'
import { newStoriesIn } from '../../runs/foresight/foreseen-results.ts'
import type { PlannedResults } from '../../runs/price/new-results.ts'
import type { RecordStore } from '../../store/record-store.ts'
import type { MessagePart, StoredConversation } from '../conversation/conversation-shelf.ts'
import { lengthOf, videosIn } from '../conversation/conversation-videos.ts'
import { latestTextIn } from '../conversation/latest-text.ts'
import { resourcesSince } from '../conversation/resources.ts'
import { factsOf } from '../films/conversation-facts.ts'
import { filmsOf } from '../films/films-spoken-of.ts'
import { filmsWanted, withFilmsLetIn } from '../films/films-wanted.ts'
import { wordsSeen } from '../films/words-seen.ts'
import { REPLIES } from '../replies.ts'
import { planSeenFirst } from '../wish/clip-set/seen-first.ts'
import { titlesFound } from '../wish/clip-titles/titles-found.ts'
import { thereIn } from '../wish/clips-wanted/there/stories-known.ts'
import { wishOf } from '../wish/conversation-wish.ts'
import type { Facts } from '../wish/facts.ts'
import { withoutLostFilms } from '../wish/finished-clips/lost-films.ts'
import { foreseenInSequence } from '../wish/sequence/foreseen-sequence.ts'
import { changesPlan, type Wish } from '../wish/wish.ts'
import { asidesOf } from './asides/asides.ts'
import { type Collaborators as Known, whatHoldsIn } from './asides/what-holds.ts'
import { clipsStillTold, filmlessTold } from './clips-told/clips-told.ts'
import { remarksOn } from './limits.ts'
import { notedIn } from './noted.ts'
import { askedOnce, openQuestionOf, type Question } from './open-questions.ts'
import { newPlanFor, openPlanOf, planAgreedTo, planBesideOld } from './plan-drafts.ts'
import { isAgreed, isChanged, isComplaint, isWithoutTopic, isYes } from './plan-due.ts'
import { briefOf, inOwnShape, withReturning, withThoseStaying } from './plans-told/brief-writing.ts'
import { formerTold } from './plans-told/former-told.ts'
import { planToChoose } from './plans-told/plan-to-choose.ts'
import { createProposals } from './plans-told/proposals.ts'
import { goneTold, setShown } from './plans-told/sets-shown.ts'
import type { Asides, Draft, Turn } from './reply.ts'
import { toolAnswersTo } from './result-tools.ts'
import { withTitlesTold } from './titles-told.ts'
import { mayWantClips, withWays } from './ways-offered.ts'
import { whichClipsOf } from './which-clips.ts'

export type Collaborators = Known & { store: RecordStore; plannedResultsOf?: PlannedResults }

const isFilmedUpright = ({ width, height }: StoredMedia): boolean => (height ?? 0) > (width ?? 0)

/** As if the person had chosen the first answer */
function withReply(conversation: StoredConversation, { options }: Question): StoredConversation {
  const message = conversation.messages.at(-1)!
  const parts: MessagePart[] = [{ type: 'text', text: options[0]!.reply }]
  return { ...conversation, messages: [...conversation.messages, { ...message, parts }] }
}

/** Where nothing is to be planned, only what there is to say */
const heardIn = ({ remarks }: Turn): Draft => ({ opening: REPLIES.fine, told: remarks })

/** "Here you are", with the video that was missing for what somebody has ordered before */
const hasCome = ({ wish, conversation }: Turn): boolean =>
  !wish.isDone && conversation.messages.at(-1)!.parts.some(({ type }) => type === 'media')

/** Asks what has to be known before anything can be planned. */
function asking(turn: Turn, question: Question, media: string[]): Draft {
  const { conversation, wish, remarks } = turn
  const { messages } = conversation
  const isOpen = !wish.goal && wish.latest && !changesPlan(wish.latest.acts)
  const isFirst = messages.every(({ role }) => role === 'USER')
  // Nobody who only talks on has to be asked again what they want.
  if (isOpen && !isFirst && !hasCome(turn)) return heardIn(turn)
  return {
    isHelp: isOpen,
    opening: isOpen ? REPLIES[isFirst ? 'hello' : 'fine'] : undefined,
    told: [...notedIn(wish, media), ...remarks],
    question: isOpen ? REPLIES.helpQuestion : askedOnce(question, messages),
    card: { type: 'choices', options: question.options },
  }
}

/** Writes what there is to say to the latest message of a conversation, in its parts. */
export function createDrafts(collaborators: Collaborators) {
  const { media, projects } = collaborators
  const proposals = createProposals(collaborators)

  /** What becomes of clips that are there for nothing, or which of them are meant: that needs no film. */
  const draftOfSet = ({
    conversation,
    wish,
    remarks,
  }: Pick<Turn<Wish>, 'conversation' | 'wish' | 'remarks'>): Draft | undefined => {
    const { latest } = wish
    if (wish.isArranged)
      return setShown(
        conversation,
        { before: wish.sets!.at(-1)!, clips: wish.made!, sets: wish.sets, remarks },
        collaborators,
      )
    if (latest?.isOfUnknown && (latest.gone ?? wish.results!).titles.length > (latest.gone ? 0 : 1))
      return whichClipsOf(wish)
    if (latest?.askedFor) return goneTold(conversation, latest.askedFor, collaborators)
    if (latest?.stillThere) return { told: [clipsStillTold(wish.results!, latest.stillThere)] }
    return undefined
  }

  /** A question, a plan, or only what there is to say */
  const draftFor = (turn: Turn): Draft => {
    const ofSet = draftOfSet(turn)
    if (ofSet) return ofSet
    const { conversation, wish, videos, language, remarks, foreseen } = turn
    const { latest } = wish
    const used = {
      media: videos.map(({ mediaId }) => mediaId),
      resources: resourcesSince(conversation, media),
    }
    const question = openQuestionOf(wish, lengthOf(videos))
    if (question)
      // "You decide": what is recommended stands first.
      return isYes(latest)
        ? draftIn(withReply(conversation, question), language, foreseen)
        : asking(turn, question, used.media)
    if (!isAgreed(wish) && !isChanged(wish) && !hasCome(turn)) return heardIn(turn)
    if (isWithoutTopic(wish)) return { told: remarks, question: REPLIES.truth.offers.other }
    const besideOld = planBesideOld(turn, proposals)
    if (besideOld) return besideOld
    const own = projects.allOf(conversation.userId)
    const present = setsIn(conversation.messages).at(-1) ?? []
    const wanted = withReturning(briefOf(wish, wish.goal!, used, language), own)
    const brief = withThoseStaying(wanted, present)
    if (brief.goal === 'EDIT' && videos.every(isTake)) brief.outputs = 1
    if (isInNewOrder(brief, present)) brief.isOrdered = true
    brief.former = formerTold(conversation, factsOf(conversation, collaborators))
    return isAgreed(wish)
      ? planAgreedTo(turn, brief, proposals)
      : newPlanFor(turn, brief, proposals)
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
    const isToChoose = latestTextIn(messages) === REPLIES.steps.buttons.choose
    const there = isToChoose && thereIn(wishOf(messages.slice(0, -1), facts))
    if (there) {
      const used = { media: videosIn(conversation, media), language, foreseen }
      return planToChoose(conversation, there, used, facts, proposals)
    }
    const { titled, ...wanted } = planSeenFirst(wishOf(messages, facts))
    if (!titled) return draftOf(wanted, conversation, language, foreseen)
    const ofPlan = titled.ofPlanned.length > 0 ? openPlanOf(messages) : undefined
    const draft = titled.isOnly ? ofPlan : draftOf(wanted, conversation, language, foreseen)
    const { results } = thereIn(wanted) ?? {}
    const titlesFor = (clip: ForeseenResult, wanted: GivenName): string[] =>
      titlesFound({ ...clip, title: uncounted(clip.title) }, wanted, facts)
    return withTitlesTold(draft, titled, { userId, results, titlesFor }, collaborators.projects)
  }

  /** What was found for a plan, and its wish, with all clips in the order that the latest message tells */
  const inSequence = (
    wish: Wish,
    foreseen: Foreseen,
    { messages }: StoredConversation,
    facts: Facts,
  ) => {
    const open = openPlanIn(messages)?.parts.find((part) => part.type === 'brief')
    const known = (open && newStoriesIn(open.brief)) ?? []
    const text = latestTextIn(messages)
    const { brief, latest } = foreseenInSequence(foreseen.brief, wish, text, known, facts)
    const isOrdered = isInNewOrder(brief, setsIn(messages).at(-1) ?? []) || brief.isOrdered
    return { wish: { ...wish, latest }, foreseen: { ...foreseen, brief: { ...brief, isOrdered } } }
  }

  const draftOf = (
    wanted: Wish,
    conversation: StoredConversation,
    language: string,
    found?: Foreseen,
  ): Draft => {
    const { userId } = conversation
    const facts = factsOf(conversation, collaborators)
    const there = new Set(media.allOf(userId).map(({ mediaId }) => mediaId))
    const { wish: left, staying } = withoutLostFilms(wanted, facts, (id) => there.has(id))
    const lost = isChanged(wanted) ? filmlessTold(wanted, staying) : []
    if (lost.length > 0 && left.count === 0) return { told: lost }
    const used = filmsWanted(left, conversation, collaborators)
    const whole = withFilmsLetIn(left, used)
    const { wish, foreseen } = found
      ? inSequence(whole, found, conversation, facts)
      : { wish: whole, foreseen: found }
    const videos = used.map((id) => media.find(userId, id))
    const [first] = videos
    if (wish.baseProject) return draftOfOne({ conversation, wish, videos, language, remarks: [] })
    if (!first) {
      const missing = REPLIES[wish.links.length > 0 ? 'unknownLink' : 'askForVideo']
      return draftOfSet({ conversation, wish, remarks: [] }) ?? { told: [missing] }
    }
    const { latest } = wish
    const films = filmsOf(conversation, media).map(({ mediaId }) => mediaId)
    const seen = wordsSeen(films, facts, foreseen)
    const remarks =
      latest && isComplaint(latest, wish.isDone === true)
        ? []
        : [
            ...lost,
            ...remarksOn(latest, wish, seen),
            ...toolAnswersTo(wish, isFilmedUpright(first), seen),
          ]
    const shaped = inOwnShape(wish, first)
    const turn = { conversation, wish: shaped, videos, language, remarks, foreseen }
    const draft = draftFor(turn)
    const asides = asidesBeside(turn, draft)
    // An answer to a question has buttons of its own.
    const offering = asides.questions.length > 0 ? draft : withWays(draft, wish)
    return { ...offering, asides, isOfClips: latest && mayWantClips(latest) }
  }

  return draftIn
}
