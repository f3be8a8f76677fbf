import { SILENCE_MS, SPEAKING_PAUSE_MS, withoutPauses, withoutRetakes } from '../choosing/index.ts'
import type { StoredMedia } from '../media/media-record.ts'
import type { SpokenWord } from '../media/speech.ts'
import type { Hearing } from '../media/transcripts.ts'
import type { Sequel } from '../projects/clip-maker.ts'

/** A video of a run, and what is said in it. */
export type HeardVideo = { source: StoredMedia; hearing: Hearing }

export const wordsIn = ({ hearing }: HeardVideo): SpokenWord[] =>
  hearing.kind === 'heard' ? hearing.words : []

/** As if nobody had begun a sentence twice. */
export function withoutRetakesIn(video: HeardVideo): HeardVideo {
  const { source, hearing } = video
  if (hearing.kind !== 'heard') return video
  return { source, hearing: { ...hearing, words: withoutRetakes(hearing.words).words } }
}

export const retakesIn = (videos: HeardVideo[]): number =>
  videos.reduce((sum, video) => sum + withoutRetakes(wordsIn(video)).count, 0)

/** Cuts the silences out of parts of videos, and whatever is not among the words to keep. */
export function tidied(
  parts: Sequel[],
  { videos, kept, isPauseless }: { videos: HeardVideo[]; kept: HeardVideo[]; isPauseless: boolean },
): Sequel[] {
  const keptWords = new Set(kept.flatMap(wordsIn))
  const pauseMs = isPauseless ? SPEAKING_PAUSE_MS : SILENCE_MS
  return parts.flatMap((part) => {
    const words = videos.filter(({ source }) => source === part.source).flatMap(wordsIn)
    return withoutPauses(part, words, keptWords, pauseMs).map((range) => ({
      source: part.source,
      ...range,
    }))
  })
}
