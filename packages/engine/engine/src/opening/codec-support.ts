/*
 * Asks WebCodecs whether the platform can decode the picture and the sound of opened videos, and
 * gives an issue for each track that it cannot. The questions of all media are gathered first,
 * then asked at the same time, and each answer finds its question again by index. Media that are
 * not videos raise no questions.
 */
import { videoDecoderConfig } from '../video/index.ts'
import { audioSourceOf, isOpenedVideo } from './opened-media.ts'
import type { OpenedMedia } from './opened-media.ts'

export type CodecSupportIssue = {
  code: 'codec-unsupported'
  assetId: string
  track: 'video' | 'audio'
  codec: string
  /** The question that was put to the platform. */
  checking: string
  message: string
}

/**
 * The platform is asked through a function, so that the call happens inside the try of answerOf,
 * which then catches a throw as well as a rejection.
 */
type Question = Pick<CodecSupportIssue, 'assetId' | 'track' | 'codec'> & {
  method: string
  ask: () => Promise<{ supported?: boolean }>
}

const questionsAbout = (media: OpenedMedia): Question[] => {
  if (!isOpenedVideo(media)) return []
  const { assetId } = media
  const picture = videoDecoderConfig(media, 'latency')
  // A video without an audio source is asked about its picture only.
  const sound = audioSourceOf(media)?.decoderConfig
  const questions: Question[] = [
    {
      assetId,
      track: 'video',
      codec: picture.codec,
      method: 'VideoDecoder.isConfigSupported',
      ask: () => VideoDecoder.isConfigSupported(picture),
    },
  ]
  if (sound) {
    questions.push({
      assetId,
      track: 'audio',
      codec: sound.codec,
      method: 'AudioDecoder.isConfigSupported',
      ask: () => AudioDecoder.isConfigSupported(sound),
    })
  }
  return questions
}

const answerOf = async ({ ask }: Question): Promise<string | undefined> => {
  try {
    const { supported } = await ask()
    return supported ? undefined : 'not supported'
  } catch (error) {
    // A failed question counts as a no, with the error's message as the reason. Otherwise one
    // rejection would lose the answers for all the other tracks.
    return error instanceof Error ? error.message : String(error)
  }
}

/** The tracks of videos that this computer cannot decode. */
export const checkCodecSupport = async (
  media: readonly OpenedMedia[],
): Promise<CodecSupportIssue[]> => {
  // An empty list here means that nothing was asked, not that the codecs are supported.
  if (typeof VideoDecoder === 'undefined' || typeof AudioDecoder === 'undefined') return []
  const questions = media.flatMap(questionsAbout)
  const reasons = await Promise.all(questions.map(answerOf))
  return questions.flatMap(({ assetId, track, codec, method }, index) => {
    const reason = reasons[index]
    if (reason === undefined) return []
    const message = `This browser cannot decode the ${track} of ${assetId} (${codec}): ${reason}`
    const checking = `${method}(${codec})`
    return [{ code: 'codec-unsupported', assetId, track, codec, checking, message }]
  })
}
