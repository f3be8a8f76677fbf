/*
 * Drives the main window through a fake platform. A helper opens the window, then each test
 * triggers window events by hand and compares what the fake noted in `history`, `opened` and
 * `asked`.
 */
import { expect, test, vi } from 'vitest'

import { createMainWindow } from './main-window.ts'
import { createFakePlatform } from './testing/fake-platform.ts'

const openMainWindow = async (locale = 'en-US') => {
  const fake = createFakePlatform({ locale })
  await createMainWindow(fake.platform, '/application/dist/bridge.js')
  const window = fake.windows[0]
  if (!window) throw new Error('No window was opened')
  return { ...fake, window }
}

test('shows the window once, when its page is ready', async () => {
  const { window } = await openMainWindow()
  expect(window.history).toEqual(['load app://kavrix/'])
  window.becomeReady()
  // The second event must change nothing, as the listener removes itself on the first.
  window.becomeReady()
  expect(window.history).toEqual(['load app://kavrix/', 'show'])
})

test('keeps the page inside the application and gives web links to the browser', async () => {
  const { window, opened } = await openMainWindow()
  // The second address begins like the app's origin and differs only where the slash should
  // follow. The redirect is cancelled without reaching the browser, and the capital letters of the
  // last scheme don't keep it from counting as a web link.
  const decisions = [
    window.navigate('app://kavrix/projects'),
    window.navigate('app://kavrix.example/'),
    window.navigate('mailto:someone@example.com'),
    window.navigate('https://redirected.example/', true),
    window.navigate('HTTPS://followed.example/'),
  ]
  window.requestWindow('https://new.example/')
  // This is no web link, so it is dropped without reaching the browser.
  window.requestWindow('file:///etc/passwd')
  expect(decisions).toEqual(['allow', 'cancel', 'cancel', 'cancel', 'cancel'])
  expect(opened).toEqual(['HTTPS://followed.example/', 'https://new.example/'])
})

test('a page that crashes again and again gives way to Home, once for each notice', async () => {
  const { window, asked } = await openMainWindow('it-IT')
  window.crashAgain()
  window.crashAgain()
  await vi.waitFor(() => expect(asked).toHaveLength(2))
  const home = 'load app://kavrix/'
  // The first load opened the window; each of the two notices adds one more.
  expect(window.history).toEqual([home, home, home])
  expect(asked[0]?.message).toBe('La pagina in cui eri si è bloccata due volte di seguito')
})

// There are no German texts, so that locale expects the English ones.
test.each([
  ['fr-CA', 'Une partie de votre travail n’est pas encore enregistrée'],
  ['de-DE', "Some of your work isn't saved yet"],
])('asks in the language of %s before it closes over unsent work', async (locale, message) => {
  const { window, asked, replies } = await openMainWindow(locale)
  // The fake's initial reply keeps the window open. Only button 1 lets it close, while button 0 is
  // both the default and the answer to dismissing.
  await expect(window.refuseUnload()).resolves.toBe(false)
  replies.choice = 1
  await expect(window.refuseUnload()).resolves.toBe(true)
  expect(asked[0]).toMatchObject({ kind: 'warning', message, defaultIndex: 0, cancelIndex: 0 })
})
