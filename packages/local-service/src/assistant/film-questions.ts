import { type LikelyPassage, type Stretch, wordsWithin } from '../choosing/index.ts'
import { stemOf, tellingStemsIn } from '../english/words.ts'
import type { Meanings } from '../meaning/likely-passages.ts'
import { type HeardVideo, wordsIn } from '../media/heard-video.ts'
import type { SpokenWord } from '../media/speech.ts'
import { clockOf } from '../requests/index.ts'
import { MOST_WORDS, quoteOf } from './contents-told.ts'
import { offersOf, type Said } from './offered-parts.ts'
import {
  type Asked,
  isOfFilm,
  kindsAsked,
  namedIn,
  ownWordsIn,
  stemsSaidIn,
  subjectOf,
} from './questions-asked.ts'
import { filled, REPLIES } from './replies.ts'
import type { OpenQuestions, Reply } from './reply.ts'
import { strongestTold } from './strongest-told.ts'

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

/** "Is there more about her?" wants what no clip shows. */
const FURTHER = /\b(?:more|else|other|another)\b/i

/** What films say of a question: the likeliest passage with its time, or two where either may be meant. */
function saidOf(
  { text: question, subject, isOfClips }: FilmQuestion,
  passages: LikelyPassage[],
  heard: HeardVideo[],
  { clipWith, state }: OpenQuestions,
): Said {
  const { said, near, or, unsaid, nothing, there, nowhere } = REPLIES.film
  const tell = (text: string, passage: LikelyPassage, most: number): string => {
    const { mediaId, around, startMs } = passage
    const video = heard.find(({ source }) => source.mediaId === mediaId)!
    const story = wordsWithin(wordsIn(video), around)
    return filled(text, partTold(story, tellingStemsIn(subject), startMs, most))
  }
  const isNew = ({ around }: LikelyPassage): boolean => clipWith(around) === undefined
  const [first, second, ...others] = FURTHER.test(question) ? passages.filter(isNew) : passages
  const inFilm = stemsSaidIn(heard)
  const words = ownWordsIn(question)
  const isAnswer = first && first.likeness >= LIKELY.answer
  const isUnsaid = words.length > 0 && !words.some((word) => inFilm.has(stemOf(word)))
  const none = isUnsaid && !isAnswer ? [filled(unsaid, { words: namedIn(question) })] : []
  if (!first || (none.length > 0 && first.likeness < LIKELY.hint))
    return { text: none[0] ?? nothing, offers: [] }
  const isEither = none.length === 0 && second && second.likeness >= NEARLY * first.likeness
  const title = clipWith(first.around)
  if (title && isOfClips) return { text: filled(there, { title }), offers: [] }
  const text = [
    ...(title ? [filled(there, { title })] : isOfClips ? [nowhere] : []),
    ...none,
    tell(isAnswer ? said : near, first, MOST_WORDS),
    ...(isEither ? [tell(or, second, FEWER_WORDS)] : []),
  ].join(' ')
  const likely = [first, ...(second ? [second] : []), ...others]
    .filter((each) => isNew(each) && each.likeness >= GUESSED * first.likeness)
    .slice(0, MOST_OFFERS)
  const quoted = likely.map(({ quote, around }): [string, Stretch] => [quote, around])
  return { text, offers: offersOf(quoted, { isFurther: state === 'made' }) }
}

/** What a film is about is mostly said at its start. */
const beginningOf = ([video]: HeardVideo[]): string =>
  filled(REPLIES.film.begins, { quote: quoteOf(textsOf(wordsIn(video!))) })

/** A question about the film, with what it is about by its own words or by those before it */
type FilmQuestion = { text: string; subject: string; isOfClips: boolean }

/** Answers questions by what they mean, and those about the videos by what is said there. */
export async function answeredByMeaning(
  open: OpenQuestions,
  meanings: Meanings,
  hear?: Hear,
): Promise<Reply> {
  const { questions, media, heard, state, offer: further, replyWith } = open
  const asked = await kindsAsked(questions, heard, open)
  const subjects = questions.map((question) => subjectOf(question, open))
  // Before there are any clips, only the film tells which parts are the best.
  const isOfBest = ({ kind }: Asked): boolean => state === 'none' && kind === 'best'
  const ofFilm = asked.flatMap((each, at) =>
    isOfFilm(each) || isOfBest(each)
      ? { each, text: questions[at]!.text, subject: `${open.beside} ${subjects[at]}`.trim() }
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
  const answerTo = async ({ each, text, subject }: (typeof ofFilm)[0], at: number) => {
    if (!spoken?.length) return { text: REPLIES.film[spoken ? 'silent' : 'listening'], offers: [] }
    if (isOfBest(each)) return strongestTold(text, spoken, meanings)
    if (each.kind === 'about') return { text: beginningOf(spoken), offers: [] }
    const isOfClips = state === 'made' && each.kind === 'shown'
    return saidOf({ text, subject, isOfClips }, found[at] ?? [], spoken, open)
  }
  const answers: Said[] = await Promise.all(ofFilm.map(answerTo))
  for (const [at, { each }] of ofFilm.entries()) each.said = answers[at]!.text
  const reply = replyWith(asked, state === 'plan' ? [] : answers.flatMap(({ offers }) => offers))
  return { ...reply, ofFilm: subjects[asked.indexOf(ofFilm.at(-1)!.each)] }
}
