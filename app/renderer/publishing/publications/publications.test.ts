import { expect, test } from 'vitest'

import { ApiError } from '../../foundation/api/index.ts'
import { classifyPublishError } from './publish-errors.ts'
import { type PublishFormValues, toPublishRenderRequest } from './publish-request.ts'
import type { PublishTarget } from './publish-target.ts'
import {
  readScheduledPublications,
  rememberScheduledPublications,
} from './scheduled-publications.ts'

test.each<[PublishTarget, PublishFormValues, object]>([
  [
    'tiktok',
    { description: ' Hello ', privacyLevel: 'SELF_ONLY', allowDuet: true, discloseBrand: true },
    {
      tiktokData: {
        title: 'Hello',
        privacyLevel: 'SELF_ONLY',
        disableComment: true,
        disableDuet: false,
        disableStitch: true,
      },
    },
  ],
  [
    'youtube',
    {
      title: 'A',
      description: 'B',
      category: 'tech',
      visibility: 'unlisted',
      scheduledDate: '2027-03-01T18:00+01:00',
    },
    {
      scheduleAt: '2027-03-01T17:00:00.000Z',
      youtubeVideoData: { title: 'A', description: 'B', categoryId: 28, visibility: 'unlisted' },
    },
  ],
  [
    'instagramReel',
    { description: '  ' },
    { instagramReelData: { shareToFeed: true, aiGenerated: false } },
  ],
  ['instagramStory', { description: 'Hello' }, { instagramStoryData: {} }],
])('a post to %s carries its own fields alone', (platform, values, expected) => {
  const ids = { renderId: 'render', projectId: 'project' }
  expect(toPublishRenderRequest({ ...ids, platform, isYoutubeShort: false }, values)).toStrictEqual(
    { ...ids, ...expected },
  )
})

test.each([
  [0, 'network', {}, 'unconfirmed_title'],
  [
    409,
    'TiktokDailyPostLimitReachedException',
    { nextAvailableAt: '2027-01-01' },
    'tiktok_limit_title',
  ],
  [409, 'TiktokDailyPostLimitReachedException', {}, 'publish_failed_title'],
  [
    422,
    'PublicationMediaNotSupportedException',
    { constraint: 'DURATION', actual: 2, min: 3 },
    'too_short_title',
  ],
  [
    422,
    'PublicationMediaNotSupportedException',
    { constraint: 'SIZE', actual: 2, min: 3 },
    'media_title',
  ],
])('%i %s with %o is told as %s', (status, code, details, title) => {
  expect(
    classifyPublishError(new ApiError({ status, code, errors: [{ code, message: code, details }] }))
      .title,
  ).toContain(title)
})

test('the device forgets posts that are past or unreadable', () => {
  const post = { id: 'a', platform: 'TIKTOK', scheduleAt: '2027-01-02' }
  let text = JSON.stringify({ odd: 'text', past: [{ ...post, scheduleAt: '2026-01-01' }, null] })
  const storage = {
    getItem: () => text,
    setItem: (_key: string, value: string) => void (text = value),
  } as unknown as Storage
  const place = { storage, now: Date.parse('2027-01-01') }
  expect(readScheduledPublications('past', place)).toEqual([])
  rememberScheduledPublications('new', [post], place)
  expect(JSON.parse(text)).toEqual({ new: [post] })
})
