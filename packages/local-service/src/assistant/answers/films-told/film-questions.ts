import {
  doOverlap,
  lengthOf,
  type LikelyPassage,
  type Part,
  wordsWithin,
} from '../../../choosing/index.ts'
import { stemOf, tellingStemsIn } from '../../../english/words.ts'
import type { Meanings } from '../../../meaning/likely-passages.ts'
import { type HeardVideo, wordsIn } from '../../../media/heard-video.ts'
import type { SpokenWord } from '../../../media/speech.ts'
import { clockOf, ORDINALS, type Reading } from '../../../requests/index.ts'
import type { ToldStory } from '../../../runs/brief.ts'
import { storiesIn } from '../../../runs/foresight/foreseen-results.ts'
import { lengthIn } from '../../../runs/foresight/spoken-length.ts'
import {
  type Asked,
  FURTHER,
  IN_THERE,
  isOfFilm,
  kindsAsked,
  namedIn,
  ownWordsIn,
  stemsSaidIn,
  subjectOf,
} from '../../questions/questions-asked.ts'
import type { Kind } from '../../questions/typical-questions.ts'
import { filled, REPLIES } from '../../replies.ts'
import type { Offer } from '../../wish/offer.ts'
import { offersOf, type Said } from '../../wish/offers/offered-parts.ts'
import type { OpenQuestions, Reply } from '../reply.ts'
import { clipsSayingOf, MOST_WORDS, quoteOf, showsMostOf } from './contents-told.ts'
import { askedOfStories, plannedTold, storiesTold } from './stories-told.ts'

/** Listens to videos, as long as somebody waits for it; nothing where that takes longer. */
export type Hear = (media: string[]) => Promise<HeardVideo[] | undefined>

/** From here on a passage mostly answers the question, and below the other hardly any does. */
const LIKELY = { answer: 9, hint: 4.5 }
/** Another place that is nearly as likely may be the one. */
const NEARLY = 0.85
/** Of a second place, to see if it is meant */
const FEWER_WORDS = 25
const WORDS_BEFORE = 10

/** With less of its likeness, a passage is about something else than the likeliest one. */
const GUESSED = 0.5
const MOST_OFFERS = 3

const textsOf = (words: SpokenWord[]): string[] => words.map(({ text }) => text)

/** Of a long story, what is said around the first word of the question in the likeliest sentence */
function partTold(story: SpokenWord[], stems: string[], sentenceMs: number, most: number) {
  const first = story.findIndex(({ start }) => start >= sentenceMs)
  const named = story.findIndex(
    ({ text }, at) => at >= first && tellingStemsIn(text).some((stem) => stems.includes(stem)),
  )
  const from = story.length > most ? Math.max(first, named - WORDS_BEFORE) : 0
  return { time: clockOf(story[from]!.start), quote: quoteOf(textsOf(story), from, most) }
}

