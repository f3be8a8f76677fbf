import {
  type PublicationPlatform,
  SOCIAL_NETWORKS,
  type SocialNetwork,
} from '@kavrix/service-records'

import type { NetworkLink } from '../../accounts/accounts.ts'
import { Refusal } from '../../server/answer.ts'
import type { Connections } from '../connections.ts'

export type PostLimits = {
  platform: PublicationPlatform
  postsInWindow: number
  limit: number
  exceeded: boolean
  blocking: boolean
  nextAvailableAt: string
}

export const DAY_MS = 24 * 3_600_000
const MINUTE_MS = 60_000

const DAILY_LIMITS: Record<PublicationPlatform, number> = {
  TIKTOK: 15,
  YOUTUBE_SHORTS: 6,
  YOUTUBE_VIDEOS: 6,
  INSTAGRAM_REEL: 25,
  INSTAGRAM_STORY: 25,
}
const SECONDS: Partial<Record<PublicationPlatform, { min: number; max: number }>> = {
  INSTAGRAM_REEL: { min: 3, max: 900 },
  INSTAGRAM_STORY: { min: 3, max: 60 },
}

export const networkOf = (platform: PublicationPlatform): SocialNetwork =>
  SOCIAL_NETWORKS.find((network) => platform.toLowerCase().startsWith(network))!

/** `times` are those of the posts that count on this platform. */
export function limitsOf(platform: PublicationPlatform, times: number[], at: number): PostLimits {
  const limit = DAILY_LIMITS[platform]
  const countAround = (moment: number): number =>
    times.filter((time) => Math.abs(time - moment) < DAY_MS).length
  // A slot opens only where a post leaves the window, and is a whole minute: nobody can pick seconds.
  const openings = times
    .map((time) => Math.ceil((time + DAY_MS) / MINUTE_MS) * MINUTE_MS)
    .filter((moment) => moment > at)
  const next = [at, ...openings.sort((a, b) => a - b)].find((time) => countAround(time) < limit)!
  return {
    platform,
    postsInWindow: countAround(at),
    limit,
    exceeded: next !== at,
    blocking: networkOf(platform) !== 'youtube',
    nextAvailableAt: new Date(next).toISOString(),
  }
}

export function checkLimits({ platform, exceeded, blocking, nextAvailableAt }: PostLimits): void {
  if (!exceeded || !blocking) return
  const name = networkOf(platform) === 'tiktok' ? 'Tiktok' : 'Instagram'
  throw new Refusal(409, `${name}DailyPostLimitReachedException`, { details: { nextAvailableAt } })
}

type Post = { userId: string; platform: PublicationPlatform; accountName: string | null }

/** The channel that a post was made for: another account of its network is none. */
export function channelOf(
  { userId, platform, accountName }: Post,
  { linkOf }: Pick<Connections, 'linkOf'>,
): NetworkLink | undefined {
  const link = linkOf(userId, networkOf(platform))
  return accountName === null || link?.displayName === accountName ? link : undefined
}

/** Why a channel takes no post; nothing when it does. */
export function linkFaultOf(platform: PublicationPlatform, link?: NetworkLink): string | undefined {
  if (!link?.isActive) return 'SocialNetworkDisconnectedException'
  if (link.access === 'import') {
    return `${link.network === 'youtube' ? 'YoutubeUpload' : 'Publish'}ScopeMissingException`
  }
  const isStory = platform === 'INSTAGRAM_STORY'
  return isStory && link.access !== 'business' ? 'InstagramStoryNotAllowedException' : undefined
}

export function checkLink(
  platform: PublicationPlatform,
  link?: NetworkLink,
): asserts link is NetworkLink {
  const fault = linkFaultOf(platform, link)
  if (fault) throw new Refusal(409, fault)
}

export function checkDuration(platform: PublicationPlatform, actual: number): void {
  const allowed = SECONDS[platform]
  if (!allowed || (actual >= allowed.min && actual <= allowed.max)) return
  const details = { constraint: 'DURATION', actual, ...allowed }
  throw new Refusal(422, 'PublicationMediaNotSupportedException', { details })
}
