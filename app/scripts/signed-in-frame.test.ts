import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { PATIENCE } from './testing/page-browser.ts'
import { type PageWithService, startPageWithService } from './testing/page-with-service.ts'

let started: PageWithService
let page: Page

beforeAll(async () => {
  started = await startPageWithService()
  page = started.page
  await page.goto('/')
  await started.signIn('numbat@kavrix.test')
  await project('Studio tour 2026').waitFor()
})

afterAll(() => started?.close())

const project = (name: string) => page.getByRole('link', { name })
const folder = (name: string) => page.getByRole('button', { name: new RegExp(`^${name} ?\\d`) })
const path = () => new URL(page.url()).pathname

async function chooseOption(name: string, option: string): Promise<void> {
  await project(name).hover()
  await project(name).locator('..').getByRole('button', { name: 'Project options' }).click()
  await page.getByRole('menuitem', { name: option }).click()
}

test('projects are renamed, grouped, moved and deleted, and a reload finds them so', async () => {
  await chooseOption('Studio tour 2026', 'Rename')
  await page.getByRole('textbox', { name: 'Display name' }).fill('Studio tour, final')
  await page.keyboard.press('Enter')
  await project('Studio tour, final').waitFor()

  await folder('Travel series').click()
  await project('Night train').dragTo(page.getByRole('heading', { name: 'Older', exact: true }))
  await expect.poll(() => folder('Travel series').textContent(), PATIENCE).toContain('1')
  await project('Night train').dragTo(project('Studio tour, final'))
  await page.getByRole('textbox', { name: 'Folder name' }).fill('Best of')
  await page.keyboard.press('Enter')
  await expect.poll(() => folder('Best of').textContent(), PATIENCE).toContain('2')

  await chooseOption('A day of street food', 'Delete')
  await page.getByRole('button', { name: 'Delete', exact: true }).click()
  await expect.poll(() => project('A day of street food').count(), PATIENCE).toBe(0)

  // A closed dialog still takes its step out of the history, which would stop a reload.
  await expect.poll(() => page.evaluate('history.state?.dialogId'), PATIENCE).toBeUndefined()
  await page.reload()
  await project('Studio tour, final').waitFor()
  expect(await folder('Best of').getAttribute('aria-expanded')).toBe('true')
  expect(await folder('Best of').textContent()).toContain('2')
  expect(await folder('Travel series').textContent()).toContain('0')
})

test('the palette opens a project, and each step back returns to the page before', async () => {
  await page.getByRole('link', { name: 'Calendar' }).click()
  await expect.poll(path, PATIENCE).toBe('/calendar')
  await page.keyboard.press('Control+k')
  await page.keyboard.type('night')
  await page.getByRole('option', { name: 'Night train' }).waitFor()
  await page.keyboard.press('Enter')
  await expect.poll(path, PATIENCE).toMatch(/^\/collection\//)

  await page.keyboard.press('Control+k')
  await page.getByRole('dialog').waitFor()
  await page.goBack()
  await expect.poll(() => page.getByRole('dialog').count(), PATIENCE).toBe(0)
  expect(path()).toMatch(/^\/collection\//)
  await page.goBack()
  await expect.poll(path, PATIENCE).toBe('/calendar')
})
