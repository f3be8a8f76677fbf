import { lengthOf } from '../../../choosing/index.ts'
import { tellingStemsIn } from '../../../english/words.ts'
import type { Meanings } from '../../../meaning/likely-passages.ts'
import { type HeardVideo, wordsIn } from '../../../media/heard-video.ts'
import { ORDINALS } from '../../../requests/index.ts'
import type { ToldStory } from '../../../runs/brief.ts'
import { storiesIn } from '../../../runs/foresight/foreseen-results.ts'
import { lengthIn } from '../../../runs/foresight/spoken-length.ts'
import { FURTHER } from '../../questions/question-words.ts'
import {
  type Asked,
  IN_THERE,
  isOfFilm,
  kindsAsked,
  subjectOf,
} from '../../questions/questions-asked.ts'
import type { Kind } from '../../questions/typical-questions.ts'
import { filled, REPLIES } from '../../replies.ts'
import type { Offer } from '../../wish/offer.ts'
import type { Said } from '../../wish/offers/offered-parts.ts'
import type { OpenQuestions, Reply } from '../reply.ts'
import { ofStories, together } from './clips-planned.ts'
import { saidOf } from './passages-told.ts'
import { askedOfStories, plannedTold, storiesTold } from './stories-told.ts'

/** Listens to videos, as long as somebody waits for it; nothing where that takes longer. */
export type Hear = (media: string[]) => Promise<HeardVideo[] | undefined>

const OF_PART = /\b(?:that|this) (?:part|bit|passage|story|scene|moment)\b/i
/** "Is the first one the flood, and the second one the rescue?" */
const PLACE = new RegExp(String.raw`\bthe (?:${ORDINALS.join('|')}|last)\b`, 'gi')
const OF_STORIES = new Set<Kind>(['about', 'stories'])
/** What somebody asks about clips that are only planned, the plan knows. */
const OF_PLANNED = new Set<Kind>(['best', 'contents', 'there'])

/** Two questions may be answered by the same stories. */
const offersIn = (answers: Said[]): Offer[] => [
  ...new Map(answers.flatMap(({ offers }) => offers.map((offer) => [offer.reply, offer]))).values(),
]

/** A question that films answer, or a plan that has told what it shows of them */
type OfFilm = {
  each: Asked
  text: string
  subject: string
  isOfStories: boolean
  isOfPlan: boolean
}

function questionsOfFilm(
  asked: Asked[],
  subjects: string[],
  hasPlan: boolean,
  { questions, state, beside }: OpenQuestions,
): OfFilm[] {
  return asked.flatMap((each, at) => {
    const { kind } = each
    const { text } = questions[at]!
    // Before there are any clips, only the film tells which parts are the best.
    const isOfBest = state === 'none' && kind === 'best'
    const isOfStories = OF_STORIES.has(kind)
    const isOfPlan =
      hasPlan &&
      (OF_PLANNED.has(kind) ||
        (text.match(PLACE) ?? []).length > 1 ||
        (isOfStories && kind !== 'about' && !FURTHER.test(text)))
    if (!isOfFilm(each) && !isOfBest && !isOfPlan) return []
    const subject = `${beside} ${subjects[at]}`.trim()
    return { each, text, subject, isOfStories: isOfBest || isOfStories, isOfPlan }
  })
}

/** What no film has to answer; whoever asks what further clips cost may order them. */
function repliedTo(asked: Asked[], { offer, replyWith }: OpenQuestions): Reply {
  const reply = replyWith(asked)
  const isOfPrice = asked.some(({ kind }) => kind === 'price')
  return offer && isOfPrice && !reply.card
    ? { ...reply, card: { type: 'choices', options: [offer] } }
    : reply
}

/** What films in which somebody speaks say of each question, or what a plan will show of them */
async function saidOfEach(
  asked: OfFilm[],
  spoken: HeardVideo[],
  planned: ToldStory[],
  open: OpenQuestions,
  meanings: Meanings,
): Promise<Said[]> {
  const { state, media, films } = open
  const hasPlan = planned.length > 0
  const topics = asked.map(({ subject }) => ({ phrase: subject, stems: tellingStemsIn(subject) }))
  const found = await meanings.passagesAbout(topics, spoken)
  const known = {
    told: open.toldParts,
    shown: hasPlan ? planned : open.shownParts,
    state,
    isOffered: open.isOffered && state !== 'plan',
    ids: films,
    likely: media,
  }
  const clips = hasPlan ? { ...open, ...together(ofStories(planned, spoken), open) } : open
  const answerTo = async (one: OfFilm, at: number): Promise<Said> => {
    const { each, text, subject } = one
    if (one.isOfPlan) return { text: plannedTold(planned, spoken), offers: [], parts: [] }
    if (one.isOfStories) return storiesTold(text, spoken, meanings, { subject, ...known })
    const isOfClips =
      (each.kind === 'shown' || IN_THERE.test(text)) && (state === 'made' || hasPlan)
    return saidOf({ text, subject, isOfClips }, found[at] ?? [], spoken, clips)
  }
  return Promise.all(asked.map(answerTo))
}

/** Answers questions by what they mean, and those about the videos by what is said there. */
export async function answeredByMeaning(
  open: OpenQuestions,
  meanings: Meanings,
  hear?: Hear,
): Promise<Reply> {
  const { questions, media, heard, state, plan, replyWith } = open
  const asked = await kindsAsked(questions, heard, open)
  const subjects = questions.map((question) => subjectOf(question, open))
  const planned = state === 'plan' && plan ? storiesIn(plan) : []
  const ofFilm = questionsOfFilm(asked, subjects, planned.length > 0, open)
  if (ofFilm.length === 0 || (heard.length === 0 && !hear)) return repliedTo(asked, open)
  const videos = heard.length > 0 ? heard : await hear!(media)
  const spoken = videos?.filter((video) => wordsIn(video).length > 0)
  const nothing = { text: REPLIES.film[spoken ? 'silent' : 'listening'], offers: [], parts: [] }
  const answers = spoken?.length
    ? await saidOfEach(ofFilm, spoken, planned, open, meanings)
    : ofFilm.map((): Said => nothing)
  for (const [at, { each }] of ofFilm.entries()) each.said = answers[at]!.text
  // "What does he say about the boat, and how long is that part?"
  const [part] = answers.flatMap(({ parts }) => parts)
  for (const [at, each] of asked.entries())
    if (part && each.kind === 'length' && OF_PART.test(questions[at]!.text))
      each.said = filled(REPLIES.lengths.one, { total: lengthIn(lengthOf(part)) })
  const isOffered = open.isOffered && state !== 'plan'
  const { each, subject, isOfStories, isOfPlan } = ofFilm.at(-1)!
  return {
    ...replyWith(asked, isOffered ? offersIn(answers) : []),
    ofFilm: !isOfPlan && isOfStories ? askedOfStories(subject) : subjects[asked.indexOf(each)],
    toldParts: answers.flatMap(({ parts }) => parts),
  }
}
