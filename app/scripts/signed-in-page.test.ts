import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { type LocalService, NOMINAL_PORT, startLocalService } from '@kavrix/local-service'
import type { Browser, Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { buildPage } from './build-page.ts'
import { BRIDGE_SCRIPT, launchPageBrowser } from './testing/page-browser.ts'
import { type PageServer, servePage } from './testing/page-server.ts'

let folder: string
let service: LocalService
let server: PageServer
let browser: Browser
let page: Page

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kavrix-signed-in-'))
  await buildPage(join(folder, 'page'))
  server = await servePage(join(folder, 'page'))
  service = await startLocalService({
    dataFolder: join(folder, 'service'),
    port: 0,
    plainPort: 0,
    speed: 0,
    hasControl: true,
  })
  const rules = ['service', 'storage'].map(
    (host) => `MAP ${host}.localhost:${NOMINAL_PORT} 127.0.0.1:${service.port}`,
  )
  browser = await launchPageBrowser([
    `--host-resolver-rules=${rules.join(', ')}`,
    `--ignore-certificate-errors-spki-list=${service.certificateKeyDigest}`,
  ])
  page = await browser.newPage({ baseURL: server.origin, locale: 'en-US' })
  await page.addInitScript(BRIDGE_SCRIPT)
})

afterAll(async () => {
  await browser?.close()
  server?.close()
  await service?.stop()
  await rm(folder, { recursive: true, force: true })
})

async function tellService(path: string, fields: object = {}): Promise<Response> {
  return fetch(`${service.plainAddress}/control/${path}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(fields),
  })
}

/** What the website and the desktop host do once somebody has signed in there. */
async function signIn(email: string): Promise<void> {
  const answer = await tellService('handoff-codes', { email })
  const { code } = (await answer.json()) as { code: string }
  await button('Sign in with the browser').waitFor()
  await page.evaluate(`window.sendHandoff(${JSON.stringify(code)})`)
}

function button(name: string) {
  return page.getByRole('button', { name })
}

test('a person signs in, stays signed in, changes the language and leaves no trace', async () => {
  await page.goto('/')
  await signIn('quokka@kavrix.test')
  await button('quokka').waitFor()
  expect(await page.title()).toBe('Home | Kavrix')

  await tellService('expire-tokens')
  await page.reload()
  await button('quokka').click()
  await page.getByRole('menuitem', { name: 'Language' }).click()
  await page.getByRole('menuitemcheckbox', { name: 'French' }).click()
  await expect.poll(() => page.title()).toBe('Accueil | Kavrix')

  await button('quokka').click()
  await page.getByRole('menuitem', { name: 'Se déconnecter' }).click()
  await button('Se connecter avec le navigateur').waitFor()
  const stored = await page.evaluate<string[]>('Object.keys(localStorage)')
  expect(stored.filter((key) => /token|cookie\.t$/.test(key))).toEqual([])

  await page.evaluate(`localStorage.removeItem('kavrix.cookie.locale')`)
  await page.reload()
  await signIn('wombat@kavrix.test')
  await button('wombat').waitFor()
  expect(await page.getByText('quokka').count()).toBe(0)
})

test('whoever starts without a connection is known as soon as there is one', async () => {
  const requestsOfService = `https://service.localhost:${NOMINAL_PORT}/**`
  await page.route(requestsOfService, (route) => route.abort())
  await page.reload()
  await expect.poll(() => page.title()).toBe('Home | Kavrix')
  expect(await button('wombat').count()).toBe(0)
  await page.unroute(requestsOfService)
  await button('wombat').waitFor()
})