/** What films say of a question: the likeliest passage with its time, or two where either may be meant. */
function saidOf(
  { text: question, subject, isOfClips }: FilmQuestion,
  passages: LikelyPassage[],
  heard: HeardVideo[],
  { clipWith, clipsSaying, state, toldParts, films }: OpenQuestions,
): Said {
  const { said, near, or, unsaid, nothing } = REPLIES.film
  const { there, nowhere } = REPLIES.film[state === 'plan' ? 'planned' : 'made']
  const tell = (text: string, passage: LikelyPassage, most: number): string => {
    const { mediaId, around, startMs } = passage
    const video = heard.find(({ source }) => source.mediaId === mediaId)!
    const story = wordsWithin(wordsIn(video), around)
    return filled(text, partTold(story, tellingStemsIn(subject), startMs, most))
  }
  const isUntold = ({ mediaId, around }: LikelyPassage): boolean =>
    !toldParts.some((part) => part.mediaId === mediaId && doOverlap(part, around))
  const isNew = (each: LikelyPassage): boolean => clipWith(each.around) === undefined
  const [first, second, ...others] = FURTHER.test(question)
    ? passages.filter((each) => isNew(each) && isUntold(each))
    : passages
  const inFilm = stemsSaidIn(heard)
  const words = ownWordsIn(question)
  const isAnswer = first && first.likeness >= LIKELY.answer
  const isUnsaid = words.length > 0 && !words.some((word) => inFilm.has(stemOf(word)))
  const none = isUnsaid && !isAnswer ? [filled(unsaid, { words: namedIn(question) })] : []
  if (!first || (none.length > 0 && first.likeness < LIKELY.hint))
    return { text: none[0] ?? nothing, offers: [], parts: [] }
  const nearly = [first, ...(second ? [second] : [])].filter(
    ({ likeness }) => likeness >= NEARLY * first.likeness,
  )
  const isEither = none.length === 0 && nearly.length > 1
  const own = isOfClips ? clipsSaying(words) : { all: [], isAny: false }
  // Who asks if clips have what is only said elsewhere means nothing that comes close to it.
  const isElsewhere = isOfClips && !own.isAny && words.some((word) => inFilm.has(stemOf(word)))
  // Of two places that may be meant, it is mostly the one that a clip has, down to its sentence.
  const shown =
    isAnswer && !isElsewhere ? nearly.find((each) => clipWith(each) !== undefined) : undefined
  const title = shown ? clipWith(shown) : own.all[0]
  const has = title ? [filled(there, { title })] : []
  if (title && isOfClips) {
    const quoted = shown ? [tell(said, shown, FEWER_WORDS)] : []
    return { text: [...has, ...quoted].join(' '), offers: [], parts: [] }
  }
  const [likeliest, other] = shown && shown !== first ? [shown, first] : [first, second!]
  const text = [
    ...has,
    ...(isOfClips && isAnswer && !own.isAny ? [nowhere] : []),
    ...none,
    tell(isAnswer ? said : near, likeliest, MOST_WORDS),
    ...(isEither ? [tell(or, other, FEWER_WORDS)] : []),
  ].join(' ')
  const likely = [first, ...(second ? [second] : []), ...others]
    .filter((each) => isNew(each) && each.likeness >= GUESSED * first.likeness)
    .slice(0, MOST_OFFERS)
  const quoted = likely.map(({ quote, around }): [string, Part] => [quote, around])
  const parts = (isEither ? nearly : [first]).map(({ around }) => around)
  return { text, offers: offersOf(quoted, { isFurther: state === 'made', films }), parts }
}

/** A question about the film, with what it is about by its own words or by those before it */
type FilmQuestion = { text: string; subject: string; isOfClips: boolean }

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

const partsOf = ({ mediaId, startMs, endMs, parts = [{ startMs, endMs }] }: ToldStory): Part[] =>
  parts.map((part) => ({ ...part, mediaId }))

type Clips = Pick<OpenQuestions, 'clipWith' | 'clipsSaying'>

/** What a plan makes, and what stays beside that */
const together = (made: Clips, staying: Clips): Clips => ({
  clipWith: (part) => made.clipWith(part) ?? staying.clipWith(part),
  clipsSaying: (words) => {
    const [own, others] = [made.clipsSaying(words), staying.clipsSaying(words)]
    return { all: [...own.all, ...others.all], isAny: own.isAny || others.isAny }
  },
})

/** What a plan will show, as if its clips were there */
const ofStories = (stories: ToldStory[], heard: HeardVideo[]): Clips => ({
  clipWith: (part) =>
    stories.find((story) => partsOf(story).some((each) => showsMostOf(each, part)))?.title,
  clipsSaying: clipsSayingOf(
    stories.map((story) => ({
      title: story.title,
      said: () =>
        heard
          .filter(({ source }) => source.mediaId === story.mediaId)
          .flatMap((video) =>
            partsOf(story).flatMap((part) => textsOf(wordsWithin(wordsIn(video), part))),
          )
          .join(' '),
    })),
  ),
})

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
