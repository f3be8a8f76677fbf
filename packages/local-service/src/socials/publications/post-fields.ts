import { PUBLICATION_PLATFORMS, type PublicationPlatform } from '@kavrix/service-records'

import { Refusal } from '../../server/answer.ts'
import { type Fields, isFields, optionalTextIn } from '../../server/fields.ts'

/** The part of a request that carries a platform's own fields. */
const PLATFORM_PARTS: Record<PublicationPlatform, string> = {
  TIKTOK: 'tiktokData',
  YOUTUBE_SHORTS: 'youtubeData',
  YOUTUBE_VIDEOS: 'youtubeVideoData',
  INSTAGRAM_REEL: 'instagramReelData',
  INSTAGRAM_STORY: 'instagramStoryData',
}
const TIKTOK_VISIBILITIES = new Map<unknown, string>([
  ['PUBLIC_TO_EVERYONE', 'public'],
  ['MUTUAL_FOLLOW_FRIENDS', 'friends'],
  ['FOLLOWER_OF_CREATOR', 'followers'],
  ['SELF_ONLY', 'private'],
])

export function platformIn(query: URLSearchParams): PublicationPlatform {
  const platform = PUBLICATION_PLATFORMS.find((name) => name === query.get('platform'))
  if (platform) return platform
  throw new Refusal(400, 'UnsupportedSocialNetworkException')
}

export function platformPartIn(fields: Fields): { platform: PublicationPlatform; part: Fields } {
  for (const platform of PUBLICATION_PLATFORMS) {
    const part = fields[PLATFORM_PARTS[platform]]
    if (isFields(part)) return { platform, part }
  }
  throw new Refusal(400, 'InvalidPublicationException')
}

export function scheduleIn(fields: Fields): string | undefined {
  const scheduleAt = optionalTextIn(fields, 'scheduleAt')
  if (scheduleAt === undefined || !Number.isNaN(Date.parse(scheduleAt))) return scheduleAt
  throw new Refusal(400, 'InvalidPublicationException', { field: 'scheduleAt' })
}

/** The texts of a platform's part; a post without a title is listed under its project's. */
export const textsOf = (part: Fields, fallback: string) => ({
  title: optionalTextIn(part, 'title') || optionalTextIn(part, 'caption') || fallback,
  description: optionalTextIn(part, 'description') ?? null,
  visibility:
    optionalTextIn(part, 'visibility') ?? TIKTOK_VISIBILITIES.get(part.privacyLevel) ?? null,
})
