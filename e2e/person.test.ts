/*
 * Takes one application through two accounts in a single long test: renewed tokens, a kill, an
 * ordinary restart, a sign-out, a second sign-in and a start without a connection. The stages
 * build on the storage, session and language that the earlier ones left, so their order matters.
 * The folder "Podcast" serves throughout as the sign that signed-in content has loaded.
 */
import { NOMINAL_PORT } from '@kavrix/local-service'
import { expect, test } from 'vitest'

import { openKavrix } from './open-kavrix.ts'

const SERVICE = `https://service.localhost:${NOMINAL_PORT}/**`

test('a person signs in, stays signed in, and leaves nothing to the next one', async () => {
  await using kavrix = await openKavrix()
  await kavrix.signIn('alex@kavrix.test')
  const folder = () => kavrix.page.getByText('Podcast', { exact: true }).first()
  await folder().waitFor()

  // The access token runs out; the next request renews it without a word.
  const tokens = () => kavrix.page.evaluate(() => JSON.stringify(localStorage))
  // Read before the expiry: a quick renewal would otherwise already be in the snapshot, and the
  // poll would wait for a change that has happened.
  const before = await tokens()
  await kavrix.control('expire-tokens', {})
  await kavrix.control('end-streams', {})
  await expect.poll(tokens).not.toBe(before)
  await kavrix.page.reload()
  await folder().waitFor()

  // The new tokens may not be on the disk yet.
  const renewed = await tokens()
  await kavrix.control('expire-tokens', {})
  await kavrix.control('end-streams', {})
  await expect.poll(tokens).not.toBe(renewed)
  await kavrix.killAndRestart()
  await folder().waitFor()

  await kavrix.restart()
  await folder().waitFor()
  const { page } = kavrix
  await page.getByRole('button', { name: /alex/i }).first().click()
  await page.getByRole('menuitem', { name: /sign out|log out/i }).click()
  await page.waitForURL('**/sign-in')
  const kept = await page.evaluate(() => Object.keys(localStorage))
  // The `$` belongs to the second alternative only: "token" counts anywhere in a key, "cookie.t"
  // just at its end.
  expect(kept.filter((key) => /token|cookie\.t$/.test(key))).toEqual([])

  await kavrix.signIn('robin@kavrix.test')
  await folder().waitFor()
  expect(await page.getByText(/alex/i).count()).toBe(0)
  // Expired tokens are answered with 401, and this test expires them on purpose, so those
  // complaints are expected.
  expect(kavrix.complaints.filter((text) => !text.includes('401'))).toEqual([])

  await page.getByRole('button', { name: /robin/i }).first().click()
  await page.getByRole('menuitem', { name: 'Language' }).click()
  await page.getByRole('menuitemcheckbox', { name: 'French' }).click()
  await expect.poll(() => page.title()).toBe('Accueil | Kavrix')

  // Whoever starts without a connection is known as soon as there is one.
  await page.route(SERVICE, (route) => route.abort())
  await page.reload()
  await expect.poll(() => page.title()).toBe('Accueil | Kavrix')
  // The language comes from what is kept here, so the title is French even offline, while the name
  // has to wait for the service.
  expect(await page.getByText(/robin/i).count()).toBe(0)
  await page.unroute(SERVICE)
  await page.getByText(/robin/i).first().waitFor()
})
