import {
  beside,
  type Film,
  lengthOf,
  MOST_SHORTENED,
  openPassagesOf,
  sameStoryOf,
  speechIn,
  USUAL_LENGTHS,
  wordsWithin,
} from '../../choosing/index.ts'
import { tellingStemsIn } from '../../english/words.ts'
import { wordsIn } from '../../media/heard-video.ts'
import type { AskedTopic, ClipLength } from '../../requests/index.ts'
import type { TopicPassage } from '../film/wanted-passages.ts'
import { type Moment, spokenClipOf, storyTakenBy } from './moment.ts'

type Wish = { topic?: AskedTopic; count: number; length?: ClipLength }

/** So much more is only the air around the same words. */
const SAME_MS = 1_000

const asLong = (ms: number): ClipLength => ({ leastMs: 0, bestMs: ms, mostMs: ms + SAME_MS })

/** So many clips of passages that are probably about a topic, the likeliest first. */
export const clipsOfMeant = (
  film: Film,
  passages: TopicPassage[],
  { topic, count, length: asked }: Wish,
): Moment[] =>
  openPassagesOf(film, passages).reduce<Moment[]>((clips, passage) => {
    if (clips.length === count) return clips
    const free = beside(film, clips.map(storyTakenBy))
    const video = film.videos.find(({ source }) => source.mediaId === passage.mediaId)
    // Of a story that is too long, the likeliest sentence has to be seen; one that is too short stays
    // by itself.
    const storyMs = lengthOf(passage.around)
    const length = asked ?? (passage.isRange ? asLong(storyMs) : USUAL_LENGTHS.clip)
    const told = storyMs > length.mostMs * MOST_SHORTENED ? passage : passage.around
    const wanted = {
      ...length,
      leastMs: Math.min(length.leastMs, storyMs),
      bestMs: Math.min(length.bestMs, storyMs),
    }
    const { sentences: likenesses } = passage
    const story = video && sameStoryOf(speechIn(free, video), told, wanted, { topic, likenesses })
    if (!story) return clips
    const { source } = video
    const { isSaid, isSure, quote, topic: phrase } = passage
    const words = wordsWithin(wordsIn(video), story).map(({ text }) => text)
    const said = new Set(tellingStemsIn(words.join(' ')))
    const isWhole = tellingStemsIn(phrase).every((stem) => said.has(stem))
    const about = {
      topicShare: isSaid || isSure ? story.topicShare || 1 : 0,
      ...(!isWhole && { meant: { topic: phrase, quote } }),
    }
    return [...clips, { ...spokenClipOf(story, source), ...about }]
  }, [])
