import type { HeardVideo } from '../media/heard-video.ts'
import type { Nearness } from './likely-passages.ts'

export type KnownNearness = {
  /** How near a phrase is to each sentence of a video, once that was looked for */
  nearnessIn: (phrase: string, video: HeardVideo) => number[] | undefined
  /** What kind of thing each sentence of a video tells, once that was looked for */
  kindsIn: (video: HeardVideo) => Float32Array[] | undefined
  /** Looks for all that was asked for in vain; whether there was anything. */
  complete: () => Promise<boolean>
}

const RETRY_MS = 60_000

const keyOf = (phrase: string, { source }: HeardVideo): string => `${source.mediaId}\n${phrase}`

export function createKnownNearness(meanings: Nearness): KnownNearness {
  // All of it is kept: a conversation is gone through again with every message.
  const known = new Map<string, number[]>()
  const missing = new Map<string, { phrase: string; video: HeardVideo }>()
  const kinds = new Map<string, Float32Array[]>()
  const unread = new Map<string, HeardVideo>()
  return {
    nearnessIn: (phrase, video) => {
      const key = keyOf(phrase, video)
      const nearness = known.get(key)
      if (!nearness) missing.set(key, { phrase, video })
      return nearness
    },
    kindsIn: (video) => {
      const { mediaId } = video.source
      if (!kinds.has(mediaId)) unread.set(mediaId, video)
      return kinds.get(mediaId)
    },
    complete: async () => {
      const open = [...missing.values()]
      for (const own of Map.groupBy(open, ({ video }) => video.source.mediaId).values()) {
        const { video } = own[0]!
        const phrases = own.map(({ phrase }) => phrase)
        const found = await meanings.nearnessOf(phrases, video)
        for (const [at, phrase] of phrases.entries()) {
          // What can't be read is near to nothing.
          known.set(keyOf(phrase, video), found[at] ?? [])
          // Until now, whoever else waits for it has to know that it is missing.
          missing.delete(keyOf(phrase, video))
        }
      }
      const films = [...unread]
      for (const [mediaId, video] of films) {
        const found = await meanings.kindsOf(video)
        kinds.set(mediaId, found)
        unread.delete(mediaId)
        // What can't be read now may be read later, but not within the same answer.
        if (found.length === 0) setTimeout(() => kinds.delete(mediaId), RETRY_MS).unref()
      }
      return open.length + films.length > 0
    },
  }
}
