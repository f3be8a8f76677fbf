/*
 * Drives the project lists in a narrow and in a wide window, on one page that both tests share and
 * that `beforeAll` signs in. The tests change different projects and folders, so neither needs the
 * data the other leaves. Each change is made through menus, dialogs, keys or dragging, and a
 * reload then shows whether it was kept.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { type OpenKavrix, openKavrix } from './open-kavrix.ts'

let kavrix: OpenKavrix
let page: Page

beforeAll(async () => {
  kavrix = await openKavrix()
  page = kavrix.page
  await kavrix.signIn('alex@kavrix.test')
})

afterAll(async () => {
  // Complaints gather over both tests, so this one check covers them together, and it comes before
  // the application is closed.
  expect(kavrix.complaints).toEqual([])
  await kavrix[Symbol.asyncDispose]()
})

/** A closed dialog still takes its step out of the history, which would stop a reload. */
async function reload(): Promise<void> {
  // Evaluates to undefined both when there is no history state and when the state has no
  // `dialogId`, so either one lets the reload go ahead.
  await expect.poll(() => page.evaluate('history.state?.dialogId')).toBeUndefined()
  await page.reload()
}

test('in a narrow window a person renames, files and deletes projects, and a reload keeps it', async () => {
  await page.setViewportSize({ width: 390, height: 800 })
  await page.getByRole('link', { name: 'Projects' }).click()
  // `hasText` finds any part of the text and ignores case. The locator searches again at each use,
  // so it can be asked for a new name right after a rename.
  const project = (name: string) => page.getByRole('listitem').filter({ hasText: name })
  const choose = async (name: string, action: string) => {
    await project(name).hover()
    await project(name).getByRole('button', { name: 'Project options' }).click()
    await page.getByRole('menuitem', { name: action }).click()
  }

  await choose('Studio tour 2026', 'Rename')
  await page.getByRole('textbox', { name: 'Display name' }).fill('Studio tour 2027')
  await page.getByRole('button', { name: 'Save' }).click()
  await page.getByRole('dialog').waitFor({ state: 'hidden' })

  await choose('Studio tour 2027', 'Move to folder')
  await page.getByRole('dialog').getByRole('button', { name: 'Podcast' }).click()
  await page.getByRole('button', { name: 'Move', exact: true }).click()
  // The project leaves the visible list when it goes into the folder, which is the sign that the
  // move has taken effect here.
  await project('Studio tour 2027').waitFor({ state: 'hidden' })

  await reload()
  // The folder's label is its name followed by its count, with or without a space. It says 2 now
  // that "Studio tour 2027" has joined "Episode 12", and 1 after that one is deleted.
  await page.getByRole('button', { name: /^Podcast ?2/ }).click()
  await choose('Episode 12', 'Delete')
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await project('Episode 12').waitFor({ state: 'hidden' })

  await reload()
  await page.getByRole('button', { name: /^Podcast ?1/ }).click()
  await project('Studio tour 2027').waitFor()
  // `count()` does not wait, so the line above must first see the folder's content; otherwise a
  // list not yet drawn would pass as well.
  expect(await project('Episode 12').count()).toBe(0)
})

test('beside the page, projects are dragged out of folders and together, and found by their name', async () => {
  await page.setViewportSize({ width: 1440, height: 900 })
  await page.getByRole('link', { name: 'Home', exact: true }).click()
  // A name given as a string matches in part, so "Night train" still finds the link once it reads
  // "Night train, final".
  const project = (name: string) => page.getByRole('link', { name })
  // Asks for a digit after the name, as in "Best of 2". The name enters the pattern unescaped, so
  // it must not hold characters that mean something in a regular expression.
  const folder = (name: string) => page.getByRole('button', { name: new RegExp(`^${name} ?\\d`) })
  const path = () => new URL(page.url()).pathname
  const choose = async (name: string, option: string) => {
    await project(name).hover()
    // The step to `..` widens the search to the link's parent, so a button beside the link is
    // found too.
    await project(name).locator('..').getByRole('button', { name: 'Project options' }).click()
    await page.getByRole('menuitem', { name: option }).click()
  }

  await folder('Travel series').click()
  await choose('Night train', 'Rename')
  await page.getByRole('textbox', { name: 'Display name' }).fill('Night train, final')
  await page.keyboard.press('Enter')
  await project('Night train, final').waitFor()
  await project('Night train').dragTo(page.getByRole('heading', { name: 'Older', exact: true }))
  // "Travel series" falls to 1 when the night train leaves and to 0 when the street food follows.
  // "Best of" starts with these two and keeps 1 after the deletion, and those are the counts
  // expected after the reload.
  await expect.poll(() => folder('Travel series').textContent()).toContain('1')
  await project('A day of street food').dragTo(project('Night train'))
  await page.getByRole('textbox', { name: 'Folder name' }).fill('Best of')
  await page.keyboard.press('Enter')
  await expect.poll(() => folder('Best of').textContent()).toContain('2')

  await choose('A day of street food', 'Delete')
  await page.getByRole('button', { name: 'Delete', exact: true }).click()
  await expect.poll(() => project('A day of street food').count()).toBe(0)

  await reload()
  await project('Night train, final').waitFor()
  expect(await folder('Best of').getAttribute('aria-expanded')).toBe('true')
  expect(await folder('Best of').textContent()).toContain('1')
  expect(await folder('Travel series').textContent()).toContain('0')

  await page.getByRole('link', { name: 'Calendar' }).click()
  await expect.poll(path).toBe('/calendar')
  await page.keyboard.press('Control+k')
  await page.keyboard.type('night')
  await page.getByRole('option', { name: 'Night train' }).waitFor()
  await page.keyboard.press('Enter')
  await expect.poll(path).toMatch(/^\/collection\//)

  await page.keyboard.press('Control+k')
  await page.getByRole('dialog').waitFor()
  // An open dialog has its own step in the history. The first step back therefore only closes it
  // and leaves the path alone; the second goes from the collection to the calendar.
  await page.goBack()
  await expect.poll(() => page.getByRole('dialog').count()).toBe(0)
  expect(path()).toMatch(/^\/collection\//)
  await page.goBack()
  await expect.poll(path).toBe('/calendar')
})
