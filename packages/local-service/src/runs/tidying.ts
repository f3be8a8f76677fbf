import { SILENCE_MS, SPEAKING_PAUSE_MS, withoutPauses, withoutRetakes } from '../choosing/index.ts'
import { type HeardVideo, wordsIn } from '../media/heard-video.ts'
import type { SpokenWord } from '../media/speech.ts'
import type { Sequel } from '../projects/clip-maker.ts'
import type { Taken } from './moment.ts'

/** A video as if its silences and bad takes had never been filmed. */
export type TidyVideo = {
  /** It is as long as what is left, and its words come at the times that they get there. */
  video: HeardVideo
  /** What to show of the real video for a stretch of the tidy one. */
  partsOf: (stretch: { startMs: number; endMs: number }) => Sequel[]
  /** What is left in the tidy video of a stretch of the real one. */
  stretchesOf: (taken: Taken) => Taken[]
}

type Wish = { isPauseless: boolean; isRetakeless: boolean }

export const retakesIn = (videos: HeardVideo[]): number =>
  videos.reduce((sum, video) => sum + withoutRetakes(wordsIn(video)).count, 0)

export function tidyVideoOf(video: HeardVideo, { isPauseless, isRetakeless }: Wish): TidyVideo {
  const { source, hearing } = video
  const said = wordsIn(video)
  const kept = new Set(isRetakeless ? withoutRetakes(said).words : said)
  const whole = { startMs: 0, endMs: source.durationMs ?? 0 }
  let lengthMs = 0
  const pieces = withoutPauses(whole, said, kept, isPauseless ? SPEAKING_PAUSE_MS : SILENCE_MS).map(
    ({ startMs, endMs }) => {
      const atMs = lengthMs
      lengthMs += endMs - startMs
      return { startMs, endMs, atMs }
    },
  )
  const wordsOf = ({ startMs, endMs, atMs }: (typeof pieces)[number]): SpokenWord[] =>
    [...kept]
      .filter(({ start }) => start >= startMs && start < endMs)
      .map((word) => {
        const { start, end } = word
        return { ...word, start: start - startMs + atMs, end: end - startMs + atMs }
      })
  return {
    video:
      hearing.kind === 'heard'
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
        .filter(({ startMs, endMs }) => endMs > startMs),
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
