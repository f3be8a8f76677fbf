/*
 * Exercises authorizeInPopup in a real browser with a fake window opener and hand-made message
 * events in place of a network's callback page. The first test covers which messages settle the
 * wait and what goes into the address; the second covers TikTok's order of steps, where the popup
 * must open before the digest is ready.
 */
import { expect, test, vi } from 'vitest'

import { getAppConfig } from '../../foundation/configuration/index.ts'
import { authorizeInPopup } from './authorization-popup.ts'

const config = { ...getAppConfig(), OAUTH_RELAY_BASE: 'https://relay.example/' }
const attempt = { config, userId: 'u1', signal: new AbortController().signal }
/**
 * Dispatching the event directly lets a test choose the origin, which a real postMessage would set
 * itself.
 */
const post = (data: object, origin = location.origin) =>
  window.dispatchEvent(new MessageEvent('message', { data, origin }))

test('only this page’s own answer for this network counts', async () => {
  const openWindow = vi.fn((_address?: string | URL) => null)
  // The call runs synchronously until it waits for the answer, so its listener is in place before
  // the first post below.
  const grant = authorizeInPopup('instagram', { ...attempt, openWindow })
  // Neither this foreign origin nor the other network's code may settle the promise, or the grant
  // would not hold 'good'.
  post({ type: 'INSTAGRAM_CODE', code: 'forged' }, 'https://evil.example')
  post({ type: 'TWITCH_CODE', code: 'other' })
  post({ type: 'INSTAGRAM_CODE', code: 'good' })
  const { searchParams } = new URL(openWindow.mock.calls[0]![0]!)
  expect(await grant).toEqual({ code: 'good', state: searchParams.get('state') })
  expect(searchParams.get('redirect_uri')).toBe('https://relay.example/auth/instagram/callback')
  expect(atob(searchParams.get('state')!)).toMatch(/^u=u1&o=http.*&r=http%3A/)

  const refused = authorizeInPopup('youtube', { ...attempt, openWindow })
  post({ type: 'YOUTUBE_ERROR', error: 'denied' })
  expect(await refused).toBeNull()
})

test('TikTok’s popup opens within the click, and its challenge fits the verifier', async () => {
  const popup = { location: { href: '' } }
  const openWindow = vi.fn(() => popup as Window)
  const grant = authorizeInPopup('tiktok', { ...attempt, openWindow })
  expect(openWindow).toHaveBeenCalledOnce()
  // The address is set after the asynchronous digest, and the listener is added in the same run,
  // so a filled href means the post below will be heard.
  await expect.poll(() => popup.location.href).not.toBe('')
  // With the stored copy gone, the grant has to fall back on the verifier held in memory.
  sessionStorage.clear()
  post({ type: 'TIKTOK_CODE', code: 'good' })
  const digest = await crypto.subtle.digest(
    'SHA-256',
    new TextEncoder().encode((await grant)!.codeVerifier),
  )
  const hex = Array.from(new Uint8Array(digest), (byte) => byte.toString(16).padStart(2, '0')).join(
    '',
  )
  expect(new URL(popup.location.href).searchParams.get('code_challenge')).toBe(hex)
})
