import type { SocialNetwork } from '@kavrix/service-records'

import { Refusal } from '../server/answer.ts'
import { type Fields, isFields, numberIn } from '../server/fields.ts'
import { type ChannelVideo, SOCIAL_CONTENT } from './social-content.ts'

export type ImportSource = { network: SocialNetwork; externalId: string; sourceUrl: string }

/** The stretch of a video that is wanted; null for the whole of it. */
export type ImportRange = { startMs: number; endMs: number } | null

const LINKS: [SocialNetwork, RegExp][] = [
  [
    'youtube',
    /^https?:\/\/(?:\w+\.)?youtube(?:-nocookie)?\.com\/(?:watch\?(?:.*&)?v=|shorts\/|live\/|embed\/)([\w-]+)/i,
  ],
  ['youtube', /^https?:\/\/youtu\.be\/([\w-]+)/i],
  ['twitch', /^https?:\/\/(?:www\.|m\.)?twitch\.tv\/videos\/(\d+)/i],
  ['twitch', /^https?:\/\/(?:clips\.twitch\.tv|(?:www\.|m\.)?twitch\.tv\/\w+\/clip)\/([\w-]+)/i],
]
/** Nothing is downloaded here: a video that no channel lists is stood in for by this one. */
export const UNKNOWN_VIDEO: ChannelVideo = {
  id: 'unknown',
  title: 'Imported video',
  kind: 'video',
  seconds: 30,
  daysAgo: 0,
}
const NOT_READY_RETRY_SECONDS = 600

export function linkedSource(sourceUrl: string): ImportSource {
  for (const [network, pattern] of LINKS) {
    const externalId = sourceUrl.match(pattern)?.[1]
    if (externalId) return { network, externalId, sourceUrl }
  }
  throw new Refusal(422, 'UNSUPPORTED_URL')
}

export const videoOf = ({ network, externalId }: ImportSource): ChannelVideo =>
  SOCIAL_CONTENT.videos[network].find(({ id }) => id === externalId) ?? UNKNOWN_VIDEO

export function rangeIn({ range }: Fields): ImportRange {
  if (!isFields(range)) return null
  const [startMs, endMs] = [numberIn(range, 'startMs'), numberIn(range, 'endMs')]
  if (startMs < 0 || endMs <= startMs) throw new Refusal(400, 'INVALID_RANGE')
  return { startMs, endMs }
}

export function checkImportable(video: ChannelVideo, range: ImportRange): void {
  if (video.notImportableReason) {
    throw new Refusal(409, video.notImportableReason, {
      details: { retryAfterSeconds: NOT_READY_RETRY_SECONDS },
    })
  }
  const durationMs = video.seconds * 1_000
  const maxDurationMs = (video.maxSeconds ?? Infinity) * 1_000
  if ((range ? range.endMs - range.startMs : durationMs) > maxDurationMs) {
    throw new Refusal(422, 'TOO_LONG', { details: { durationMs, maxDurationMs } })
  }
}
