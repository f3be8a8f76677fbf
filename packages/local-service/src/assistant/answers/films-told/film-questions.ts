import { lengthOf } from '../../../choosing/index.ts'
import { tellingStemsIn } from '../../../english/words.ts'
import type { Meanings } from '../../../meaning/likely-passages.ts'
import { type HeardVideo, wordsIn } from '../../../media/heard-video.ts'
import { ORDINALS, type Reading } from '../../../requests/index.ts'
import { storiesIn } from '../../../runs/foresight/foreseen-results.ts'
import { lengthIn } from '../../../runs/foresight/spoken-length.ts'
import {
  type Asked,
  FURTHER,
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

/** Answers questions by what they mean, and those about the videos by what is said there. */
export async function answeredByMeaning(
  open: OpenQuestions,
  meanings: Meanings,
  hear?: Hear,
): Promise<Reply> {
  const { questions, media, heard, state, plan, offer: further, replyWith } = open
  const isOffered = open.isOffered && state !== 'plan'
  const asked = await kindsAsked(questions, heard, open)
  const subjects = questions.map((question) => subjectOf(question, open))
  // Before there are any clips, only the film tells which parts are the best.
  const isOfBest = ({ kind }: Asked): boolean => state === 'none' && kind === 'best'
  const isOfStories = (each: Asked): boolean => isOfBest(each) || OF_STORIES.has(each.kind)
  const stories = state === 'plan' && plan ? storiesIn(plan) : []
  const planned = stories.length > 0 ? stories : undefined
  const isOfPlanned = ({ kind }: Asked, { text }: Reading): boolean =>
    planned !== undefined &&
    (OF_PLANNED.has(kind) ||
      (text.match(PLACE) ?? []).length > 1 ||
      (OF_STORIES.has(kind) && kind !== 'about' && !FURTHER.test(text)))
  const ofFilm = asked.flatMap((each, at) =>
    isOfFilm(each) || isOfBest(each) || isOfPlanned(each, questions[at]!)
      ? {
          each,
          text: questions[at]!.text,
          subject: `${open.beside} ${subjects[at]}`.trim(),
          isOfPlan: isOfPlanned(each, questions[at]!),
        }
      : [],
  )
  if (ofFilm.length === 0 || (heard.length === 0 && !hear)) {
    const reply = replyWith(asked)
    const isOfPrice = asked.some(({ kind }) => kind === 'price')
    return further && isOfPrice && !reply.card
      ? { ...reply, card: { type: 'choices', options: [further] } }
      : reply
  }
  const videos = heard.length > 0 ? heard : await hear!(media)
  const spoken = videos?.filter((video) => wordsIn(video).length > 0)
  const topics = ofFilm.map(({ subject }) => ({ phrase: subject, stems: tellingStemsIn(subject) }))
  const found = spoken?.length ? await meanings.passagesAbout(topics, spoken) : []
  const isOfClips = ({ each, text }: (typeof ofFilm)[0]): boolean =>
    each.kind === 'shown' || IN_THERE.test(text)
  const clips = planned && spoken ? together(ofStories(planned, spoken), open) : open
  const answerTo = async (one: (typeof ofFilm)[0], at: number): Promise<Said> => {
    const { each, text, subject } = one
    const nothing = { offers: [], parts: [] }
    if (!spoken?.length) return { text: REPLIES.film[spoken ? 'silent' : 'listening'], ...nothing }
    if (one.isOfPlan) return { text: plannedTold(planned!, spoken), ...nothing }
    if (isOfStories(each)) {
      const shown = planned ?? open.shownParts
      const films = { ids: open.films, likely: media }
      const known = { subject, told: open.toldParts, shown, state, isOffered, ...films }
      return storiesTold(text, spoken, meanings, known)
    }
    const isOfThose = isOfClips(one) && (state === 'made' || planned !== undefined)
    return saidOf({ text, subject, isOfClips: isOfThose }, found[at] ?? [], spoken, {
      ...open,
      ...clips,
    })
  }
  const answers: Said[] = await Promise.all(ofFilm.map(answerTo))
  for (const [at, { each }] of ofFilm.entries()) each.said = answers[at]!.text
  // "What does he say about the boat, and how long is that part?"
  const [part] = answers.flatMap(({ parts }) => parts)
  for (const [at, each] of asked.entries())
    if (part && each.kind === 'length' && OF_PART.test(questions[at]!.text))
      each.said = filled(REPLIES.lengths.one, { total: lengthIn(lengthOf(part)) })
  const reply = replyWith(asked, isOffered ? offersIn(answers) : [])
  const { each, subject, isOfPlan } = ofFilm.at(-1)!
  return {
    ...reply,
    ofFilm:
      !isOfPlan && isOfStories(each) ? askedOfStories(subject) : subjects[asked.indexOf(each)],
    toldParts: answers.flatMap(({ parts }) => parts),
  }
}
