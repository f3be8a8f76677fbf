import { readFileSync } from 'node:fs'

import type { NetworkLink, SocialNetwork } from '../accounts/accounts.ts'

export type ChannelVideo = {
  id: string
  title: string
  kind: string
  seconds: number
  daysAgo: number
  colors: string[]
}

export type SamplePublication = {
  platform: Platform
  hoursFromNow: number
  status: 'PENDING' | 'SUCCEEDED'
}

export type Platform =
  | 'TIKTOK'
  | 'YOUTUBE_SHORTS'
  | 'YOUTUBE_VIDEOS'
  | 'INSTAGRAM_REEL'
  | 'INSTAGRAM_STORY'

type SocialContent = {
  links: NetworkLink[]
  videos: Record<SocialNetwork, ChannelVideo[]>
  publications: SamplePublication[]
}

export const SOCIAL_CONTENT = JSON.parse(
  readFileSync(new URL('../../content/socials.json', import.meta.url), 'utf8'),
) as SocialContent

export const SOCIAL_NETWORKS: SocialNetwork[] = ['youtube', 'twitch', 'tiktok', 'instagram']

export const isSocialNetwork = (value: unknown): value is SocialNetwork =>
  SOCIAL_NETWORKS.some((network) => network === value)
