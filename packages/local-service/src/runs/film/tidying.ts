import {
  lengthOf,
  SILENCE_MS,
  SPEAKING_PAUSE_MS,
  type Stretch,
  withoutPauses,
  withoutRetakes,
} from '../../choosing/index.ts'
import { type HeardVideo, wordsIn } from '../../media/heard-video.ts'
import type { SpokenWord } from '../../media/speech.ts'
import type { Sequel } from '../../projects/clip-maker.ts'
import type { Asked } from '../../requests/index.ts'
import type { Taken } from './moment.ts'
import { questionsIn } from './questions.ts'

/** A video as if its silences, its bad takes or its questions had never been filmed. */
type TidyVideo = {
  /** It is as long as what is left, and its words come at the times that they get there. */
  video: HeardVideo
  /** What to show of the real video for a stretch of the tidy one. */
  partsOf: (stretch: Stretch) => Sequel[]
  /** What is left in the tidy video of a stretch of the real one. */
  stretchesOf: (taken: Taken) => Taken[]
}

export const retakesIn = (videos: HeardVideo[]): number =>
  videos.reduce((sum, video) => sum + withoutRetakes(wordsIn(video)).count, 0)

/** The air around a word may reach into what is shown before it or behind it. */
const AIR_MS = 400

/** What is left of a video where something is cut out wherever it stands. */
type Left = { kept: SpokenWord[]; stretches: Stretch[]; questions?: Map<SpokenWord, string> }

/** "And did they?" keeps a story going. */
const FEWEST_ASKED = 4

/** What is asked before the first word of each answer. */
function questionsBefore(said: SpokenWord[]): Map<SpokenWord, string> {
  const questions = new Map<SpokenWord, string>()
  let asked: string[] = []
  for (const word of said) {
    if (!word.isOfAsker && asked.length >= FEWEST_ASKED) questions.set(word, asked.join(' '))
    asked = word.isOfAsker ? [...asked, word.text] : []
  }
  return questions
}

const wholeOf = ({ source }: HeardVideo): Stretch => ({ startMs: 0, endMs: source.durationMs ?? 0 })

/** Nothing where a video stays whole. */
function leftOf(video: HeardVideo, { isPauseless, isRetakeless, places }: Asked): Left | undefined {
  const said = wordsIn(video)
  const isAskerless = places.some((place) => questionsIn(video, place) === 'each')
  if (!(isPauseless || isRetakeless || isAskerless) || said.length === 0) return undefined
  const last = isRetakeless ? withoutRetakes(said).words : said
  const kept = isAskerless ? last.filter(({ isOfAsker }) => !isOfAsker) : last
  const pauseMs = isPauseless ? SPEAKING_PAUSE_MS : isRetakeless ? SILENCE_MS : Infinity
  return {
    kept,
    stretches: withoutPauses(wholeOf(video), said, new Set(kept), pauseMs),
    questions: isAskerless ? questionsBefore(said) : undefined,
  }
}

export function tidyVideoOf(video: HeardVideo, asked: Asked): TidyVideo {
  const { source, hearing } = video
  const left = leftOf(video, asked)
  const { kept, stretches, questions }: Left = left ?? { kept: [], stretches: [wholeOf(video)] }
  let lengthMs = 0
  const pieces = stretches.map(({ startMs, endMs }) => {
    const atMs = lengthMs
    lengthMs += endMs - startMs
    return { startMs, endMs, atMs }
  })
  const wordsOf = ({ startMs, endMs, atMs }: (typeof pieces)[number]): SpokenWord[] =>
    kept
      .filter(({ start }) => start >= startMs && start < endMs)
      .map((word) => {
        const { start, end } = word
        const question = questions?.get(word)
        return { ...word, start: start - startMs + atMs, end: end - startMs + atMs, question }
      })
  return {
    video:
      left && hearing.kind === 'heard'
        ? {
            source: { ...source, durationMs: lengthMs },
            hearing: { ...hearing, words: pieces.flatMap(wordsOf) },
          }
        : video,
    partsOf: (stretch) =>
      pieces
        .map(({ startMs, endMs, atMs }) => ({
          source,
          startMs: startMs + Math.max(0, stretch.startMs - atMs),
          endMs: Math.min(endMs, startMs + stretch.endMs - atMs),
        }))
        .filter((part) => lengthOf(part) > AIR_MS),
    stretchesOf: (taken) =>
      pieces
        .map(({ startMs, endMs, atMs }) => ({
          ...taken,
          startMs: atMs + Math.max(0, taken.startMs - startMs),
          endMs: atMs + Math.min(endMs, taken.endMs) - startMs,
        }))
        .filter(({ startMs, endMs }) => endMs > startMs),
  }
}
