import { wordsWithin } from '../choosing/index.ts'
import { tellingStemsIn } from '../english/words.ts'
import type { Meanings } from '../meaning/likely-passages.ts'
import type { HeardVideo } from '../media/heard-video.ts'
import type { SpokenWord } from '../media/speech.ts'
import { clockOf } from '../requests/index.ts'
import { kindsAsked } from './questions-asked.ts'
import { filled, REPLIES } from './replies.ts'
import type { OpenQuestions, Reply } from './reply.ts'

/** Listens to videos, as long as somebody waits for it; nothing where that takes longer. */
export type Hear = (media: string[]) => Promise<HeardVideo[] | undefined>

/** From here on a passage mostly answers the question, and below the other none does. */
const LIKELY = { answer: 6, hint: 4.5 }
/** Nobody wants to read more to learn a name or a sum. */
const MOST_WORDS = 45
const WORDS_BEFORE = 10

/** An answer, and what to ask for to have it as a clip */
type Said = { text: string; clip?: string }

/** Of a long story, what is said around the first word of the question in the likeliest sentence */
function quoteFrom(story: SpokenWord[], stems: string[], sentenceMs: number) {
  const first = story.findIndex(({ start }) => start >= sentenceMs)
  const named = story.findIndex(
    ({ text }, at) => at >= first && tellingStemsIn(text).some((stem) => stems.includes(stem)),
  )
  const from = story.length > MOST_WORDS ? Math.max(first, named - WORDS_BEFORE) : 0
  const told = story.slice(from, from + MOST_WORDS)
  const [before, after] = [from > first, from + told.length < story.length]
  const quote = told.map(({ text }) => text).join(' ')
  return {
    time: clockOf(told[0]!.start),
    quote: `${before ? '…' : ''}${quote}${after ? '…' : ''}`,
  }
}

/** What films say of each question: the likeliest passage with its time, or that nobody says it. */
async function saidOf(
  questions: string[],
  videos: HeardVideo[],
  meanings: Meanings,
): Promise<Said[]> {
  const { said, near, nothing, silent, clip } = REPLIES.film
  const heard = videos.filter(({ hearing }) => hearing.kind === 'heard')
  if (heard.length === 0) return questions.map(() => ({ text: silent }))
  const topics = questions.map((phrase) => ({ phrase, stems: tellingStemsIn(phrase) }))
  const found = await meanings.passagesAbout(topics, heard)
  return found.map(([passage], at) => {
    if (!passage || passage.likeness < LIKELY.hint) return { text: nothing }
    const { mediaId, around, startMs } = passage
    const { hearing } = heard.find(({ source }) => source.mediaId === mediaId)!
    const story = wordsWithin(hearing.kind === 'heard' ? hearing.words : [], around)
    const text = passage.likeness < LIKELY.answer ? near : said
    return {
      text: filled(text, quoteFrom(story, topics[at]!.stems, startMs)),
      clip: filled(clip, { from: clockOf(around.startMs), to: clockOf(around.endMs) }),
    }
  })
}

/** Answers questions by what they mean, and those about the videos by what is said there. */
export async function answeredByMeaning(
  { questions, media, heard, isDone, replyWith }: OpenQuestions,
  meanings: Meanings,
  hear?: Hear,
): Promise<Reply> {
  const asked = await kindsAsked(questions)
  const ofFilm = asked.filter(({ kind }) => kind === 'inside')
  if (ofFilm.length === 0 || (heard.length === 0 && !hear)) return replyWith(asked)
  const videos = heard.length > 0 ? heard : await hear!(media)
  const texts = ofFilm.map((each) => questions[asked.indexOf(each)]!.text)
  const said = videos && (await saidOf(texts, videos, meanings))
  for (const [at, each] of ofFilm.entries()) each.said = said?.[at]!.text ?? REPLIES.film.listening
  const reply = replyWith(asked)
  const clip = said?.[0]?.clip
  // A plan that is open stays what there is to press.
  if (reply.card || !isDone || !clip) return reply
  const options = [{ label: REPLIES.film.offer, reply: clip }]
  return { ...reply, card: { type: 'choices', options } }
}
