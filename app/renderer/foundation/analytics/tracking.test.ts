/*
 * Checks three analytics helpers: the comparison of an event payload with the Tracking Plan, the
 * route label of a page view, and the facts drawn from the size and length of a picture or video.
 * Each case calls a helper directly and compares what it returns, so no event is sent. A payload
 * that fits the plan gives an empty list.
 */
import { expect, test } from 'vitest'

import { routeLabelOf } from './page-views.ts'
import { trackingPlanIssues } from './tracking-plan.ts'
import { orientationOf, sourceMediaAnalyticsProps } from './tracking-properties.ts'

test.each([
  ['creation_started', { media_count: 2 }, []],
  [
    'creation_started',
    { product: 'autoedit' },
    ['creation_started.media_count: missing, the Tracking Plan requires it'],
  ],
  [
    'settings_viewed',
    { settings_tab: 'billing' },
    [
      'settings_viewed.settings_tab: "billing" is not one of account / connections / help / advanced / notifications',
    ],
  ],
  [
    'media_added',
    { media_source: 'youtube', file_size_in_mb: 3, mood: 'good' },
    [
      'media_added.mood: not in the Tracking Plan',
      'media_added.file_size_in_mb: not sent for imported sources',
    ],
  ],
  [
    'media_added',
    { media_source: 'twitch_clip', source_duration_ms: 'long' },
    [
      'media_added.source_duration_ms: expected number, got string',
      'media_added.source_duration_ms: not sent for a pasted twitch_clip',
    ],
  ],
  ['cake_baked', {}, ['cake_baked: not an FE event of the Tracking Plan']],
])('%s with %j departs from the plan in %j', (eventName, payload, issues) => {
  // The order counts too: the unknown name `mood` is reported before the field that its source
  // rules out, although the payload lists it last.
  expect(trackingPlanIssues(eventName, payload)).toEqual(issues)
})

test('page views name their parameters instead of their ids', () => {
  expect(routeLabelOf('/collection/c1', { collectionId: 'c1' })).toBe('/collection/[collectionId]')
  // The locale is left out of the label, and the catch-all parameter `*` becomes `[...slug]`.
  expect(routeLabelOf('/es/lost', { locale: 'es', '*': 'lost' })).toBe('/[...slug]')
})

test('a picture without size has no orientation, and a video without length no facts', () => {
  expect([orientationOf(0, 10), orientationOf(9, 16), orientationOf(4, 4)]).toEqual([
    undefined,
    'vertical',
    'square',
  ])
  const video = { width: 16, height: 9, durationSeconds: 1.2345 }
  // 1.2345 s are 1234.5 ms, which round up to 1235.
  expect(sourceMediaAnalyticsProps(video)).toEqual({ durationMs: 1235, orientation: 'horizontal' })
  expect(sourceMediaAnalyticsProps({ ...video, durationSeconds: 0 })).toBeNull()
})
