import { Refusal } from '../../server/answer.ts'
import { type Fields, isFields, optionalTextIn } from '../../server/fields.ts'
import type { Platform } from '../social-content.ts'

/** The part of a request that carries a platform's own fields, and what it stands for. */
const PLATFORM_PARTS: Record<string, Platform> = {
  tiktokData: 'TIKTOK',
  youtubeData: 'YOUTUBE_SHORTS',
  youtubeVideoData: 'YOUTUBE_VIDEOS',
  instagramReelData: 'INSTAGRAM_REEL',
  instagramStoryData: 'INSTAGRAM_STORY',
}
const TIKTOK_VISIBILITIES = new Map<unknown, string>([
  ['PUBLIC_TO_EVERYONE', 'public'],
  ['MUTUAL_FOLLOW_FRIENDS', 'friends'],
  ['FOLLOWER_OF_CREATOR', 'followers'],
  ['SELF_ONLY', 'private'],
])

export function platformIn(query: URLSearchParams): Platform {
  const platform = Object.values(PLATFORM_PARTS).find((name) => name === query.get('platform'))
  if (platform) return platform
  throw new Refusal(400, 'UnsupportedSocialNetworkException')
}

export function platformPartIn(fields: Fields): { platform: Platform; part: Fields } {
  for (const [name, platform] of Object.entries(PLATFORM_PARTS)) {
    const part = fields[name]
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
