import { readFileSync } from 'node:fs'

import type { NetworkLink, SocialNetwork } from '../accounts/accounts.ts'
import type { StaticLibrary } from '../catalogue/static-library.ts'
import { presenterScriptOf } from '../samples/presenters.ts'
import type { Addresses } from '../server/addresses.ts'

export type ChannelVideo = {
  id: string
  title: string
  kind: string
  seconds: number
  daysAgo: number
  notImportableReason?: 'VOD_NOT_READY'
  /** The longest stretch that one import takes of it. */
  maxSeconds?: number
}

export type SamplePublication = {
  platform: Platform
  hoursFromNow: number
  status: 'PENDING' | 'SUCCEEDED' | 'FAILED'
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

export function thumbnailUrlOf(
  { id, title }: Pick<ChannelVideo, 'id' | 'title'>,
  library: StaticLibrary,
  addresses: Addresses,
): string {
  const picture = `channels/${id}.jpg`
  library.describe(picture, 'image/jpeg', {
    script: presenterScriptOf(title, 1),
    atMs: 0,
    width: 480,
    height: 270,
  })
  return library.urlOf(addresses, picture)
}
