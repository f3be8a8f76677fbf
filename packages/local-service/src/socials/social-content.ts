import { readFileSync } from 'node:fs'

import {
  type PublicationPlatform,
  SOCIAL_NETWORKS,
  type SocialNetwork,
} from '@kavrix/service-records'

import type { NetworkLink } from '../accounts/accounts.ts'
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
  platform: PublicationPlatform
  hoursFromNow: number
  status: 'PENDING' | 'SUCCEEDED' | 'FAILED'
}

type SocialContent = {
  links: NetworkLink[]
  videos: Record<SocialNetwork, ChannelVideo[]>
  publications: SamplePublication[]
}

export const SOCIAL_CONTENT = JSON.parse(
  readFileSync(new URL('../../content/socials.json', import.meta.url), 'utf8'),
) as SocialContent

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
