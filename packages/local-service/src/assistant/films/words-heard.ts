import {
  type ClipSentence,
  type Part,
  speechIn,
  spokenSentencesOf,
  storyPartsIn,
  storySentencesOf,
  type Stretch,
  titlesShowing,
  wordsWithin,
} from '../../choosing/index.ts'
import { type HeardVideo, wordsIn } from '../../media/heard-video.ts'
import type { MediaShelf } from '../../media/media-shelf.ts'
import type { SpokenWord } from '../../media/speech.ts'
import type { Transcripts } from '../../media/transcripts.ts'
import { heardVideosOf } from '../../runs/film/heard-videos.ts'

type Collaborators = { media: MediaShelf; transcripts: Pick<Transcripts, 'hearingOf'> }

/** What is said in films, as far as somebody has listened to them */
export function createWordsHeard({ media, transcripts }: Collaborators) {
  const heardOf = (mediaIds: string[]): HeardVideo[] =>
    heardVideosOf({ media: mediaIds }, { media, transcripts })
  // Many ask for the same words, and reading those of hours takes long.
  const heard = new Map<string, HeardVideo | undefined>()
  const heardIn = (mediaId: string): HeardVideo | undefined => {
    if (!heard.has(mediaId)) heard.set(mediaId, heardOf([mediaId])[0])
    return heard.get(mediaId)
  }
  const sentences = new Map<string, Part[]>()
  const sentencesIn = (video: HeardVideo): Part[] => {
    const { mediaId } = video.source
    if (!sentences.has(mediaId)) {
      const all = spokenSentencesOf(wordsIn(video))
      sentences.set(
        mediaId,
        all.map(({ startMs, endMs }) => ({ mediaId, startMs, endMs })),
      )
    }
    return sentences.get(mediaId)!
  }
  /** Those of all sentences of a video that mostly lie in these parts, by their places */
  const sentencesWithin = (video: HeardVideo, parts: Part[]): number[] =>
    sentencesIn(video).flatMap(({ startMs, endMs }, at) => {
      const middle = (startMs + endMs) / 2
      return parts.some((part) => middle >= part.startMs && middle < part.endMs) ? at : []
    })
  const wordsOf = (part: Part): SpokenWord[] => {
    const video = heardIn(part.mediaId)
    return video ? wordsWithin(wordsIn(video), part) : []
  }
  const said = new Map<string, string>()
  const saidWithin = (part: Part): string => {
    const key = `${part.mediaId} ${part.startMs} ${part.endMs}`
    const text =
      said.get(key) ??
      wordsOf(part)
        .map(({ text }) => text)
        .join(' ')
    said.set(key, text)
    return text
  }
  const spokenAround = (parts: Part[], planned?: Stretch[]): ClipSentence[] | undefined => {
    const video = parts[0] && heardIn(parts[0].mediaId)
    if (!video || wordsIn(video).length === 0) return undefined
    return storySentencesOf(speechIn({ videos: [video], barred: [] }, video), parts, planned)
  }
  const storiesIn = (mediaId: string): Part[] => {
    const video = heardIn(mediaId)
    return video ? storyPartsIn(speechIn({ videos: [video], barred: [] }, video), mediaId) : []
  }
  const titlesWithin = (part: Part, isOpen?: (title: string) => boolean): string[] => {
    const video = heardIn(part.mediaId)
    const speech = video && speechIn({ videos: [video], barred: [] }, video)
    return speech ? titlesShowing(speech, [part], isOpen) : []
  }
  return { heardOf, heardIn, sentencesWithin, saidWithin, titlesWithin, spokenAround, storiesIn }
}

export type WordsHeard = ReturnType<typeof createWordsHeard>
