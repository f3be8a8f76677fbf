/*
 * Sends requests through the registered handlers of a fake platform and looks at what they open,
 * answer or send. Each test registers one group of handlers on a fresh fake, so nothing carries
 * over. Malformed input has to reject, whereas an expected failure comes back as a result.
 */
import type { DesktopAppUpdate } from '@kavrix/desktop-bridge'
import { expect, test } from 'vitest'

import { desktopConfig } from '../desktop-config.ts'
import { createGoogleSignIn } from '../google-sign-in/index.ts'
import { createFakePlatform } from '../testing/fake-platform.ts'
import { registerAuthIpc } from './auth-ipc.ts'
import { createIpcContext } from './ipc-context.ts'
import { registerShellIpc } from './shell-ipc.ts'
import { registerUpdatesIpc } from './updates-ipc.ts'

/**
 * The path '/start' shows that opened pages are resolved from the root of the website, as no
 * address below keeps it.
 */
const config = desktopConfig({ webUrl: 'https://www.kavrix.example/start' })

// Query and fragment survive, and '..' cannot climb above the root: '/a/../../b' ends at '/b'.
test.each([
  ['/', 'https://www.kavrix.example/'],
  ['/help?topic=a#top', 'https://www.kavrix.example/help?topic=a#top'],
  ['/a/../../b', 'https://www.kavrix.example/b'],
])('opens the website at %s', async (path, address) => {
  const fake = createFakePlatform()
  registerShellIpc(createIpcContext(fake.platform), config)
  await fake.request('shell:open-web-page', [path])
  expect(fake.opened).toEqual([address])
})

// 'help' lacks the leading slash. The next two would replace the website's host if resolved, since
// URL parsing reads a backslash as a slash in an https address. The others hold a space, a line
// break and 2,049 characters in all.
test.each(['help', '//evil.example', '/\\evil.example', '/a b', '/a\n', `/${'a'.repeat(2048)}`])(
  'refuses the web path %j',
  async (path) => {
    const fake = createFakePlatform()
    registerShellIpc(createIpcContext(fake.platform), config)
    await expect(fake.request('shell:open-web-page', [path])).rejects.toThrow()
    // The refusal has to come before anything is opened.
    expect(fake.opened).toEqual([])
  },
)

test('offers the ways to sign in that the build has', async () => {
  const fake = createFakePlatform()
  const googleSignIn = createGoogleSignIn({
    client: undefined,
    authorizationUrl: 'https://accounts.example',
    tokenUrl: 'https://tokens.example',
    openBrowser: () => Promise.resolve(),
    focusApp: () => {},
  })
  // Each run of the callback notes a copy of what had been opened by then. The single empty list
  // expected below means that it ran once, before the browser opened.
  const openedBeforeClaims: string[][] = []
  registerAuthIpc(createIpcContext(fake.platform), config, googleSignIn, async () => {
    openedBeforeClaims.push([...fake.opened])
  })

  expect(fake.answers.get('auth:google-sign-in-available')?.()).toBe(false)
  await fake.request('auth:open-sign-in')
  expect(openedBeforeClaims).toEqual([[]])
  expect(fake.opened).toEqual(['https://www.kavrix.example/desktop/sign-in'])

  const channel = 'auth:google-authorize'
  // This request is well formed, so it resolves to 'not-configured' because the client is absent.
  // The variants after it change one field each and have to reject instead.
  const request = { scopes: ['https://scopes.example/a'], offline: true }
  await expect(fake.request(channel, [request])).resolves.toMatchObject({
    failure: { code: 'not-configured' },
  })
  await expect(fake.request(channel, [{ ...request, scopes: [] }])).rejects.toThrow()
  await expect(fake.request(channel, [{ ...request, scopes: ['openid'] }])).rejects.toThrow()
  await expect(fake.request(channel, [{ ...request, prompt: 'none' }])).rejects.toThrow()
})

test('tells every open window about each step of an update', async () => {
  const fake = createFakePlatform()
  // A placeholder until registration subscribes; from then on, calling `publish` plays the part of
  // the updater.
  let publish = (_update: DesktopAppUpdate): void => {}
  registerUpdatesIpc(createIpcContext(fake.platform), {
    current: () => ({ stage: 'up-to-date' }),
    subscribe(listener) {
      publish = listener
      return () => {}
    },
    start: () => {},
    continueWithoutWaiting: () => {},
    retry: () => {},
    restartToInstall: () => ({ kind: 'restarting' }),
    keepForLater: () => {},
  })
  // No window is open yet, so this step reaches nobody. The window opened next receives the two
  // later steps, in order, and is not sent the earlier one.
  publish({ stage: 'checking' })
  await fake.platform.openWindow({} as never)
  publish({ stage: 'installing', version: '0.2.0' })
  publish({ stage: 'failed' })
  expect(fake.windows[0]?.sent.map(({ payload }) => payload)).toEqual([
    { stage: 'installing', version: '0.2.0' },
    { stage: 'failed' },
  ])
  await expect(fake.request('updates:restart-to-install')).resolves.toEqual({ kind: 'restarting' })
})
