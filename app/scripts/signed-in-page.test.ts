import { NOMINAL_PORT } from '@kavrix/local-service'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { PATIENCE } from './testing/page-browser.ts'
import { type PageWithService, startPageWithService } from './testing/page-with-service.ts'

let started: PageWithService
let page: Page

beforeAll(async () => {
  started = await startPageWithService()
  page = started.page
})

afterAll(() => started?.close())

function button(name: string) {
  return page.getByRole('button', { name })
}

test('a person signs in, stays signed in, changes the language and leaves no trace', async () => {
  await page.goto('/')
  await started.signIn('quokka@kavrix.test')
  await button('quokka').waitFor()
  expect(await page.title()).toBe('Home | Kavrix')

  await started.tellService('expire-tokens')
  await page.goto('/')
  await button('quokka').click()
  await page.getByRole('menuitem', { name: 'Language' }).click()
  await page.getByRole('menuitemcheckbox', { name: 'French' }).click()
  await expect.poll(() => page.title(), PATIENCE).toBe('Accueil | Kavrix')

  await button('quokka').click()
  await page.getByRole('menuitem', { name: 'Se déconnecter' }).click()
  await button('Se connecter avec le navigateur').waitFor()
  const stored = await page.evaluate<string[]>('Object.keys(localStorage)')
  expect(stored.filter((key) => /token|cookie\.t$/.test(key))).toEqual([])

  await page.evaluate(`localStorage.removeItem('kavrix.cookie.locale')`)
  await page.reload()
  await started.signIn('wombat@kavrix.test')
  await button('wombat').waitFor()
  expect(await page.getByText('quokka').count()).toBe(0)
})

test('whoever starts without a connection is known as soon as there is one', async () => {
  const requestsOfService = `https://service.localhost:${NOMINAL_PORT}/**`
  await page.route(requestsOfService, (route) => route.abort())
  await page.reload()
  await expect.poll(() => page.title(), PATIENCE).toBe('Home | Kavrix')
  expect(await button('wombat').count()).toBe(0)
  await page.unroute(requestsOfService)
  await button('wombat').waitFor()
})
