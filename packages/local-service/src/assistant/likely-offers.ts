import { sameStoryOf, USUAL_LENGTHS } from '../choosing/index.ts'
import type { Meanings } from '../meaning/likely-passages.ts'
import { type HeardVideo, wordsIn } from '../media/heard-video.ts'
import { askedOf, type AskedTopic, clockOf } from '../requests/index.ts'
import type { Brief } from '../runs/brief.ts'
import type { Taken } from '../runs/clips.ts'
import { isShownIn } from '../runs/meant-passages.ts'
import type { Reply } from './answers.ts'
import { REPLIES } from './replies.ts'

/** A topic that nobody names in videos that were heard, and what was shown of them already. */
export type Unheard = { topic: AskedTopic; brief: Brief; videos: HeardVideo[]; taken: Taken[] }

const MOST_OFFERS = 3

/** Nobody can tell for sure what is meant: the person chooses among the likeliest passages. */
export async function offerFor(
  { topic, brief, videos, taken }: Unheard,
  meanings: Meanings,
): Promise<Reply | undefined> {
  const passages = await meanings.passagesAbout(topic, videos, Infinity)
  const length = askedOf(brief.request).length ?? USUAL_LENGTHS.clip
  const others = passages.filter((passage) => !isShownIn(passage, taken)).slice(0, MOST_OFFERS)
  const options = others.flatMap((passage) => {
    const { quote, mediaId } = passage
    const video = videos.find(({ source }) => source.mediaId === mediaId)!
    const speech = { words: wordsIn(video), durationMs: video.source.durationMs ?? 0 }
    const story = sameStoryOf(speech, passage, length)
    if (!story) return []
    const [from, to] = [clockOf(story.startMs), clockOf(story.endMs)]
    const { offer } = REPLIES.truth
    const reply = offer.replace('{from}', from).replace('{to}', to)
    return [{ label: `“${quote}”`, detail: placeOf(story.startMs), reply }]
  })
  if (options.length === 0) return undefined
  const { meant, none } = REPLIES.truth.offers
  const text = meant.replace('{topic}', () => topic.phrase)
  return { text, card: { type: 'choices', options: [...options, { label: none, reply: none }] } }
}

/** In words: what follows a colon in a detail isn't shown. */
function placeOf(ms: number): string {
  const whole = Math.round(ms / 1_000)
  const [minutes, seconds] = [Math.floor(whole / 60), whole % 60]
  return minutes === 0 ? `at ${seconds} s` : `at ${minutes} min ${seconds} s`
}
