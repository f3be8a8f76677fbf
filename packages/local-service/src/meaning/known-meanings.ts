import type { LikelyPassage } from '../choosing/index.ts'
import type { HeardVideo } from '../media/heard-video.ts'
import { type AskedTopic, topicNamed } from '../requests/index.ts'
import { createKnownNearness, type KnownNearness } from './known-nearness.ts'
import type { Meanings, Nearness } from './likely-passages.ts'

export type KnownMeanings = Pick<KnownNearness, 'nearnessIn' | 'kindsIn'> & {
  /** The passages that a phrase may mean, once that was looked for */
  passagesOf: (phrase: string, videos: HeardVideo[]) => LikelyPassage[] | undefined
  /** Looks for all that was asked for in vain; whether there was anything. */
  complete: () => Promise<boolean>
}

/** Whoever can't wait for meanings asks here, and once more when they are known. */
export function createKnownMeanings(meanings: Meanings & Nearness): KnownMeanings {
  const known = new Map<string, LikelyPassage[]>()
  const missing = new Map<string, [AskedTopic, HeardVideo[]]>()
  const nearness = createKnownNearness(meanings)
  return {
    nearnessIn: nearness.nearnessIn,
    kindsIn: nearness.kindsIn,
    passagesOf: (phrase, videos) => {
      const key = [phrase, ...videos.map(({ source }) => source.mediaId)].join('\n')
      if (!known.has(key)) missing.set(key, [topicNamed(phrase), videos])
      return known.get(key)
    },
    complete: async () => {
      const open = [...missing]
      const idsOf = ([, [, videos]]: (typeof open)[0]): string =>
        videos.map(({ source }) => source.mediaId).join('\n')
      // All that is asked of the same films is looked for at once.
      for (const group of Map.groupBy(open, idsOf).values()) {
        const topics = group.map(([, [topic]]) => topic)
        const found = await meanings.passagesAbout(topics, group[0]![1][1])
        for (const [at, [key]] of group.entries()) {
          known.set(key, found[at] ?? [])
          missing.delete(key)
        }
      }
      const isNear = await nearness.complete()
      return isNear || open.length > 0
    },
  }
}
