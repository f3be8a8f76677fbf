import { doOverlap, type LikelyPassage, type Part, wordsWithin } from '../../../choosing/index.ts'
import { stemOf, tellingStemsIn } from '../../../english/words.ts'
import { type HeardVideo, wordsIn } from '../../../media/heard-video.ts'
import type { SpokenWord } from '../../../media/speech.ts'
import { clockOf } from '../../../requests/index.ts'
import { FURTHER, namedIn, ownWordsIn, stemsSaidIn } from '../../questions/question-words.ts'
import { filled, REPLIES } from '../../replies.ts'
import { offersOf, type Said } from '../../wish/offers/offered-parts.ts'
import type { OpenQuestions } from '../reply.ts'
import { MOST_WORDS, quoteOf } from './contents-told.ts'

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

export const textsOf = (words: SpokenWord[]): string[] => words.map(({ text }) => text)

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
export function saidOf(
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
