import { expect, test } from 'vitest'

import { openKavrix } from './open-kavrix.ts'

const EMAIL = 'nora@kavrix.test'

test('a newcomer is welcomed, finds their answers and credits in the settings, and leaves a chat', async () => {
  await using kavrix = await openKavrix()
  const { page } = kavrix
  const button = (name: string | RegExp) => page.getByRole('button', { name })
  await kavrix.signIn(EMAIL, { isOnboarded: false })

  await button('Work and business').click()
  await button('Back').click()
  await button('Personal projects').click()
  await page.route('**/users/me/preferences', (route) =>
    route.request().postData()?.includes('onboardingCompleted') ? route.abort() : route.fallback(),
  )
  await button('Podcaster').click()
  await page.waitForURL('**/home')

  await button('Nora').click()
  await page.getByRole('menuitem', { name: 'Settings' }).click()
  const settings = page.getByRole('dialog', { name: 'Settings' })
  await settings.getByRole('button', { name: 'Creator type Podcaster' }).click()
  // This reads the user again, whom the service still holds to be new.
  const reread = page.waitForResponse('**/users/me')
  await page.getByRole('menuitemradio', { name: 'Agency' }).click()
  await reread
  await settings.getByRole('button', { name: 'Creator type Agency' }).waitFor()
  await settings.getByText('0% used').waitFor()

  await kavrix.control('credits', { email: EMAIL, balance: 60, charges: 25 })
  await settings.getByText('You have less than 20% of your credits left.').waitFor()
  await button('History').click()
  await button('Show more').click()
  await expect.poll(() => settings.getByRole('listitem').count()).toBe(27)
  expect(new URL(page.url()).pathname).toBe('/home')

  await page.keyboard.press('Escape')
  await page.getByRole('textbox', { name: /^What you want/ }).fill('Hello')
  await button('Send').click()
  const answer = page.getByText(/^Happy to help/)
  await answer.waitFor()
  const question = page.getByRole('dialog', { name: 'Leave this chat?' })
  for (const choice of ['Stay in the chat', 'Leave anyway']) {
    await answer.waitFor()
    await button('Nora').click()
    await page.getByRole('menuitem', { name: 'Log out' }).click()
    await question.getByRole('button', { name: choice }).click()
    await question.waitFor({ state: 'detached' })
  }
  await page.waitForURL('**/sign-in')
})
