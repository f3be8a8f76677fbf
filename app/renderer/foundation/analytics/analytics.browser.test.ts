/*
 * Checks in a real browser page that identities and exports reach the outside services the right
 * number of times. The first test drives the session listener by hand against fake global
 * functions; the second loads the real library and listens to what it captures.
 */
import { posthog } from 'posthog-js'
import { expect, test, vi } from 'vitest'

import { type AnalyticsIdentity, syncAnalyticsIdentity } from './analytics-identity.ts'
import { loadProductAnalytics } from './product-analytics.ts'
import { trackProjectExported } from './track-event.ts'

const identityOf = (id: string, isInternal = false): AnalyticsIdentity => ({
  user: {
    id,
    email: `${id}@kavrix.test`,
    username: id,
    createdAt: '2026-01-01T00:00:00Z',
    socialNetworks: { youtube: null, tiktok: null, instagram: null, twitch: null },
  },
  isInternal,
  locale: 'en',
  theme: 'light',
})

test('outside services learn once who is signed in, and never record the own staff', () => {
  const [gtag, clarity] = [vi.fn(), vi.fn()]
  Object.assign(window, { gtag, clarity })
  // Filled as soon as the sync subscribes, which happens within the call below; afterwards each
  // `change(…)` acts as one session change.
  let change: (session: AnalyticsIdentity | undefined) => void = () => {}
  syncAnalyticsIdentity<AnalyticsIdentity>({
    onSessionChange(listener) {
      change = listener
      return () => {}
    },
    toIdentity: (identity) => identity,
    siteTagId: 'site',
  })

  // The second `sam` is a repeat and identifies nobody. The sign-out clears the remembered id, so
  // the third `sam` counts again, and `staff` follows without a sign-out between.
  const visits = ['sam', 'sam', undefined, 'sam', 'staff'] as const
  for (const id of visits) change(id && identityOf(id, id === 'staff'))

  // The site tag hears about the staff member too, while session analytics gets just the two `sam`
  // calls.
  expect(gtag.mock.calls.map(([, , { user_id }]) => user_id)).toEqual(['sam', 'sam', 'staff'])
  expect(clarity.mock.calls.map(([action, id]) => [action, id])).toEqual([
    ['identify', 'sam'],
    ['identify', 'sam'],
  ])
})

test('every export reaches product analytics, and none of them twice', async () => {
  const sent: unknown[] = []
  // The address belongs to the test page's own origin, so the events are not sent to the default
  // ingestion service.
  await loadProductAnalytics('token', new URL('/analytics', window.location.href).href)
  posthog.on('eventCaptured', ({ event, properties }) => {
    if (event === 'project_exported') sent.push(properties.$insert_id)
  })
  const project = { id: 'p1', outputType: 'clip', collectionId: 'c1' } as const
  const video = { durationMs: 1_000, orientation: 'vertical' } as const
  for (const insertId of ['first', 'first', 'second']) {
    trackProjectExported({ insertId, project, video })
  }
  // The repeated `first` is stopped by the list of tracked exports before it becomes an event.
  await expect.poll(() => sent).toEqual(['first', 'second'])
})
