import type { PublicationPlatform } from '../../foundation/api/index.ts'

export type PublishTarget = 'tiktok' | 'youtube' | 'instagramReel' | 'instagramStory'
export type PublishNetwork = 'tiktok' | 'youtube' | 'instagram'

export const TARGET_PLATFORMS: Record<PublishTarget, readonly PublicationPlatform[]> = {
  tiktok: ['TIKTOK'],
  youtube: ['YOUTUBE_SHORTS', 'YOUTUBE_VIDEOS'],
  instagramReel: ['INSTAGRAM_REEL'],
  instagramStory: ['INSTAGRAM_STORY'],
}

export const PLATFORM_LABELS: Record<PublicationPlatform, string> = {
  TIKTOK: 'TikTok',
  YOUTUBE_SHORTS: 'YouTube Shorts',
  YOUTUBE_VIDEOS: 'YouTube',
  INSTAGRAM_REEL: 'Instagram Reel',
  INSTAGRAM_STORY: 'Instagram Story',
}

const TARGET_NETWORKS: Record<PublishTarget, PublishNetwork> = {
  tiktok: 'tiktok',
  youtube: 'youtube',
  instagramReel: 'instagram',
  instagramStory: 'instagram',
}

const LONGEST_SHORT_SECONDS = 180

export const networkOf = (target: PublishTarget): PublishNetwork => TARGET_NETWORKS[target]

export const platformOfTarget = (target: PublishTarget, isShort: boolean): PublicationPlatform =>
  TARGET_PLATFORMS[target].at(isShort ? 0 : -1)!

export function isYoutubeShort(video: {
  width: number
  height: number
  durationSeconds: number
}): boolean {
  return video.durationSeconds <= LONGEST_SHORT_SECONDS && video.width < video.height
}
